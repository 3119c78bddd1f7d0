/*
 * Checks who may act on housing postings, and that a deal comes before its lease record. Rows are
 * picked by position, so the tests rely on the first offer being open and belonging to "test4".
 */
import { FlsHomeDemand, FlsPromiseClient, FlsRecord, FlsSupplyInfo } from '@proto/fls'
import { StringValue } from '@proto/types'
import { afterAll, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { leases, offers, wishes } from './housing'

const { as, close } = await startPlatform()
afterAll(close)

const recordOf = (relationId: string) => FlsRecord.from({ relationId, issueName: '李四', startDate: '2024-01-01', endDate: '2025-01-01' })

it('lets only the author close a housing posting, and read or write its lease record', async () => {
  const stranger = as('test5', FlsPromiseClient)
  // `allSettled` waits for all attempts, so one that succeeds by mistake shows up as an entry
  // without a `reason`.
  const attempts = await Promise.allSettled([
    stranger.updateFlsSupplyInfo(FlsSupplyInfo.from({ homeSupplyId: offers.all[0]!.homeSupplyId, roomState: '2' })),
    stranger.updateFlsHomeDemand(FlsHomeDemand.from({ homeDemandId: wishes.all[0]!.homeDemandId, roomState: '2' })),
    stranger.addFlsRecord(recordOf(offers.all[4]!.homeSupplyId)),
    stranger.saveFlsRecord(recordOf(wishes.all[1]!.homeDemandId)),
    stranger.findFlsRecordById(StringValue.of(leases.all[0]!.recordId)),
  ])
  // The lease calls check the author before the deal, so they end with code 7 whatever state the
  // posting is in.
  expect(attempts).toMatchObject(attempts.map(() => ({ reason: { code: 7 } })))
})

it('refuses to undo a deal, and to store a second lease record for it', async () => {
  const owner = as('test4', FlsPromiseClient)
  const { homeSupplyId } = offers.all[0]!
  const move = (roomState: string) => owner.updateFlsSupplyInfo(FlsSupplyInfo.from({ homeSupplyId, roomState }))
  // The order matters: the same record is refused before the deal, accepted after it and refused
  // again as a duplicate.
  await expect(owner.addFlsRecord(recordOf(homeSupplyId))).rejects.toThrow('成交后才能记录')
  await move('1')
  await owner.addFlsRecord(recordOf(homeSupplyId))
  await expect(owner.addFlsRecord(recordOf(homeSupplyId))).rejects.toThrow('已经记录过了')
  await expect(move('0')).rejects.toMatchObject({ code: 9 })
})
