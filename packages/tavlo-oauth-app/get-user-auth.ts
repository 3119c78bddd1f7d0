import type { IsPersonMessageRes } from '@proto/zara'
import type { User } from './stores/user'
import { accepted, findIfLost, mayHaveArrived, resendIfLost } from '@kit/data'
import { logError } from '@kit/log'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryFarmerReq, IsPersonMessageReq } from '@proto/zara'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

const findPerson = async () => (await zaraPromiseClient.isPersonMessage(new IsPersonMessageReq())).toObject()

/** Lays the person behind the account, the real-name record and the register's entry, over the user record. */
export const getUserAuth = () => mergePerson().catch(logError)

/** He is another one now, and may have other roles. */
function becomeAnother() {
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

  const found = await zaraPromiseClient.findCountryFarmerList(new CountryFarmerReq().setIdCard(person.idCard))
  const { realName: _1, area: _2, paperNumber: _3, userId: _4, gender: _5, ...entry } = found.toObject().resultsList[0] ?? {}
  // The register may not know yet that the user has changed his number.
  return { ...account, ...realName(person), ...entry, mobilePhone: account.mobilePhone || entry.mobilePhone || '' }
}

/** Whether the user has passed real-name authentication; fails when that cannot be learnt. */
export async function hasRealName(): Promise<boolean> {
  const store = useUserStore()
  // A read that asks is not built from what is known before: the answer would make it another question.
  await null
  try {
    // A "no" may be old: he has been authenticated since, by a write whose reply was lost or on another phone.
    if (store.user?.isNull === false && (await findPerson()).isNull)
      becomeAnother()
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
 * Checks the reply of an authentication, and answers its text, if any. When it was lost, or when a second try is refused because
 * the first has arrived, what counts is whether the service now knows the user as this person.
 */
export async function authenticated({ realName, idCard }: { realName: string, idCard: string }, sent: Promise<AuthenticationReply>) {
  const isOwn = (person: { idCard?: string } | null) => person?.idCard?.toUpperCase() === idCard.toUpperCase()
  /** Only his record changes, which does no harm twice. */
  const isKnown = isOwn(useUserStore().user)
  async function findDone(): Promise<AuthenticationReply | undefined> {
    const person = await findPerson()
    return person.isNull && person.realName === realName && isOwn(person) ? { getIsSuccess: () => true, getAddMessage: () => '' } : undefined
  }

  let text: string | undefined
  try {
    const reply = await (isKnown ? resendIfLost(sent) : findIfLost(sent, findDone))
    text = accepted(reply, reply => reply.getIsSuccess()).getAddMessage()
  }
  catch (failure) {
    if (mayHaveArrived(failure))
      becomeAnother()
    else if (!isKnown && await findDone().catch(() => undefined))
      return becomeAnother()
    throw failure
  }
  becomeAnother()
  return text
}

/** The user's own identity number; empty without a real-name record. */
export async function ownIdCard() {
  return await hasRealName() ? useUserStore().user?.idCard ?? '' : ''
}

/** `isNull` is true when the person HAS a record. */
function realName({ area, gender, bankCard, ...person }: IsPersonMessageRes.AsObject) {
  return {
    ...person,
    areaName: area,
    gender: gender === '男' ? '1' : '2',
    bankCard: `${bankCard.slice(0, 6)}**********${bankCard.slice(-3)}`,
  }
}
