/*
 * Checks how `openTiles` combines the server's menu list, the app's own tile table and the
 * viewer's role into the tiles shown.
 */
import { describe, expect, it } from 'vitest'
import { openTiles } from './tiles'

/**
 * The base for all cases: a row overrides only the fields that matter to it.
 */
const viewer = { role: 'villager', roles: ['villager'], areaCode: '990101001001', channel: '', collectiveId: 'c1' }
/**
 * The URLs are empty, so the routes expected below must come from the app's own table and its
 * rules for roles.
 */
const menu = (...keys: string[]) => keys.map(resourceKey => ({ resourceKey, url: '' }))

describe('the home screen\'s menu', () => {
  // The last row keeps the current role "villager" and changes only `roles`: the loan rule looks
  // through all roles, while the other rules tested here look at the current one.
  it.each([
    ['shows a town head the profile of the town', 'country_profile', { role: 'towns' }, '镇情概况', 'pages/government/index?name=镇情概况'],
    ['shows a leader the profile of the county', 'country_profile', { role: 'leader' }, '县域概况', 'pages/government/index'],
    ['leads a villager to their own cooperative', 'cooperative', {}, '村集体合作社', 'pages/cooperation/villageProfile/villageProfile?id=c1'],
    ['leads a town head to the overview of cooperatives', 'cooperative', { role: 'towns' }, '村集体合作社', 'pages/cooperation/index'],
    ['leads a villager to the loan applications', 'loan', {}, '担保贷款', 'packages/tavlo-xyloan-app/pages/index/index'],
    ['leads loan staff to their tasks, even if another role comes first', 'loan', { roles: ['villager', 'bankFirst'] }, '担保贷款', 'packages/tavlo-xyloan-app/pages/index/other'],
  ])('%s', (_, key, who, title, route) => {
    // Compares only title and route, but the array's length has to match too, so exactly one tile
    // may come back.
    expect(openTiles(menu(key), { ...viewer, ...who })).toMatchObject([{ title, route }])
  })

  it('shows the tiles of the server\'s menu list in the app\'s own order, and hides the epidemic tile if the app comes from the app store "yyb"', () => {
    // "unknown" has no entry in the app's table and is dropped. The rest follow the table, where
    // "my_subsidy" comes before "zara" and "epidemic" is last.
    expect(openTiles(menu('epidemic', 'unknown', 'zara', 'my_subsidy'), viewer).map(tile => tile.key)).toEqual(['my_subsidy', 'zara', 'epidemic'])
    expect(openTiles(menu('epidemic', 'zara'), { ...viewer, channel: 'yyb' }).map(tile => tile.key)).toEqual(['zara'])
  })

  it('uses the server\'s route for a tile that has no route in the app', () => {
    // "visitor" has an empty path in the table, so the server's `url` is used; a tile with its own
    // path would ignore it.
    expect(openTiles([{ resourceKey: 'visitor', url: 'pages/visitor' }], viewer)[0]!.route).toBe('pages/visitor')
  })
})
