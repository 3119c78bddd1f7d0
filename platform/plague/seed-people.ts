import type { Person } from '../people'
import { cast } from '../cast'
import { pilotVillages } from '../county'
import { identityNumber } from '../identity-number'
import { people } from '../people'

/** The village of most users in `cast`. */
export const home = pilotVillages[0]!.code

export const castAs = (userName: string) => cast.find(part => part.userName === userName)!.person

export const householdOf = ({ familyNo }: Person) => people.filter(person => person.familyNo === familyNo)

const household = householdOf(castAs('test4')) as [Person, Person, Person, Person]

/**
 * The household of the user "test4": the user themselves, a member who has clocked in today, one who has not, and
 * one who is away.
 */
export const [villager, clockedMember, waitingMember, absentMember] = household

const castFamilies = new Set(cast.map(({ person }) => person.familyNo))

/**
 * Adults of a village for seed records. Leaves out the households of the accounts that `npm start` prints. `liveType`
 * is "1" for residents, "0" for people who live elsewhere.
 */
export function extras(area: string, liveType: string) {
  return people.filter(person =>
    person.area === area
    && person.liveType === liveType
    && person.isCancellation === '1'
    && person.age >= 18
    && !castFamilies.has(person.familyNo),
  )
}

const names = ['孙立群', '何晓燕', '马国栋', '罗春梅', '郭志远', '梁雅琴', '宋建华', '韩冬雪']

/** Creates a person from another county. */
export function stranger(serial: number) {
  return {
    realName: names[serial % names.length]!,
    idCard: identityNumber('990221', `${1968 + serial * 7 % 32}0${1 + serial % 9}15`, 101 + serial),
    mobilePhone: `1370000${String(serial + 1).padStart(4, '0')}`,
  }
}

export function contactOf({ realName, paperNumber, mobilePhone }: Person) {
  return { realName, idCard: paperNumber, mobilePhone }
}
