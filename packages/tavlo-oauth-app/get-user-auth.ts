import type { CountryFarmerDto, IsPersonMessageRes } from '@proto/zara'
import type { User } from './stores/user'
import { accepted, findIfLost, mayHaveArrived, resendIfLost } from '@kit/data'
import { personName } from '@kit/forms'
import { logError } from '@kit/log'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryFarmerReq, IsPersonMessageReq } from '@proto/zara'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

const findPerson = async () => (await zaraPromiseClient.isPersonMessage(new IsPersonMessageReq())).toObject()

/** Adds the data of the real-name record and of the villager register to the user record. */
export const getUserAuth = () => mergePerson().catch(logError)

/** Call this when the real-name record has changed. Marks it as unknown, to load it again, and reloads the roles. */
function invalidatePerson() {
  useUserStore().change({ isNull: undefined })
  usePermitStore().renew().catch(logError)
}

async function mergePerson(): Promise<void> {
  const store = useUserStore()
  const { changes } = store
  const user = await findUser()
  return changes === store.changes ? store.SET_USER(user) : mergePerson()
}

async function findUser(): Promise<User> {
  const account = await useUserStore().userInfo()
  const person = await findPerson()
  if (!person.isNull)
    return { ...account, isNull: false }

  // Without an identity number don't search: the first result would be another person.
  const reply = person.idCard
    ? await zaraPromiseClient.findCountryFarmerList(CountryFarmerReq.from({ idCard: person.idCard }))
    : undefined
  const found = reply?.toObject().resultsList ?? []
  // The register may have the same identity number for two people.
  const own = found.find(villager => personName(villager.realName) === personName(person.realName)) ?? found[0]
  const registered: Partial<CountryFarmerDto.AsObject> = own ?? {}
  const { realName: _1, area: _2, paperNumber: _3, userId: _4, gender: _5, ...entry } = registered
  return {
    ...account,
    ...toUserFields(person),
    ...entry,
    // The real-name record may have no area, because the app sends none with it.
    areaCode: person.areaCode || account.areaCode,
    // Prefer the account's phone number, because the register may still have the old one.
    mobilePhone: account.mobilePhone || entry.mobilePhone || '',
  }
}

/** Whether the user has passed real-name authentication. Throws if the services do not answer. */
export async function hasRealName(): Promise<boolean> {
  const store = useUserStore()
  // Read the user record only after an `await`. Otherwise `useLoaded(hasRealName)` would track the record, and a reload
  // after any change of the record would hide the page's data.
  await null
  try {
    // Ask again after a stored "no": the user may be verified by now, on another phone or by a call with a lost reply.
    if (store.user?.isNull === false && (await findPerson()).isNull)
      invalidatePerson()
    if (store.user?.isNull === undefined)
      await mergePerson()
  }
  catch (e) {
    logError(e)
    throw new Error('实名信息获取失败，请重试')
  }
  return !!store.user?.isNull
}

interface AuthenticationReply { getIsSuccess: () => boolean, getAddMessage: () => string }

/**
 * Checks the reply to a real-name authentication, and returns the message in it, if any. If the service refuses a new
 * record, or the reply is lost, loads the user's record to check whether it is already stored: this try or an earlier
 * one may have succeeded.
 */
export async function authenticated(
  { realName, idCard }: { realName: string, idCard: string },
  sent: Promise<AuthenticationReply>,
) {
  const isSamePerson = (person: { idCard?: string } | null) => person?.idCard?.toUpperCase() === idCard.toUpperCase()
  /**
   * Whether the user already has a record with this identity number. The call then only changes the record, so it can
   * safely be sent again.
   */
  const hasRecord = isSamePerson(useUserStore().user)
  async function findDone(): Promise<AuthenticationReply | undefined> {
    const person = await findPerson()
    return person.isNull && personName(person.realName) === personName(realName) && isSamePerson(person)
      ? { getIsSuccess: () => true, getAddMessage: () => '' }
      : undefined
  }

  let text: string | undefined
  try {
    const reply = await (hasRecord ? resendIfLost(sent) : findIfLost(sent, findDone))
    text = accepted(reply, reply => reply.getIsSuccess()).getAddMessage()
  }
  catch (failure) {
    if (mayHaveArrived(failure))
      invalidatePerson()
    else if (!hasRecord && await findDone().catch(() => undefined))
      return invalidatePerson()
    throw failure
  }
  invalidatePerson()
  return text
}

/** The user's identity number, empty without a real-name record. */
export async function ownIdCard() {
  return await hasRealName() ? useUserStore().user?.idCard ?? '' : ''
}

/** Converts a real-name record to fields of the user record. */
function toUserFields({ area, gender, bankCard, ...person }: IsPersonMessageRes.AsObject) {
  return {
    ...person,
    areaName: area,
    gender: gender && (gender === '男' ? '1' : '2'),
    bankCard: `${bankCard.slice(0, 6)}**********${bankCard.slice(-3)}`,
  }
}
