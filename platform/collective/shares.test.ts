/*
 * Checks who may read or change shareholdings by calling the running platform as different named
 * users. Expected values are taken from the `shares` table instead of being written out, so the
 * tests depend on the order of its rows: the first must belong to "test4" and the last to a
 * villager in another town.
 */
import { CollectiveEconomy, CollectivePromiseClient, CollectiveShare, CollectiveShareReq, VillageSummaryReq } from '@proto/collective'
import { StringValue } from '@proto/types'
import { afterAll, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { shares } from './shares'

/**
 * The platform is started once for the whole file, so a change made by one test would be seen by
 * the next. Here the calls either read or are refused.
 */
const { as, close } = await startPlatform()
afterAll(close)

const collective = (name: string) => as(name, CollectivePromiseClient)
/** The shares of the user "test4", and those of a villager in another town. */
const [own, far] = [shares.all[0]!, shares.all.at(-1)!]

type Client = CollectivePromiseClient
it.each<[string, string, (client: Client) => Promise<unknown>]>([
  ['村民（二）', 'another villager\'s shares by identity number', client => client.findCollectiveShareByModel(StringValue.of(own.idCard))],
  ['test5', 'another villager\'s shares by id', client => client.findCollectiveShareById(StringValue.of(own.shareId!.value))],
  ['test4', 'the list of shareholders', client => client.findCollectiveSharePage(CollectiveShareReq.from({ collectiveId: own.collectiveId }))],
  ['test4', 'a change of their own shares', client => client.updateCollectiveShare(CollectiveShare.from({ shareId: own.shareId, totalShares: 999 }))],
  ['test3', 'a change in another village', client => client.updateCollectiveShare(CollectiveShare.from({ shareId: far.shareId }))],
  ['test3', 'a change of another village\'s cooperative', client => client.updateCollectiveEconomy(CollectiveEconomy.from({ collectiveId: far.collectiveId, collectiveName: '改名' }))],
  ['test3', 'a change of the county\'s introduction', client => client.findVillageSummary(VillageSummaryReq.from({ type: 'edit' }))],
])('denies %s %s', async (name, _, call) => {
  // Code 7 means missing permission. Matching it tells a refusal apart from other failures, such
  // as a record that does not exist.
  await expect(call(collective(name))).rejects.toMatchObject({ code: 7 })
})

it('shows town heads the shareholders in other towns, but not their private numbers', async () => {
  expect((await collective('test2').findCollectiveShareById(StringValue.of(far.shareId!.value))).toObject())
    .toMatchObject({ realName: far.realName, idCard: '990121************' })
  // A search by number ends in an empty message, not in an error, so the name reads as an empty
  // string.
  expect((await collective('test2').findCollectiveShareByModel(StringValue.of(far.idCard))).getRealName()).toBe('')
})

// The cases follow the order of the checks in `saveCollectiveShare`: the village comes first, the
// duplicate second. The third villager therefore has to belong to the right village to reach the
// last check.
it.each([
  ['without a name', { collectiveId: own.collectiveId, totalShares: 1 }, '请选择本村的村民'],
  ['of another village', { collectiveId: own.collectiveId, realName: far.realName, idCard: far.idCard }, '请选择本村的村民'],
  ['who is in the list already', { collectiveId: own.collectiveId, realName: own.realName, idCard: own.idCard }, '已是本合作社的股民'],
])('refuses to add a shareholder %s', async (_, holder, reason) => {
  await expect(collective('test3').saveCollectiveShare(CollectiveShare.from(holder))).rejects.toThrow(reason)
})
