import { CollectivePromiseClient, VillageMessageReq } from '@proto/collective'
import { MessagePromiseClient, WorkMeetBaseReq, WorkMsgNoticeReq } from '@proto/message'
import { StringValue } from '@proto/types'
import { CountryFarmerReq, CountyLandBasicReq, FarmerListReq, SearchResultReq, ZaraPromiseClient } from '@proto/zara'
import { afterAll, expect, it } from 'vitest'
import { startPlatform } from './testing'

const { as, close } = await startPlatform()
afterAll(close)

it('gives a leader the same people and land in the overviews as in the lists behind them', async () => {
  const leader = as('test1', ZaraPromiseClient)
  const { pNum, fNum } = (await leader.findPeopleStatistics(new FarmerListReq())).toObject()
  expect((await leader.findCountryFarmerPage(new CountryFarmerReq().setIsCancellation('1'))).getRecordCount()).toBe(pNum)

  const { resultList } = (await as('test1', CollectivePromiseClient).findVillageMessage(new VillageMessageReq())).toObject()
  const total = (name: 'personCount' | 'holderCount') => resultList.reduce((sum, row) => sum + row[name], 0)
  const holders = await Promise.all(resultList.map(row => as('test1', CollectivePromiseClient).findPersonList(StringValue.of(row.collectiveId))))
  expect([total('personCount'), total('holderCount')]).toEqual([holders.flatMap(list => list.getResultList()).length, fNum])

  const land = await leader.findCountyLandBasic(new CountyLandBasicReq())
  expect((await leader.findSearchResult(new SearchResultReq())).getLandArea()).toBe(land.getLandSumArea())
})

it.each(['test1', 'test3', 'test4'])('tells %s of as many meetings held as he finds behind the figure', async (name) => {
  const messages = as(name, MessagePromiseClient)
  const { resultsList } = (await messages.findWorkMeetBaseList(new WorkMeetBaseReq().setArea('990121100201'))).toObject()
  for (const { meetCode, actNum } of resultsList)
    expect((await messages.findWorkMsgNoticePage(new WorkMsgNoticeReq().setActiveType(meetCode).setIsFinish('2'))).getRecordCount()).toBe(actNum)
})
