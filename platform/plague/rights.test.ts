/*
 * Checks through client calls that the service refuses users who have no rights to an area or a
 * record. The first group sends requests for an area as users with and without rights to it. The
 * second sends requests about existing data as an unrelated villager, and the last test searches a
 * village head's replies for the author of an anonymous report. Ids come straight from the
 * platform's own query functions, so the platform has to run in the same process as the tests.
 */
import { personKind } from '@codes/plague'
import * as plague from '@proto/plague'
import { StringValue } from '@proto/types'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { abnormalIn } from './clock-ins'
import { watchedIn } from './persons'
import { openLogs } from './report-log'
import { castAs, clockedMember, home, stranger } from './seed-people'
import { supervisionIn } from './supervision'
import { awaitingReview } from './vaccination'

type Client = plague.PlaguePromiseClient
type Calls = Record<string, (client: Client, areaCode: string) => Promise<unknown>>

const { platform, as, close } = await startPlatform()
// Some of the calls write, so without the reset a test could meet records that an earlier one
// changed.
beforeEach(platform.reset)
afterAll(close)
const client = (name: string) => as(name, plague.PlaguePromiseClient)
/**
 * toMatchObject compares the code alone, so the error may have any wording. A write that is merely
 * `refused` resolves with a reply and would fail these tests.
 */
const denied = { code: 7 }

const lists: Calls = {
  findYqClockPage: (api, areaCode) => api.findYqClockPage(plague.YqClockReq.from({ areaCode })),
  findYqNoClockpage: (api, areaCode) => api.findYqNoClockpage(plague.YqClockReq.from({ areaCode })),
  findYqInVillageFarmerPage: (api, areaCode) => api.findYqInVillageFarmerPage(plague.YqInVillageFarmerReq.from({ areaCode })),
  findYqPersonPage: (api, areaCode) => api.findYqPersonPage(plague.YqPersonReq.from({ areaCode, personType: 3 })),
  findYqSuperviseReportPage: (api, areaCode) => api.findYqSuperviseReportPage(plague.YqSuperviseReportReq.from({ areaCode })),
  findYqInoculationDetailPage: (api, areaCode) => api.findYqInoculationDetailPage(plague.YqInoculationDetailReq.from({ areaCode })),
  findInoculationPersonList: (api, areaCode) => api.findInoculationPersonList(plague.InoculationPersonReq.from({ areaCode, type: 1 })),
  addYqClockUrgeList: (api, areaCode) => api.addYqClockUrgeList(plague.YqClockKeyList.from({ areaCode })),
  addCountryFarmerLive: (api, areaCode) => api.addCountryFarmerLive(plague.CountryFarmerLiveReq.from({ areaCode })),
}
// The methods in each loop take the same request type, and `as const` keeps their names literal so
// that api[method] stays typed. The loops must come before it.each below, which reads the entries
// at once.
for (const method of ['findPersonInVillagePage', 'findPersonBackPage', 'findPersonLeavePage', 'findPersonVisitPage', 'findReportTopList'] as const)
  lists[method] = (api, areaCode) => api[method](plague.PersonInVillageReq.from({ areaCode }))
for (const method of ['findYqReportLogNativePage', 'findYqVisitPage'] as const)
  lists[method] = (api, areaCode) => api[method](plague.YqReportLogReq.from({ areaCode }))
for (const method of ['findYqDataTotalByReq', 'findReportList', 'findTownDto', 'findCountyDto'] as const)
  lists[method] = (api, areaCode) => api[method](plague.YqDataTotalReq.from({ areaCode }))
for (const method of ['findInoculationTotal', 'findSpecialAttentionNum'] as const)
  lists[method] = (api, areaCode) => api[method](StringValue.of(areaCode))

it.each(Object.entries(lists))('allows %s only to cadres of the village', async (_, call) => {
  await expect(call(client('test4'), home)).rejects.toMatchObject(denied)
  await expect(call(client('test5'), home)).rejects.toMatchObject(denied)
  // test3 is a cadre, but not of this village, so the role alone must not be enough.
  await expect(call(client('test3'), '990121100202')).rejects.toMatchObject(denied)
  // Without this call, a service that denies everybody would pass. The await fails the test if the
  // call is rejected.
  await call(client('test3'), home)
})

/**
 * These are functions because the ids must be read inside each test, after the reset. If the seeds
 * lack such a record, the lookup throws and the test fails instead of passing as denied.
 */
const watched = () => watchedIn(home, personKind.special)[0]!.personId
const log = (kind: 'back' | 'leave' | 'visit') => openLogs(home, kind)[0]!.logId

// The records named here must belong to somebody other than the caller, since authors may read and
// delete their own reports.
it.each(Object.entries<Calls[string]>({
  'read a clock-in': api => api.findYqClockById(StringValue.of(abnormalIn(home)[0]!.clockId)),
  'void a clock-in': api => api.addYqClockRedoList(plague.YqClockKeyList.from({ clockIdList: [abnormalIn(home)[0]!.clockId] })),
  'clock in for somebody else': api => api.addYqClock(plague.YqClock.from({ userId: castAs('test3').farmerId!.value, bodyThermometer: '36.5' })),
  'read a registered person': api => api.findYqPersonById(StringValue.of(watched())),
  'rename a registered person': api => api.saveYqPerson(plague.YqPerson.from({ ...stranger(1), personId: watched() })),
  'end an isolation': api => api.updateYqPerson(plague.YqPerson.from({ personId: watched(), personState: 6 })),
  'delete a registered person': api => api.deleteYqPerson(StringValue.of(watched())),
  'remove a resident': api => api.deleteCountryFarmerLive(plague.CountryFarmerLiveReq.from({ farmerIdList: [clockedMember.farmerId!.value] })),
  'read a report': api => api.findYqReportLogById(plague.ReportDetail.from({ logId: log('visit') })),
  'register a return': api => api.addPersonBackById(StringValue.of(log('back'))),
  'record a leave': api => api.saveYqReportLog(plague.YqReportLog.from({ logId: log('leave'), nowState: 1 })),
  'delete a report': api => api.deleteYqReportLog(StringValue.of(log('leave'))),
  'delete a complaint': api => api.deleteYqSuperviseReport(StringValue.of(supervisionIn(home)[0]!.reportId)),
  'read a vaccination': api => api.findYqInoculationById(StringValue.of(awaitingReview(home)[0]!.inoculationId)),
  'confirm a vaccination': api => api.updateYqInoculationDetail(plague.YqInoculationDetail.from({ inoculationId: awaitingReview(home)[0]!.inoculationId })),
}))('does not let an unrelated villager %s', async (_, call) => {
  await expect(call(client('村民（二）'), home)).rejects.toMatchObject(denied)
})

it('hides the author of an anonymous report from the village head', async () => {
  const { realName, mobilePhone, userId } = castAs('test4')
  // Leaves out isDisplay, because a report without that flag is anonymous.
  await client('test4').saveYqSuperviseReport(plague.YqSuperviseReport.from({ questionContent: '有人聚餐', issuePhone: mobilePhone }))
  // The list is newest first, so the report just filed should lead it; the check of
  // questionContent below confirms that.
  const listed = (await client('test3').findYqSuperviseReportPage(plague.YqSuperviseReportReq.from({ areaCode: home }))).toObject().resultsList[0]!
  const opened = (await client('test3').findYqSuperviseReportById(plague.ReportDetail.from({ logId: listed.reportId, type: 1 }))).toObject()
  expect(opened.questionContent).toBe('有人聚餐')
  // Searches both replies as a whole, so a leak in any field counts. If one of the three values
  // were empty, the pattern would match any text and the test would fail.
  expect(JSON.stringify([listed, opened])).not.toMatch(new RegExp([realName, mobilePhone, userId].join('|')))
})
