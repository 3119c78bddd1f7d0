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
  /** A name to sign in with, as an alternative to the phone number. By default it is the phone number. */
  userName: string
  mobilePhone: string
  /** A hash, or '' if the user has not set a password. */
  password: string
  roles: string[]
  realName: string
  nickName: string
  picUrl: string
  /** The code of a village. Only officials of the farm subsidies have the code of a larger area. */
  areaCode: string
  /** The id of the bank that the user works for, or ''. */
  organId: string
  createDate: number
  lastLoginDate: number
  /** The time of the last sign-in with an SMS code. */
  codeDate: number
  /** Whether the user can still claim the gift for new users. */
  hasGift: boolean
}

/**
 * The accounts of all people in the register who use the app, and of a newcomer who is not in the register yet. Those
 * listed in cast.ts have the roles given there, all others are villagers.
 */
export const accounts = table<Account>('accounts', () =>
  [...people, newcomer]
    .filter(person => person.userId)
    .map((person) => {
      const part = cast.find(part => part.person === person)
      return newAccount(person.mobilePhone, {
        userId: person.userId,
        userName: part?.userName ?? person.mobilePhone,
        password: (part && part.hasPassword !== false) || person === newcomer
          ? hashPassword(person.userId, password)
          : '',
        roles: part?.roles ?? ['villager'],
        realName: person.realName,
        areaCode: part?.areaCode ?? person.area,
        organId: part?.organId ?? '',
        createDate: at('2021-03-02').seconds,
        lastLoginDate: daysAgo(1).seconds,
      })
    }))

/** Finds an account by user name ("test3"), phone number, label ("农信社初审") or first role ("accountant") in cast.ts. */
export function accountOf(name: string): Account {
  const part = cast.find(({ label }) => label === name) ?? cast.find(({ roles }) => roles[0] === name)
  const account = accounts.all.find(({ userName, mobilePhone }) => userName === name || mobilePhone === name)
    ?? (part && accounts.peek(part.person.userId))
  if (!account)
    throw new Error(`Nobody is called ${name}`)
  return account
}

/**
 * Returns a new account, but does not store it. Fields that are not in `more` have the values for a user who signs in
 * for the first time.
 */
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
    areaCode: pilotVillages[0]!.code,
    organId: '',
    createDate: now(),
    lastLoginDate: now(),
    codeDate: 0,
    hasGift: true,
    ...more,
  }
}

export type User = ReturnType<typeof userOf>

/** The calling user, as passed to the handlers of a service. */
export function userOf(account: Account) {
  const [first, second] = account.roles
  // Super-administrators have two roles; the second is the one that they have switched to.
  const role = (first === 'mardel' ? second : first) ?? ''
  const level = { towns: 9, villagehead: 12, villager: 12, normal: 12 }[role] ?? 6
  const area = account.areaCode.slice(0, level)
  /** Whether the user has a permission, such as "qelt:message:add". */
  const can = (permission: string) => permissions(account.roles).includes(permission)
  const isCadre = can('qelt:person_manager:menu')
  return {
    ...account,
    role,
    /** The code of the area that the user's role covers: a village, a town, the county or the province. */
    area,
    is: (...roles: string[]) => roles.some(one => account.roles.includes(one)),
    can,
    /**
     * Whether the user is a cadre. Cadres manage the register of people in their area, and see the identity and
     * phone numbers in it.
     */
    isCadre,
    /** Whether the user is a cadre who is responsible for this village. */
    looksAfter: (code: string) => isCadre && code.startsWith(area),
    /**
     * Whether a search covers this village if the request names no area. For users who are responsible for more than
     * one village, it covers only the pilot villages (试点村), like the figures of the county overview.
     */
    surveys: (code: string) => area.length === 12 || isPilot(code),
    /** Refuses the call of a user without this permission. */
    need(permission: string) {
      if (!can(permission))
        throw denied()
    },
    /**
     * Returns the area that a query may search: the requested one if it is inside the user's own area, or the user's
     * own area if the requested one is empty or larger. Refuses the call for all other areas.
     */
    within(code = '') {
      if (!code || area.startsWith(code))
        return area
      if (!code.startsWith(area))
        throw denied()
      return code
    },
  }
}
