/*
 * Tests the subsidy service through its client, on one platform that is started once and reset
 * before each test. The tests follow the amounts from the area's summary down to single payees,
 * check who sees which payments and numbers, and go through the real-name verification. Users are
 * chosen by account name or label, and their data comes from `cast`.
 */
import * as ykt from '@proto/yktapp'
import { CountryFarmerReq, ZaraPromiseClient } from '@proto/zara'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { cast } from '../cast'
import { COUNTY } from '../county'
import { bankCards, identities } from '../identities'
import { startPlatform } from '../testing'
import { accountOf } from '../users'
import { allPayments } from './payments'

const { platform, as, close } = await startPlatform()
// The verification test changes stored identities, so without the reset its result would depend on
// earlier runs.
beforeEach(platform.reset)
afterAll(close)

const client = (name: string) => as(name, ykt.YktAppPromiseClient)
const personOf = (label: string) => cast.find(part => part.label === label)!.person
/**
 * `name` is the user who asks, `idCard` the number they ask about.
 */
const accountAs = async (name: string, idCard: string) => (await client(name).getOwnBonusQuery(ykt.OwnBonusReq.from({ idCard }))).toObject().ownBonusResList

interface Amounts { payTotalAmount: string, paySuccessAmount: string }
/**
 * Rounding removes floating-point errors from the multiplication, so that sums can be compared
 * exactly: "0.0400" gives 400.
 */
const inYuan = (wan: string) => Math.round(Number(wan) * 10_000)
/**
 * Returns the pair of due and paid sums; a single summary is passed as a list of one row.
 */
const total = (rows: Amounts[]) => (['payTotalAmount', 'paySuccessAmount'] as const).map(name => rows.reduce((sum, row) => sum + inYuan(row[name]), 0))

// The three codes have different depths: the county, a town and a village in that town.
it.each([['test1', COUNTY], ['test2', '990121100'], ['test4', '990121100201']])('shows %s payments whose amounts add up to the totals of their batch, subsidy and area', async (name, areaCode) => {
  const service = client(name)
  const summary = (await service.getBonusQueryInfo(ykt.BonusQueryReq.from({ areaCode }))).toObject()
  const items = (await service.getBonuInfoList(ykt.BonusInfoReq.from({ areaCode }))).toObject().bonusInfoResList
  expect(total(items)).toEqual(total([summary]))
  // Fails if everything in the area is paid, as due and paid amounts could then be swapped
  // unnoticed.
  expect(inYuan(summary.paySuccessAmount)).toBeLessThan(inYuan(summary.payTotalAmount))

  for (const item of items) {
    const subItems = (await service.getBonuChildInfoList(ykt.BonusInfoReq.from({ areaCode, rebateParent: item.rebateParentId }))).toObject().bonusInfoResList
    expect(total(subItems)).toEqual(total([item]))
    // Below the item level only the first sub-item and its first batch are followed, which keeps
    // the number of calls small.
    const batches = (await service.getBonuQuery(ykt.OwnBonusReq.from({ areaCode, rabateId: subItems[0]!.rebateId }))).toObject().ownBonusResList
    expect(total(batches)).toEqual(total([subItems[0]!]))
    const request = ykt.BonusQueryInfoReq.from({ areaCode, bonusId: batches[0]!.bonusId })
    const persons = (await service.getBonusQueryList(request)).toObject().bonusQueryInfoResList
    // `bonusMoney` is in yuan, while the batch total is in units of 10,000 yuan and needs
    // converting.
    expect(persons.reduce((sum, { bonusMoney }) => sum + Number(bonusMoney), 0)).toBe(inYuan(batches[0]!.payTotalAmount))
  }
})

it('shows payments only to their payee, the household and the cadres of the village', async () => {
  const { paperNumber, familyNo } = personOf('村民')
  expect(await accountAs('test4', paperNumber)).not.toEqual([])
  expect(await accountAs('test3', paperNumber)).not.toEqual([])

  const household = (await as('test4', ZaraPromiseClient).findCountryFarmerPage(CountryFarmerReq.from({ familyNo }))).toObject().resultsList
  const relative = household[1]!.paperNumber
  // The relative's number arrives masked after six digits, so the lookups below use this
  // substitute and not the identity number.
  expect(relative).toMatch(/^\d{6}\D+$/)
  expect((await accountAs('test4', relative))[0]!.bankCard).toMatch(/^\d{4}\*{11}\d{4}$/)

  // An empty number must find nobody, even for users who may see payments.
  for (const [name, idCard] of [['test4', ''], ['test3', ''], ['村民（二）', paperNumber], ['村民（二）', relative], ['test5', paperNumber], ['test5', relative]])
    expect(await accountAs(name!, idCard!), `${name} asks for "${idCard}"`).toEqual([])
})

it('neither shows tourists the identity numbers of payees nor lets them search by one', async () => {
  // Rows keep their order when filtered, so the first payment's payee is also the first entry of
  // its batch list.
  const { batch: { bonusId }, payee } = allPayments()[0]!
  const list = (await client('test5').getBonusQueryList(ykt.BonusQueryInfoReq.from({ bonusId }))).toObject()
  const detail = (idCard: string) => client('test5').getBonusDetailInfo(ykt.BonusDetailInfoReq.from({ bonusId, idCard }))
  const person = (await detail(list.bonusQueryInfoResList[0]!.idCard)).toObject()
  expect(person.bonusDetailInfoRes?.realName).toBe(payee.realName)
  // A run of 15 digits would reveal an identity number or a bank card.
  expect(JSON.stringify([list, person])).not.toMatch(/\d{15}/)
  // The real number gets status 5 (NOT_FOUND), although the substitute for the same payee has just
  // worked.
  await expect(detail(payee.idCard)).rejects.toMatchObject({ code: 5 })
})

it('accepts a real-name verification only once, only from the user themselves, and only with the registered bank card', async () => {
  const label = '村民（未实名认证）'
  const { userId, realName, paperNumber: idCard, area } = personOf(label)
  const whole = { userId, realName, idCard, area, bankType: '农商银行', bankCard: bankCards.get(idCard).bankCard }
  const send = async (change = {}) => (await client(label).addPersonMessage(ykt.AddPersonMessageReq.from({ ...whole, ...change }))).toObject()

  // Another user's id makes the call itself fail with status 7 (PERMISSION_DENIED); wrong details
  // below get a normal reply with a message.
  await expect(send({ userId: accountOf('test5').userId })).rejects.toMatchObject({ code: 7 })
  // Each change spoils one detail. The wrong card is also sent as its own confirmation, so a
  // mismatch between the two cannot cause the refusal.
  for (const change of [{ area: '' }, { realName: '别人' }, { bankCard: '6230000000000001', confirmBankCard: '6230000000000001' }])
    expect(await send(change)).toEqual({ isSuccess: false, addMessage: expect.stringMatching(/./) })
  // Refused attempts must store nothing.
  expect(identities.peek(userId)).toBeUndefined()
  // The array's elements are awaited in order, so the second call meets the identity stored by the
  // first.
  expect([(await send()).isSuccess, (await send()).isSuccess]).toEqual([true, false])
})
