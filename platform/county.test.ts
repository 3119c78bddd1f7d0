/*
 * Checks that figures which users get through different calls agree with each other. The expected
 * values are not written out: one reply is compared with another, so the seed data may change as
 * long as the figures stay consistent.
 */
import { CollectivePromiseClient, VillageMessageReq } from '@proto/collective'
import { MessagePromiseClient, WorkMeetBaseReq } from '@proto/message'
import { StringValue } from '@proto/types'
import { CountryFarmerReq, CountyLandBasicReq, FarmerListReq, SearchResultReq, ZaraPromiseClient } from '@proto/zara'
import { afterAll, expect, it } from 'vitest'
import { startPlatform } from './testing'

const { as, close } = await startPlatform()
afterAll(close)

it('shows leaders the same totals of people, shareholders and land in the overviews and in the lists', async () => {
  const leader = as('test1', ZaraPromiseClient)
  const { pNum, fNum } = (await leader.findPeopleStatistics(new FarmerListReq())).toObject()
  expect((await leader.findCountryFarmerPage(new CountryFarmerReq().setIsCancellation('1'))).getRecordCount()).toBe(pNum)

  const { resultList } = (await as('test1', CollectivePromiseClient).findVillageMessage(new VillageMessageReq())).toObject()
  const total = (name: 'personCount' | 'holderCount') => resultList.reduce((sum, row) => sum + row[name], 0)
  // Fetches one list per village at the same time.
  const holders = await Promise.all(resultList.map(row => as('test1', CollectivePromiseClient).findPersonList(StringValue.of(row.collectiveId))))
  // Persons are compared with the length of the lists. `holderCount` counts distinct family
  // numbers in each village, so its sum is compared with `fNum` instead.
  expect([total('personCount'), total('holderCount')]).toEqual([holders.flatMap(list => list.getResultList()).length, fNum])

  const land = await leader.findCountyLandBasic(new CountyLandBasicReq())
  expect((await leader.findSearchResult(new SearchResultReq())).getLandArea()).toBe(land.getLandSumArea())
})

it('shows leaders and the village head the same numbers of meetings', async () => {
  // Both users send the same request for one village, so a difference could only come from who is
  // asking.
  const meetings = async (name: string) => (await as(name, MessagePromiseClient).findWorkMeetBaseList(new WorkMeetBaseReq().setArea('990121100201'))).toObject()
  expect(await meetings('test1')).toEqual(await meetings('test3'))
})
