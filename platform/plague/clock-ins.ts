/*
 * Handles the daily health reports: users file them for their household, and cadres list them,
 * remind people who are late or ask for a new report. `clocksIn` picks the valid reports of one
 * day from `clocks`, and `clockedToday` and `notClockedIn` build on it, matching reports to the
 * people of `presentIn` by `idCard`. Voiding a report of today therefore puts a person who is
 * present back among the late ones and lets them file again.
 */
import type { at } from '../clock'
import type { User } from '../users'
import type { Present } from './presence'
import { clockedBy, clockResult, noRealName } from '@codes/plague'
import { residence } from '@codes/zara'
import { YqClockDto } from '@proto/plague'
import { plagueService } from '@proto/plague/service'
import { daysAgo, now } from '../clock'
import { COUNTY, placeName } from '../county'
import { denied, validIf } from '../failure'
import { identities } from '../identities'
import { freshId, stableId } from '../ids'
import { randomFrom } from '../random'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { isSameHousehold, villagerOf, villagers } from '../zara/villagers'
import { namesOfLevels } from './options'
import { presentIn } from './presence'
import { cadreArea, earlierToday, fitting, inBatch, isOnDay, needCadreOf, refused, startOfDay } from './rules'
import { castAs, clockedMember, home, villager, waitingMember } from './seed-people'

/** Fields of a clock-in (打卡, the daily report of one's health) that the app does not see. */
interface Own {
  /** The village where the person is registered as present. The form's `areaCode` is where they say they are. */
  village: string
  /** True if the village has asked the person to clock in again. This record then no longer counts. */
  isVoid: boolean
}

/** How many people in the first village have not clocked in today: enough for three pages of the list. */
const LATE_AT_HOME = 57

/**
 * Builds the records oldest first, because `findYqClockPage` reverses the table's order to show
 * the latest first. The random draws share one generator, so moving a statement changes the seeded
 * data.
 */
function seeds() {
  const random = randomFrom(1201)
  const everybody = presentIn(COUNTY)
  const clock = ({ id, ...person }: Present, date: ReturnType<typeof at>, isIll: boolean, by?: typeof villager) => {
    const { village } = person
    // An area code starts with the codes of the levels above it, so its first 2, 4, 6 and 9 digits
    // name them.
    const levels = {
      province: village.slice(0, 2),
      city: village.slice(0, 4),
      area: village.slice(0, 6),
      country: village.slice(0, 9),
      areaCode: village,
    }
    // `userId` takes the person's `id` here, not an account's, just as in requests to
    // `addYqClock`. The temperatures lie on either side of the limit of 37.2 that is used there.
    return {
      ...person,
      ...levels,
      userId: id,
      allCityName: namesOfLevels(...Object.values(levels)),
      fullAddress: `${placeName(village)}${random.between(1, 120)}号`,
      bodyThermometer: { value: isIll ? `37.${random.between(4, 9)}` : `36.${random.between(1, 8)}` },
      isSymptom: Number(isIll && random.chance(0.6)),
      clockResult: isIll ? clockResult.abnormal : clockResult.normal,
      isHelper: by && by.farmerId!.value !== id ? clockedBy.helper : clockedBy.self,
      clockHelper: by?.realName ?? '',
      createUserId: by?.userId ?? '',
      createDate: date,
      modifyDate: date,
    }
  }
  const find = ({ paperNumber }: typeof villager) => everybody.find(({ idCard }) => idCard === paperNumber)!
  // These people need a known state, so they stay out of the random draws. Of the four, only
  // `clockedMember` gets a report for today.
  const own = [villager, waitingMember, castAs('test3'), clockedMember].map(find)
  const others = everybody.filter(person => !own.includes(person))
  const atHome = others
    .filter(({ village }) => village === home)
    .map(person => ({ person, lot: random.between(0, 9999) }))
    .sort((a, b) => a.lot - b.lot)
  // Skips the first 54 people in the order of their lots. Together with the three in `own` who
  // have no report today, that makes the 57 of `LATE_AT_HOME`.
  const punctual = [
    ...atHome.slice(LATE_AT_HOME - 3).map(({ person }) => person),
    ...others.filter(({ village }) => village !== home && random.chance(0.7)),
  ]
  return [
    clock(find(villager), daysAgo(2), true, villager),
    clock(find(villager), daysAgo(1), false, villager),
    ...others.filter(() => random.chance(0.02)).map(person => clock(person, daysAgo(1), true)),
    ...punctual.map((person, index) =>
      clock(person, earlierToday(0.5 + index / punctual.length * 0.4), index % 19 === 2),
    ),
    clock(find(clockedMember), earlierToday(0.95), false, villager),
  ]
}

/**
 * Void reports stay in this table, so code that counts reports has to go through `clocksIn`.
 */
export const clocks = table<YqClockDto, Own>('clocks', YqClockDto, seeds)

/** The reminders to clock in that were sent. */
export const urges = table<{ urgeId: string, idCard: string, date: number }>('urges')

/**
 * Matches the area by prefix: a town's code finds its villages, and an empty string finds every
 * village. The number `daysAgo` hides the imported function of that name.
 */
function clocksIn(area: string, daysAgo = 0) {
  return clocks.all.filter(clock =>
    !clock.isVoid && clock.village.startsWith(area) && isOnDay(clock.createDate, daysAgo),
  )
}

export function abnormalIn(area: string, daysAgo = 0) {
  return clocksIn(area, daysAgo).filter(clock => clock.clockResult === clockResult.abnormal)
}

/**
 * Looks in all areas, so that a report still counts after the person has moved to another village
 * on the same day.
 */
const clockedToday = () => new Set(clocksIn('').map(clock => clock.idCard))

/** The people in an area who have not clocked in today. Each has a `clockId` for the day, used to send a reminder. */
export function notClockedIn(area: string) {
  // The id is derived from the person and the day, because nothing is stored for a missing report.
  // `addYqClockUrgeList` builds this list anew and has to find the ids that the app got from
  // `findYqNoClockpage`.
  const clocked = clockedToday()
  return presentIn(area)
    .filter(({ idCard }) => !clocked.has(idCard))
    .map(person => ({ ...person, clockId: stableId('clock', person.id, startOfDay()) }))
}

/**
 * Returns the household of the signed-in user: undefined if they have no verified real name, empty if they are not
 * in the register.
 */
function householdOf(user: User) {
  const self = villagerOf(user)
  return identities.peek(user.userId)
    && villagers.all.filter(person =>
      (person === self || isSameHousehold(person, self)) && person.isCancellation !== residence.cancelled,
    )
}

export default serve(plagueService, {
  findYqClockFamilyList(_, { user }) {
    const household = householdOf(user)
    if (!household)
      return { code: noRealName, message: '未实名认证' }
    const [clocked, present] = [clockedToday(), presentIn('')]
    const resultsList = household.map(({ farmerId, realName, paperNumber }) => ({
      id: farmerId!.value,
      realName,
      isClocked: clocked.has(paperNumber) ? '1' : '0',
      isInvillage: present.some(({ idCard }) => idCard === paperNumber) ? '1' : '0',
    }))
    return { ...done(), resultsList }
  },

  addYqClock(req, { user }) {
    // `req.userId` holds a `farmerId`. Users without a verified name end up here with undefined,
    // and are denied like those who name somebody outside their household.
    const member = householdOf(user)?.find(({ farmerId }) => farmerId!.value === req.userId)
    if (!member)
      throw denied()
    const person = presentIn('').find(({ id }) => id === req.userId)
    if (!person)
      return refused('非在村人员不需要打卡')
    if (clockedToday().has(person.idCard))
      return refused('今日已打卡，无需重复打卡')
    // A missing temperature becomes NaN, which fails both comparisons and is refused. The limits
    // themselves, 34 and 43, are refused too.
    const temperature = Number(req.bodyThermometer?.value)
    if (!(temperature > 34 && temperature < 43))
      return refused('请填写正确的体温')
    // 37.2 is still normal and 37.3 is not. One set flag is enough for an abnormal result, even at
    // 36.5.
    const isIll = temperature > 37.2
      || [
        req.isSymptom,
        req.isDangerTravel,
        req.isIsolatePerson,
        req.isHotPerson,
        req.isContactCold,
        req.isContactPatie,
      ].some(Boolean)
    const isSelf = member.userId === user.userId
    // `person` comes after `req`, so that the name, number and village known to the server replace
    // those in the request. `areaCode` is not part of `person` and stays as the user entered it.
    return done(clocks.add({
      ...req,
      ...person,
      clockId: '',
      clockResult: isIll ? clockResult.abnormal : clockResult.normal,
      isHelper: isSelf ? clockedBy.self : clockedBy.helper,
      clockHelper: isSelf ? '' : user.realName,
      allCityName: namesOfLevels(req.province, req.city, req.area, req.country, req.areaCode),
      createUserId: user.userId,
    }))
  },

  // Finds reports by who filed them, so those for family members are included, and void ones as
  // well.
  findYqClockList: (req, { user }) => clocks.where({ createUserId: user.userId }).list(req, {}, '-createDate'),

  findYqClockById(id, { user }) {
    // Whoever filed the report may read it. For others, the village where the person was present
    // decides, not the `areaCode` from the form.
    const clock = clocks.get(id)
    if (clock.createUserId !== user.userId)
      needCadreOf(user, clock.village)
    return clock
  },

  findYqClockPage(req, { user }) {
    const area = cadreArea(user, req.areaCode)
    return pageOf(
      clocksIn(area)
        .filter(fitting(req))
        .filter(clock => !req.clockResult || clock.clockResult === req.clockResult)
        .reverse(),
      req,
    )
  },

  findYqNoClockpage: (req, { user }) => pageOf(notClockedIn(cadreArea(user, req.areaCode)).filter(fitting(req)), req),

  addYqClockUrgeList(req, { user }) {
    validIf(req.areaCode)
    const isChosen = inBatch(req.flag, req.clockIdList)
    // Applies the same filters as `findYqNoClockpage`. People who have clocked in since the list
    // was loaded drop out, and the request is refused only if nobody is left.
    const chosen = notClockedIn(cadreArea(user, req.areaCode))
      .filter(fitting(req))
      .filter(({ clockId }) => isChosen(clockId))
    chosen.forEach(({ idCard }) => urges.add({ urgeId: freshId(), idCard, date: now() }))
    return chosen.length ? done() : refused('所选人员均已打卡')
  },

  addYqClockRedoList({ clockIdList }, { user }) {
    // The result is not used: the call is there for its check, which also covers an empty list.
    cadreArea(user)
    const chosen = clockIdList.map(id => clocks.get(id))
    // Checks the whole selection before changing anything, so that a failed check leaves no report
    // voided.
    chosen.forEach(clock => needCadreOf(user, clock.village))
    chosen.forEach(clock => clock.isVoid = true)
    return done()
  },
})
