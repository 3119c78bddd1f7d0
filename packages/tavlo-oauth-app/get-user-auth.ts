import type { IsPersonMessageRes } from '@proto/zara'
import type { User } from './stores/user'
import { logError } from '@kit/log'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryFarmerReq, IsPersonMessageReq } from '@proto/zara'
import { useUserStore } from './stores/user'

/** Lays the person behind the account, the real-name record and the register's entry, over the user record. */
export async function getUserAuth(): Promise<void> {
  const store = useUserStore()
  try {
    const account = await store.userInfo()
    const person = (await zaraPromiseClient.isPersonMessage(new IsPersonMessageReq())).toObject()
    if (!person.isNull)
      return store.SET_USER({ ...account, isNull: false })

    const user: User = { ...account, ...realName(person) }
    const found = await zaraPromiseClient.findCountryFarmerList(new CountryFarmerReq().setIdCard(person.idCard))
    const { realName: _1, area: _2, paperNumber: _3, userId: _4, gender: _5, ...entry } = found.toObject().resultsList[0] ?? {}
    // The register may not know yet that the user has changed his number.
    store.SET_USER({ ...user, ...entry, mobilePhone: account.mobilePhone || entry.mobilePhone || '' })
  }
  catch (e) {
    logError(e)
  }
}

/** Whether the user has passed real-name authentication. While that is unknown it is asked anew; fails when it stays so. */
export async function hasRealName(): Promise<boolean> {
  const store = useUserStore()
  if (store.user?.isNull === undefined)
    await getUserAuth()
  if (store.user?.isNull === undefined)
    throw new Error('实名信息获取失败，请重试')
  return store.user.isNull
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
