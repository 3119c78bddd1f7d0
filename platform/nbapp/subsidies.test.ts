/*
 * Tests the nbapp service through its generated clients, against a platform started once for all
 * tests. The platform is reset before each test, so a test may change records but must not build
 * on what another has done. `as` gives a client signed in under a name, while `recordOf`,
 * `farmsIn` and the imported tables read the platform's data directly to supply ids and expected
 * values.
 */
import * as nb from '@proto/nbapp'
import { fromObject } from '@proto/runtime'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { cast } from '../cast'
import { startPlatform } from '../testing'
import { accountOf } from '../users'
import { messages } from './messages'
import { publicities } from './publicity'
import { allRecords, farmsIn } from './records'

const started = await startPlatform()
beforeEach(started.platform.reset)
afterAll(started.close)

const as = (name: string) => started.as(name, nb.nbAppPromiseClient)
const [leader, auditor, unverified] = ['农补：负责人', '农补：审核员', '农补：农户']
/**
 * Goes from the sign-in name to the account and from its user id to the person. A name without a
 * person in `cast` fails here.
 */
const personOf = (name: string) => cast.find(({ person }) => person.userId === accountOf(name).userId)!.person
/**
 * A person has records for several years, so the year is fixed along with the identity number.
 */
const recordOf = (name: string) => allRecords().find(({ idCard, year }) => idCard === personOf(name).paperNumber && year === '2020')!
/**
 * The codes are those of gRPC: 3 for an invalid argument, 7 for a missing permission, 9 for a
 * state that does not allow the call. The result must be awaited, or the test may end before the
 * check.
 */
const refused = (call: Promise<unknown>, code: number) => expect(call).rejects.toMatchObject({ code })

// The cases go from the province, split by cities and by counties, down to a city, a county and a
// town.
it.each([['99', '0'], ['99', '1'], ['9901', '0'], ['990121', '0'], ['990121100', '0']])('shows the same sum of money for area %s in all statistics', async (area, isCity) => {
  const scope = { area, year: '2021' }
  const client = as(leader)
  const total = (await client.getAllCodeStatistics(nb.AllCodeStatisticsReq.from(scope))).toObject()
  const table = (await client.getCodeStatisticsByArea(nb.CodeStatisticsByAreaReq.from({ ...scope, isCity }))).toObject().resultsList
  const payout = (await client.getBonusDetailStatic(nb.BonusDetailStaticReq.from(scope))).toObject()
  const banks = (await client.getBankStatic(nb.BankStaticReq.from(scope))).toObject().bankStaticResList
  const bands = (await client.getFarmerStatic(nb.FarmerStaticReq.from(scope))).toObject()
  const before = await client.getAllCodeStatistics(nb.AllCodeStatisticsReq.from({ area, year: '2020' }))
  const added = (texts: string[]) => texts.reduce((sum, text) => sum + Number(text), 0)

  // The table has yuan with two decimals and the total has whole yuan, so the rows are added first
  // and rounded once.
  expect(Math.round(added(table.map(row => row.bonusMoneyCount)))).toBe(total.bonusMoneyCount)
  expect(Math.round(Number(payout.issueMoneyCount))).toBe(total.bonusMoneyCount)
  // Bank sums are in units of 10,000 yuan, each rounded to two decimals. Precision 1 accepts a
  // difference below 0.05, which leaves room for these roundings.
  expect(added(banks.map(bank => bank.moneyCount))).toBeCloseTo(Number(payout.issuedMoneyCount) / 10_000, 1)
  // Each household is in one money range and one land range, hence twice the number of people. The
  // factor 10,000 reverses the unit of the ranges.
  expect(Math.round(added(Object.values(bands)) * 10_000)).toBe(2 * Number(payout.issuePeopleCount))
  expect(total.lastYearBonusMoney).toBe(before.getBonusMoneyCount())
})

it.each([leader, auditor, 'test3', '村民（二）', 'test5'])('hides other people\'s identity numbers and bank cards from %s', async (name) => {
  const { detailId, realName, idCard, bankCard, area } = recordOf('test4')
  const farm = farmsIn({ year: '2020', area })[0]!
  const client = as(name)
  // The order of the calls matters: the first five replies are the ones that must contain the
  // name.
  const replies = await Promise.all([
    client.getPeopleDetail(nb.PeopleDetailReq.from({ detailId })),
    client.getPersonStatic(nb.PersonStaticReq.from({ area, year: '2020', pageNum: 1 })),
    client.nbBonusSearch(nb.nbBonusSearchReq.from({ searchMessage: realName })),
    client.nbSeniorSearch(nb.NbSeniorSearchReq.from({ searchText: realName, curPage: 1 })),
    client.findPersonPublic(nb.PersonPublicReq.from({ bonusId: publicities.all[0]!.bonusId, realName })),
    client.getOneFarm(nb.OneFarmReq.from({ farmId: farm.detailId })),
    client.myBonusDetail(nb.MyBonusDetailReq.from({ appType: 'qelt', realName, idCard })),
    client.getPersonMessage(nb.PersonMessageReq.from({ realName, idCard })),
    ...name === auditor ? [client.scheduleMessage(nb.ScheduleMessageReq.from({ detailId })), client.searchVerify(nb.SearchVerifyReq.from({ areaCode: area }))] : [],
  ])
  const told = replies.map(reply => JSON.stringify(reply.toObject()))
  // Without this check, empty replies would pass the next one.
  expect(told.slice(0, 5).every(text => text.includes(realName))).toBe(true)
  // Comparing the list of leaked values with an empty one makes a failure show which value got
  // out.
  expect([idCard, bankCard, farm.idCard].filter(secret => told.join().includes(secret))).toEqual([])
  // A search by part of an identity number must find nothing, or it would confirm guessed digits.
  expect((await client.nbBonusSearch(nb.nbBonusSearchReq.from({ searchMessage: idCard.slice(0, 14) }))).getResultsList()).toEqual([])
})

it('keeps villagers from correcting or submitting other people\'s subsidy records, and from approving their own', async () => {
  const { detailId, appDetail } = recordOf('test4')
  // The figures are always loaded as their owner, test4, and saved as `name`. A refusal therefore
  // comes from `saveBonus` and not from loading.
  const save = async (name: string, own: object = {}) => {
    const figures = (await as('test4').updateBonus(nb.UpdateBonusReq.from({ detailId: appDetail }))).toObject()
    return as(name).saveBonus(fromObject(nb.SaveBonusReq, { ...figures, ...own }))
  }
  const report = (name: string) => as(name).reportBonus(nb.ReportBonusReq.from({ appDetail }))
  const pass = (name: string) => as(name).verifyBonus(nb.VerifyBonusReq.from({ detailId, status: '0' }))

  await refused(save('村民（二）'), 7)
  await refused(save('test4', { gdNoOther: '10001' }), 3)
  // The money sent here must be ignored and calculated anew: 9.2 mu less 1 mu leaves 8.2, and 8.2
  // × 67 yuan is 549.40.
  const saved = await save('test4', { gdConfirmArea: '9.2', gdChangeOutArea: '0', gdNoAbandonArea: '0', gdNoOther: '1', bonusMoney: '99999' })
  expect(saved.toObject()).toMatchObject({ gdSubsidyArea: '8.2000', bonusMoney: '549.40' })

  // The record has not been submitted yet, so even the auditor cannot approve it.
  await refused(pass(auditor), 9)
  await refused(report('村民（二）'), 7)
  await report('test4')
  // Once submitted, a record can be neither submitted again nor changed, even by its owner.
  await refused(report('test4'), 9)
  await refused(save('test4'), 9)
  await refused(pass('test4'), 7)
  await refused(as(leader).scheduleList(new nb.ScheduleListReq()), 7)
  await pass(auditor)
  // An approval cannot be repeated.
  await refused(pass(auditor), 9)
})

it('verifies a user only if they enter the number of their registered bank card', async () => {
  const { realName, idCard, area, bankCard } = recordOf(unverified)
  const add = async (typed: string) => (await as(unverified).addPersonMessage(nb.AddPersonMessageReq.from({ realName, idCard, area, bankCard: typed, confirmBankCard: typed }))).getIsSuccess()
  // Adding a card is refused as long as the user is unverified, even with the right number.
  await refused(as(unverified).addYktCard(nb.AddYktCardReq.from({ yktBankName: '农信社', yktBankCard: bankCard, yktBankKhh: '县支行' })), 9)
  // The calls run one after another: a wrong card fails, the registered one succeeds, and
  // repeating it fails.
  expect([await add('6230000000000000001'), await add(bankCard), await add(bankCard)]).toEqual([false, true, false])
})

it('changes a phone number only after the user has confirmed the old one', async () => {
  const client = as('test4')
  // Takes the newest message in the inbox, so codes must be requested one at a time.
  const codeFor = async (phone: string) => {
    await client.sendSmsNoUser(nb.SmsNoUserReq.from({ phone }))
    return started.platform.inbox.at(-1)!.code
  }
  const [oldPhone, others, newPhone] = [accountOf('test4').mobilePhone, accountOf('test3').mobilePhone, '13511112222']
  const confirm = async (phone: string) => (await client.confirmPhone(nb.confirmPhoneReq.from({ oldPhone: phone, phoneYzm: await codeFor(phone) }))).getIsSuccess()
  // Both updates send this same request, so the refused first one must not use up the code.
  const request = nb.UpdatePhoneReq.from({ oldPhone, newPhone, phoneYzm: await codeFor(newPhone) })
  const update = async () => (await client.updatePhone(request)).getIsSuccess()
  // The elements are awaited from left to right. Confirming somebody else's phone fails and does
  // not unlock the update; confirming the old one does.
  expect([await confirm(others), await update(), await confirm(oldPhone), await update()]).toEqual([false, false, true, true])
})

it('lets only cadres send messages, and only the sender and the receivers read them', async () => {
  const { messageId, messageTo } = messages.all[0]!
  // test4 is not among the receivers, and the auditor is not the sender.
  await refused(as('test4').getAcceptMesDetail(nb.MesDetailReq.from({ messageId })), 7)
  await refused(as(auditor).getSendedMesDetail(nb.MesDetailReq.from({ messageId })), 7)
  const message = { messageTo, messageType: '其他', messageTitle: '题', messageContent: '文' }
  // The auditor may send messages, so this fails with 3 because of its content, whereas test4 is
  // refused with 7.
  await refused(as(auditor).sendMessage(nb.MessageReq.from({ ...message, messageArea: '990121100' })), 3)
  await refused(as('test4').sendMessage(nb.MessageReq.from({ ...message, messageArea: '990121' })), 7)
})
