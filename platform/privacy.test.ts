/*
 * Checks through real client calls who gets to see private numbers: the village head "test3", the
 * villager "test4" or the tourist "test5". `reads` holds one call for each kind of record, and
 * `numbersIn` reduces its reply to the numbers that don't belong to the caller. The other tests
 * cover refused lists, the sender of a notice, and linking an account to a person. They share one
 * platform, whose data is reset before each test.
 */
import type { Message } from '@proto/runtime'
import { CollectiveEconomyReq, CollectivePromiseClient } from '@proto/collective'
import { MessagePromiseClient, WorkMsgAnswer, WorkMsgDetailReq } from '@proto/message'
import { StringValue, UUIDValue } from '@proto/types'
import * as zara from '@proto/zara'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { cooperatives } from './collective/cooperatives'
import { notices, receipts } from './message/notices'
import { startPlatform } from './testing'
import { accounts } from './users'
import { parcels } from './zara/land'
import { committeeMembers } from './zara/party'
import { villagerOf, villagers } from './zara/villagers'

const { platform, as, close } = await startPlatform()
beforeEach(platform.reset)
afterAll(close)

const area = '990121100201'
const register = (name: string) => as(name, zara.ZaraPromiseClient)
const collective = (name: string) => as(name, CollectivePromiseClient)
/**
 * Fails if the account is not linked to a villager, so use it only with names that are.
 */
const personOf = (name: string) => villagerOf(accounts.all.find(({ userName }) => userName === name)!)!
const uuid = (id?: { value: string }) => UUIDValue.of(id!.value)
const cooperative = () => StringValue.of(cooperatives.all[0]!.collectiveId!.value)
/** Another member of the household of "test4". */
const relative = () => villagers.all.find(other => other.familyNo === personOf('test4').familyNo && other !== personOf('test4'))!

/**
 * Functions, not promises: each call starts inside a test, after the reset, and with the account
 * that the test names.
 */
const reads: Record<string, (name: string) => Promise<Message>> = {
  'party members': name => register(name).findCountryParty(new zara.ProductManagementSingle().setArea(area)),
  'a party member': name => register(name).findCountryPartyCommitteeById(
    new zara.CountryPartyCommitteeExt().setCommitteeId(uuid(committeeMembers.all.find(({ idCard }) => idCard !== personOf('test4').paperNumber)!.committeeId)),
  ),
  'businesses': name => register(name).findCountryVillageAgroPage(new zara.CountryVillageAgroReq()),
  'the register': name => register(name).findCountryFarmerList(new zara.CountryFarmerReq()),
  'a relative': name => register(name).findCountryFarmerById(uuid(relative().farmerId)),
  'a neighbour\'s parcel': name => register(name).findLandDetailById(uuid(parcels.all[20]!.landlId)),
  'cooperatives': name => collective(name).findCollectiveEconomyList(new CollectiveEconomyReq()),
  'a cooperative': name => collective(name).findCollectiveEconomyById(cooperative()),
}

/**
 * Returns the identity, bank card and phone numbers in a reply, except the caller's own identity and phone number. Returns an empty list if
 * the call is refused.
 */
async function numbersIn(reply: Promise<Message>, name: string) {
  // Only a refusal, code 7, counts as showing nothing. Any other error is passed on, so that a
  // broken call can't pass as a private one.
  const text = await reply.then(reply => JSON.stringify(reply.toObject()), error => error.code === 7 ? '' : Promise.reject(error))
  const { paperNumber, mobilePhone } = personOf(name)
  // Matches whole JSON strings only: identity numbers of 18 characters, bank cards of 19 digits
  // and phone numbers of 11. A number masked as "990121************" doesn't match because of its
  // asterisks.
  const numbers = Array.from(text.matchAll(/"(990121(?:19|20)\d{9}[\dX]|6230\d{15}|13\d{9})"/g), ([, number]) => number)
  return numbers.filter(number => number !== paperNumber && number !== mobilePhone)
}

it.each(Object.entries(reads))('shows private numbers in %s to the village head, but not to villagers or tourists', async (_, read) => {
  // Proves that the reply has private numbers at all. Without this, an empty list would satisfy
  // the checks below.
  expect(await numbersIn(read('test3'), 'test3')).not.toEqual([])
  for (const name of ['test4', 'test5'])
    expect(await numbersIn(read(name), name)).toEqual([])
})

it('hides lists of people and of land from tourists', async () => {
  await expect(reads['party members']!('test5')).rejects.toMatchObject({ code: 7 })
  await expect(collective('test5').findPersonList(cooperative())).rejects.toMatchObject({ code: 7 })
  // These two calls are not refused: they succeed with nothing in them, unlike the two above.
  expect((await register('test5').findCountryFarmerList(new zara.CountryFarmerReq())).getResultsList()).toEqual([])
  expect((await register('test5').findSearchResult(new zara.SearchResultReq())).getLandCount()).toBe(0)
})

it('does not show the phone number of a notice\'s sender to a villager who replies', async () => {
  const messages = as('test4', MessagePromiseClient)
  const { messageId } = receipts.all.find(({ userId }) => userId === personOf('test4').userId)!
  await messages.addWorkMsgAnswer(new WorkMsgAnswer().setMessageId(uuid(messageId)).setAnswerComment('收到'))
  const request = new WorkMsgDetailReq().setMessageId(uuid(notices.all.at(-1)!.messageId))
  // `toMatchObject` also compares the length of an array, so exactly one answer must come back,
  // with an empty phone number.
  expect((await messages.findWorkMsgDetailList(request)).toObject().resultsList).toMatchObject([{ mobilePhone: '' }])
})

it('refuses to link an account to a person who already has one', async () => {
  const holder = villagers.all.findLast(({ userId }) => userId)!
  // Copied before the call, because `holder` could itself be changed by it.
  const { userId } = holder
  const reply = await register('test5').addPersonMessage(new zara.AddPersonMessageReq().setRealName(holder.realName).setIdCard(holder.paperNumber))
  // Name and number are both the holder's own, so the existing link is what stops the call. The
  // refusal arrives as a normal reply, not as an error.
  expect(reply.toObject()).toMatchObject({ isSuccess: false, addMessage: '该身份已被其他账号认证' })
  expect(holder.userId).toBe(userId)
})
