import { describe, expect, it } from 'vitest'
import { openTiles } from './tiles'

const viewer = { role: 'villager', roles: ['villager'], areaCode: '990101001001', channel: '', collectiveId: 'c1' }
const menu = (...keys: string[]) => keys.map(resourceKey => ({ resourceKey, url: '' }))

describe('the module menu', () => {
  it.each([
    ['a town head reads of his town', 'country_profile', { role: 'towns' }, '镇情概况', 'pages/government/index?name=镇情概况'],
    ['a leader reads of the county', 'country_profile', { role: 'leader' }, '县域概况', 'pages/government/index'],
    ['a villager opens his own cooperative', 'cooperative', {}, '村集体合作社', 'pages/cooperation/villageProfile/villageProfile?id=c1'],
    ['a town head opens the overview of cooperatives', 'cooperative', { role: 'towns' }, '村集体合作社', 'pages/cooperation/index'],
    ['a villager applies for loans', 'loan', {}, '担保贷款', 'packages/tavlo-xyloan-app/pages/index/index'],
    ['loan staff go to their tasks, whatever their first role', 'loan', { roles: ['villager', 'bankFirst'] }, '担保贷款', 'packages/tavlo-xyloan-app/pages/index/other'],
  ])('%s', (_, key, who, title, route) => {
    expect(openTiles(menu(key), { ...viewer, ...who })).toMatchObject([{ title, route }])
  })

  it('shows what the server lists, in its own order, and leaves unknown entries out', () => {
    expect(openTiles(menu('epidemic', 'unknown', 'zara', 'my_subsidy'), viewer).map(tile => tile.key)).toEqual(['my_subsidy', 'zara', 'epidemic'])
    expect(openTiles(menu('epidemic', 'zara'), { ...viewer, channel: 'yyb' }).map(tile => tile.key)).toEqual(['zara'])
  })

  it('takes the server\'s page where a tile has none of its own', () => {
    expect(openTiles([{ resourceKey: 'visitor', url: 'pages/visitor' }], viewer)[0]!.route).toBe('pages/visitor')
  })
})
