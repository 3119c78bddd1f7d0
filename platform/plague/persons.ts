/*
 * Keeps the people whom villages watch, the visitors whom users register, and the lists of people
 * for whom a user can report a journey. `saveYqPerson` leads to one of three paths: editing one's
 * own visitor, registering a visitor, or adding a watched person as a cadre. Rows in `reportLists`
 * copy the contact data and point to their source by `personId`, which is a `farmerId` for
 * villagers and an id from `persons` for others. Whether somebody is present, as told by
 * `presence.ts`, decides which journeys and visits are accepted.
 */
import type { User } from '../users'
import { isolationEnded, personKind, personRefusal, reportedPerson, reportType } from '@codes/plague'
import { resident } from '@codes/zara'
import { YqPersonDto, YqPersonReportRelDto } from '@proto/plague'
import { plagueService } from '@proto/plague/service'
import { cast } from '../cast'
import { at, daysAgo, now } from '../clock'
import { COUNTY, pilotVillages, villages } from '../county'
import { denied, validIf } from '../failure'
import { holderOf } from '../identity-number'
import { isSameName } from '../same-person'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { personStateNames, registerTypeNames } from './options'
import { isPresent, presentIn, villagerWith } from './presence'
import { fileVisit, hasOpenVisit } from './report-log'
import { cadreArea, identityIn, needCadreOf, needResident, readable, refused } from './rules'
import { contactOf, extras, home, householdOf, stranger } from './seed-people'

type Registered = YqPersonDto.AsObject

/**
 * `daysAgo` with a negative number lies in the future: `daysAgo(-3)` is three days ahead. The
 * second isolation ends 50 minutes after this module is loaded.
 */
const isolations = [
  { personState: 3, startDate: daysAgo(4), endDate: daysAgo(-3), reason: '自中风险地区返回' },
  { personState: 4, startDate: daysAgo(7), endDate: at(now() + 50 * 60_000), reason: '与确诊病例同车次' },
  { personState: 5, startDate: daysAgo(20), endDate: daysAgo(6), reason: '集中隔离期满后居家观察' },
  { personState: isolationEnded, startDate: daysAgo(5), endDate: daysAgo(-2), reason: '复核后排除密切接触' },
]
const concerns = ['独居老人，有慢性病', '从事冷链运输', '近期从外省返回', '走访亲友，暂住本村']

/**
 * The people whom a village watches: those in isolation or under observation (`monitored`), and those who need
 * attention for another reason (`special`). The table also stores the visitors whom users have added.
 */
export const persons = table('epidemicPersons', YqPersonDto, () =>
  pilotVillages.flatMap(({ code: areaCode }, index) => {
    // Leaves out the first one, whom the seeded moves in `presence.ts` let depart today.
    const neighbours = extras(areaCode, resident.yes).slice(1).map(contactOf)
    // The home village gets all four entries of both lists. The others get 0, 1 or 2 of each, so
    // that empty lists occur too.
    const count = areaCode === home ? 4 : index % 3
    return [
      ...isolations
        .slice(0, count)
        .map((isolation, at) => ({
          ...neighbours[at],
          ...isolation,
          areaCode,
          personType: personKind.monitored,
          registerType: at ? 1 : 3,
          createDate: isolation.startDate,
        })),
      ...concerns
        .slice(0, count)
        .map((reason, at) => ({
          ...at % 2 ? stranger(40 + index * 4 + at) : neighbours[4 + at],
          reason,
          areaCode,
          personType: personKind.special,
          registerType: at + 1,
          createDate: daysAgo(9 - at),
        })),
    ]
  }))

/** The people for whom each user can report a journey. In the seed data, this is the user's household. */
export const reportLists = table('reportLists', YqPersonReportRelDto, () => {
  const present = new Set(presentIn(home).map(person => person.idCard))
  return cast
    .filter(part => part.roles[0] !== 'normal')
    .flatMap(({ person: owner }) =>
      householdOf(owner).map(person => ({
        ...contactOf(person),
        personId: person.farmerId!.value,
        personType: reportedPerson.villager,
        reportType: present.has(person.paperNumber) ? reportType.leave : reportType.return,
        createUserId: owner.userId,
      })))
})

/**
 * Compares the area by prefix, so the code of a town or the county covers its villages.
 */
export function watchedIn(area: string, personType: number) {
  return persons.all.filter(person => person.personType === personType && person.areaCode.startsWith(area))
}

/**
 * Age and gender are worked out from the identity number at each request, so the age stays right
 * as time passes.
 */
function shown(person: Registered) {
  const { gender, age } = holderOf(person.idCard)
  return {
    ...person,
    age,
    gender: Number(gender),
    registertypeName: person.registerType ? registerTypeNames[person.registerType] : '',
    personstateName: personStateNames[person.personState],
  }
}

function registerVisitor(
  visitor: Partial<Registered> & Pick<Registered, 'realName' | 'idCard' | 'mobilePhone' | 'areaCode' | 'reason'>,
  user: User,
) {
  // Villagers are refused, because they have a record in the register and their moves are reported
  // through `reportLists`.
  if (villagerWith(visitor.idCard))
    return refused('该用户是村民', personRefusal.villager)
  // Needs the full code of a village. A town's code, which works as a prefix elsewhere, is refused
  // here.
  if (!villages.some(({ code }) => code === visitor.areaCode))
    return refused('请选择本县的来访村', personRefusal.presence)
  // A visit that is still open counts as well as actual presence, so a second request cannot
  // register the same visit again.
  if (hasOpenVisit(visitor.idCard, visitor.areaCode) || isPresent(visitor.idCard, visitor.areaCode))
    return refused('该访客已登记，请勿重复登记', personRefusal.presence)
  return done(fileVisit(persons.add({ ...visitor, createUserId: user.userId }), user))
}

/** Changes a visitor's contact data in `persons` and `reportLists`. Only the user who added the visitor may do this. */
function editVisitor(person: Registered, contact: Pick<Registered, 'realName' | 'idCard' | 'mobilePhone'>, user: User) {
  // Being the creator is not enough: a cadre who added a watched person cannot change that record
  // on this path, since its `personType` is not `visitor`.
  if (person.createUserId !== user.userId || person.personType !== personKind.visitor)
    throw denied()
  if (villagerWith(contact.idCard))
    return refused('该身份证号属于村民，请重新添加')
  // The contact data exists in both tables, so both have to change together. Otherwise a journey
  // would be reported with the old name or number.
  for (const record of [person, ...reportLists.where({ personId: person.personId }).all])
    Object.assign(record, contact)
  return done()
}

export default serve(plagueService, {
  findYqPersonById: (id, { user }) => shown(readable(persons.get(id), user)),

  findYqPersonPage: (req, { user }) =>
    pageOf(watchedIn(cadreArea(user, req.areaCode), req.personType).map(shown).reverse(), req),

  saveYqPerson(req, { user }) {
    const contact = { ...identityIn(req), mobilePhone: req.mobilePhone }
    if (req.personId)
      return editVisitor(persons.get(req.personId), contact, user)
    // This path needs no cadre, so it has to come before the call of `cadreArea` below.
    if (req.personType === personKind.visitor)
      return registerVisitor({ ...req, ...contact }, user)
    validIf(req.areaCode)
    // The later properties win: the area that `cadreArea` returns replaces the one in the request.
    return done(persons.add({ ...req, ...contact, areaCode: cadreArea(user, req.areaCode), createUserId: user.userId }))
  },

  updateYqPerson(req, { user }) {
    // The area comes from the stored record and is set last, so a request can neither pass the
    // check with another village nor move the person there. Without an `idCard` in the request,
    // the spread adds nothing and `identityIn` is not called.
    const { areaCode } = persons.get(req.personId)
    needCadreOf(user, areaCode)
    return done(persons.save({ ...req, ...req.idCard && identityIn(req), areaCode }))
  },

  deleteYqPerson(id, { user }) {
    // The record has to be read before it is deleted, as its area decides who may do this.
    needCadreOf(user, persons.get(id).areaCode)
    return done(persons.delete(id))
  },

  findYqPersonReportRelList: (req, { user }) =>
    reportLists.where({ createUserId: user.userId }).list(req, { reportType: 'equal' }),

  addReportPerson(req, { user }) {
    needResident(user)
    const contact = { ...identityIn(req), mobilePhone: req.mobilePhone }
    const entry = { createUserId: user.userId, reportType: req.reportType }
    const known = villagerWith(contact.idCard)
    if (known && !isSameName(known.realName, contact.realName))
      return refused('姓名与身份证号不匹配')
    // Both sides are booleans, and equal ones are refused: somebody who is present cannot return
    // (true and true), and somebody who is absent cannot leave (false and false).
    if (isPresent(contact.idCard, user.areaCode) === (entry.reportType === reportType.return))
      return refused('人员在村状态不符', personRefusal.presence)
    // Refuse people whose identity number is from this county but not in the register: the village's cadres have to
    // check them first.
    if (!known && contact.idCard.startsWith(COUNTY))
      return refused('等待村干部审核', personRefusal.villager)
    // `entry` includes `reportType`, so the same person may be in the user's list for leaving and
    // in the one for returning.
    if (reportLists.where({ ...entry, idCard: contact.idCard }).all.length)
      return refused('该人员已在名单中')
    const visitor = { ...contact, personType: personKind.visitor, areaCode: user.areaCode, createUserId: user.userId }
    // Comes after all the refusals, since it may add a record to `persons`. The new id links the
    // entry to that record, which `editVisitor` relies on.
    const personId = known?.farmerId!.value ?? persons.add(visitor).personId
    return done(reportLists.add({
      ...entry,
      ...contact,
      personId,
      personType: known ? reportedPerson.villager : reportedPerson.visitor,
    }))
  },

  deleteYqPersonReportRel(id, { user }) {
    // Deletes just the entry in the list. A visitor's record in `persons` stays.
    if (reportLists.get(id).createUserId !== user.userId)
      throw denied()
    return done(reportLists.delete(id))
  },
})
