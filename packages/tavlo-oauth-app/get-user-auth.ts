import type { IsPersonMessageRes } from '@proto/zara'
import type { User } from './stores/user'
import { logError } from '@kit/log'
import { accepted } from '@kit/replies'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryFarmerReq, IsPersonMessageReq } from '@proto/zara'
import { useUserStore } from './stores/user'

const findPerson = async () => (await zaraPromiseClient.isPersonMessage(new IsPersonMessageReq())).toObject()

/** Lays the person behind the account, the real-name record and the register's entry, over the user record. */
export const getUserAuth = () => mergePerson().catch(logError)

async function mergePerson(): Promise<void> {
  const store = useUserStore()
  const account = await store.userInfo()
  const person = await findPerson()
  if (!person.isNull)
    return store.SET_USER({ ...account, isNull: false })

  const user: User = { ...account, ...realName(person) }
  const found = await zaraPromiseClient.findCountryFarmerList(new CountryFarmerReq().setIdCard(person.idCard))
  const { realName: _1, area: _2, paperNumber: _3, userId: _4, gender: _5, ...entry } = found.toObject().resultsList[0] ?? {}
  // The register may not know yet that the user has changed his number.
  store.SET_USER({ ...user, ...entry, mobilePhone: account.mobilePhone || entry.mobilePhone || '' })
}

/** Whether the user has passed real-name authentication; fails when that cannot be learnt. */
export async function hasRealName(): Promise<boolean> {
  const store = useUserStore()
  try {
    // A "no" may be old: he has been authenticated since, by a write whose reply was lost or on another phone.
    if (!store.user?.isNull && (store.user?.isNull === undefined || (await findPerson()).isNull))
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
  try {
    return accepted(await sent, reply => reply.getIsSuccess()).getAddMessage()
  }
  catch (failure) {
    const number = idCard.toUpperCase()
    const wasKnown = useUserStore().user?.idCard === number
    const person = wasKnown ? undefined : await findPerson().catch(() => undefined)
    if (!person?.isNull || person.realName !== realName || person.idCard !== number)
      throw failure
  }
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
