import type { User } from './users'
import { cast, newcomer } from './cast'
import { areaName } from './county'
import { maskNumber } from './identity-number'
import { people } from './people'
import { isSameName, isSameNumber } from './same-person'
import { table } from './table'
import { villagers } from './zara/villagers'

/** The verified identity of a user, and the bank card to which their subsidies are paid. */
interface Identity {
  userId: string
  realName: string
  idCard: string
  areaCode: string
  /** The name of the area. Some records have only its code. */
  area: string
  bankName: string
  bankCard: string
}

interface BankCard { idCard: string, bankName: string, bankCard: string }

/** The bank cards to which the county pays subsidies. Some people have none yet. */
export const bankCards = table<BankCard>('bankCards', () =>
  people
    .filter((person, index) => person.age > 17 && (index % 3 !== 2 || cast.some(part => part.person === person)))
    .map(({ paperNumber, familyNo }, index) => ({
      idCard: paperNumber,
      bankName: index % 2 && familyNo !== people[0]!.familyNo ? 'Harlu商银行' : '农商银行',
      bankCard: `6230${String(990000000000 + index * 7919).padStart(15, '0')}`,
    })))

/** Users whose record has the code of their area, but not its name. */
const withoutAreaName = ['村民（二）', '超级管理员（村长身份）']

export const identities = table<Identity>('identities', () => [
  ...cast
    .filter(part => part.isVerified !== false)
    .map(({ label, person }) => ({
      ...recordOf(person.userId, person),
      ...withoutAreaName.includes(label) && { area: '' },
    })),
  recordOf(newcomer.userId, newcomer),
])

function recordOf(
  userId: string,
  { realName, paperNumber, area }: { realName: string, paperNumber: string, area: string },
): Identity {
  const card = bankCards.peek(paperNumber)
  return {
    userId,
    realName,
    idCard: paperNumber,
    areaCode: area,
    area: areaName(area),
    bankName: card?.bankName ?? '',
    bankCard: card?.bankCard ?? '',
  }
}

export function villagerNamed(realName: string, idCard: string) {
  return villagers.all.find(villager =>
    isSameName(villager.realName, realName) && isSameNumber(villager.paperNumber, idCard),
  )
}

/** Whether this person of the register already belongs to another user's account. */
export function isHeldByAnother(villager: { userId: string }, user: User) {
  return !!villager.userId && villager.userId !== user.userId
}

/**
 * Links a user's account to the person in the register with this name and identity number. Returns an error text, or
 * '' if it worked.
 */
export function verify(user: User, realName: string, idCard: string) {
  const villager = villagerNamed(realName, idCard)
  if (!villager)
    return '姓名与身份证号不匹配'
  if (isHeldByAnother(villager, user))
    return '该身份已被其他账号认证'
  identities.delete(user.userId)
  identities.add(recordOf(user.userId, villager))
  const former = villagers.all.find(other => other.userId === user.userId)
  if (former)
    former.userId = ''
  villager.userId = user.userId
  return ''
}

/** The real-name record as the service sends it. Despite its name, `isNull` is true if there is a record. */
export function identityOf(user: User) {
  const identity = identities.peek(user.userId)
  const villager = identity && villagers.all.find(({ paperNumber }) => paperNumber === identity.idCard)
  return identity
    ? {
        ...identity,
        isNull: true,
        gender: villager?.gender === '2' ? '女' : '男',
        tuominIdcard: maskNumber(identity.idCard),
      }
    : { isNull: false }
}
