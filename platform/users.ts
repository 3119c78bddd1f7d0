import { cast, newcomer, password } from './cast'
import { at, daysAgo, now } from './clock'
import { isPilot, pilotVillages } from './county'
import { denied } from './failure'
import { freshId } from './ids'
import { hashPassword } from './passwords'
import { people } from './people'
import { permissions } from './permissions'
import { table } from './table'

export interface Account {
  userId: string
  /** The name to sign in with besides the phone number. */
  userName: string
  mobilePhone: string
  /** A hash; empty until a password is set. */
  password: string
  roles: string[]
  realName: string
  nickName: string
  picUrl: string
  /** Of 12 digits, but for the officials of the farm subsidies. */
  areaCode: string
  /** The bank or office that a staff member works for. */
  organId: string
  createDate: number
  lastLoginDate: number
  /** The last sign-in with an SMS code. */
  codeDate: number
  /** Whether the gift for new users is still to be fetched. */
  hasGift: boolean
}

/** Everybody in the register who uses the app; those of the cast in their roles. */
export const accounts = table<Account>('accounts', () => [...people, newcomer].filter(person => person.userId).map((person) => {
  const part = cast.find(part => part.person === person)
  return newAccount(person.mobilePhone, {
    userId: person.userId,
    userName: part?.userName ?? person.mobilePhone,
    password: (part && part.hasPassword !== false) || person === newcomer ? hashPassword(person.userId, password) : '',
    roles: part?.roles ?? ['villager'],
    realName: person.realName,
    areaCode: part?.areaCode ?? person.area,
    organId: part?.organId ?? '',
    createDate: at('2021-03-02').seconds,
    lastLoginDate: daysAgo(1).seconds,
  })
}))

/** The account of this name or phone number, or of this label or role in the cast: "test3", "农信社初审", "accountant". */
export function accountOf(name: string): Account {
  const part = cast.find(({ label }) => label === name) ?? cast.find(({ roles }) => roles[0] === name)
  const account = accounts.all.find(({ userName, mobilePhone }) => userName === name || mobilePhone === name) ?? (part && accounts.peek(part.person.userId))
  if (!account)
    throw new Error(`Nobody is called ${name}`)
  return account
}

/** An account as a phone number gets it that signs in for the first time. */
export function newAccount(mobilePhone: string, more: Partial<Account> = {}): Account {
  return {
    userId: freshId(),
    userName: mobilePhone,
    mobilePhone,
    password: '',
    roles: ['normal'],
    realName: '',
    nickName: `用户${mobilePhone.slice(-4)}`,
    picUrl: '',
    areaCode: pilotVillages[0].code,
    organId: '',
    createDate: now(),
    lastLoginDate: now(),
    codeDate: 0,
    hasGift: true,
    ...more,
  }
}

export type User = ReturnType<typeof userOf>

/** The caller of a service, as its handlers see him. */
export function userOf(account: Account) {
  const [first, second] = account.roles
  // Super-administrators act in the role that they have switched to.
  const role = (first === 'mardel' ? second : first) ?? ''
  const level = { towns: 9, villagehead: 12, villager: 12, normal: 12 }[role] ?? 6
  const area = account.areaCode.slice(0, level)
  /** Whether he holds a permission, such as "qelt:message:add". */
  const can = (permission: string) => permissions(account.roles).includes(permission)
  const isCadre = can('qelt:person_manager:menu')
  return {
    ...account,
    role,
    /** What he answers for: the county, a town or a village. */
    area,
    is: (...roles: string[]) => roles.some(one => account.roles.includes(one)),
    can,
    /** Whether he keeps the register of his area. Only cadres learn other people's numbers. */
    isCadre,
    /** Whether he is a cadre and this village lies in his area. */
    looksAfter: (code: string) => isCadre && code.startsWith(area),
    /** Whether a search that names no area covers this village: above a village the pilot ones, which the overviews count. */
    surveys: (code: string) => area.length === 12 || isPilot(code),
    /** Refuses the call of a user without this permission. */
    need(permission: string) {
      if (!can(permission))
        throw denied()
    },
    /** The area that a query may cover: the one asked for inside his own, else his own. Another's is refused. */
    within(code = '') {
      if (!code || area.startsWith(code))
        return area
      if (!code.startsWith(area))
        throw denied()
      return code
    },
  }
}
