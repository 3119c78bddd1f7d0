/*
 * Keeps villagers' vaccination reports and answers the app's calls about them. A new report enters
 * the table through `saveYqInoculation` as `reported`, waits in `awaitingReview`, and counts in
 * `confirmed` once `updateYqInoculationDetail` sets that state. The list of people and the totals
 * both come from `peopleOf`, which groups villagers by their confirmed report, so a waiting report
 * changes no number. The handlers are served with the default access, so `user` is set in each
 * call.
 */
import type { User } from '../users'
import { vaccinationGroup as group, population, vaccinationState } from '@codes/plague'
import { residence, resident } from '@codes/zara'
import { YqInoculationDto } from '@proto/plague'
import { plagueService } from '@proto/plague/service'
import { daysAgo } from '../clock'
import { Failure, validIf } from '../failure'
import { picture } from '../files'
import { freshId, stableId } from '../ids'
import { people } from '../people'
import { randomFrom } from '../random'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { isSameHousehold, villagerOf, villagers } from '../zara/villagers'
import { villagerWith } from './presence'
import { cadreArea, fitting, needCadreOf, needResident, readable, refused } from './rules'
import { contactOf, extras, home, householdOf, villager } from './seed-people'

interface Own {
  areaCode: string
  /**
   * The id by which the village's review list opens the report. Some of the seeded reports have none: the list opens
   * them by their `inoculationId`.
   */
  inoculationDetailId: string
  inoculationState: number
  /**
   * 0 until a user who looks after the area opens the report, then 1. The statistics don't depend
   * on it.
   */
  reportState: number
}
type Report = YqInoculationDto.AsObject & Own

/**
 * `inoculationResult` is the number of doses received, `inoculationTimes` the number needed:
 * `groupOf` puts `dosed(2, 3)` in `group.unfinished` and `dosed(2, 2)` in `group.complete`.
 */
function dosed(inoculationResult: number, inoculationTimes: number) {
  return { isInoculation: 1, inoculationResult, inoculationTimes, picUrl: picture('预防接种凭证') }
}
/**
 * Without a dose, `inoculationResult` holds the group itself. The order matters: `seeds` gives one
 * outcome to each waiting person by index, and adds 0 and 4 twice more for the confirmed reports,
 * so each of these two has 3 chances in 9 and the others 1 in 9.
 */
const outcomes = [
  dosed(3, 3),
  dosed(2, 3),
  { inoculationResult: group.contraindicated, remark: '对疫苗成分过敏，医生建议暂缓' },
  { inoculationResult: group.notArranged, remark: '在外务工，等待单位统一安排' },
  dosed(2, 2),
]

function seeds() {
  // The same sequence of draws gives the same reports at each start. An added or moved draw
  // changes the ones after it.
  const random = randomFrom(1215)
  const waiting = extras(home, resident.yes).slice(-5)
  const withoutReport = [...waiting, ...householdOf(villager)]
  const reportOf = (person: typeof villager) => ({
    ...contactOf(person),
    farmerId: person.farmerId!.value,
    areaCode: person.area,
    createUserId: person.userId,
  })
  // Among the waiting reports, those at index 1 and 3 have no `inoculationDetailId`, and later
  // ones are newer: index 0 is 4.2 days old, index 4 only 0.2.
  return [
    ...people
      .filter(person => person.age >= 3 && !withoutReport.includes(person) && random.chance(0.88))
      .map(person => ({
        ...reportOf(person),
        ...random.pick([...outcomes, outcomes[0], outcomes[0], outcomes[4], outcomes[4]]),
        inoculationDetailId: stableId('review', person.paperNumber),
        inoculationState: vaccinationState.confirmed,
        reportState: 1,
        createDate: daysAgo(random.between(20, 200)),
      })),
    ...waiting.map((person, index) => ({
      ...reportOf(person),
      ...outcomes[index],
      inoculationDetailId: index % 2 ? '' : stableId('review', person.paperNumber),
      inoculationState: vaccinationState.reported,
      reportState: index < 2 ? 1 : 0,
      createDate: daysAgo(4.2 - index),
    })),
  ]
}

const vaccinations = table<YqInoculationDto, Own>('vaccinations', YqInoculationDto, seeds)

export function awaitingReview(area: string) {
  return vaccinations
    .where({ inoculationState: vaccinationState.reported })
    .find({ areaCode: area }, { areaCode: 'prefix' }, '-createDate')
}

/**
 * Detail replies use other names for the doses: 2 of 3 becomes `inoculationTimes` 2 and
 * `allInoculationTimes` 3. The result is a copy, so the renamed values don't get into the report
 * itself.
 */
function asDetail(report: Report) {
  return { ...report, inoculationTimes: report.inoculationResult, allInoculationTimes: report.inoculationTimes }
}

/** Maps each villager's `farmerId` to their current vaccination record: the last report that the village confirmed. */
function confirmed() {
  // A `Map` keeps the last value for a repeated key, so the order of the rows decides which report
  // is current.
  return new Map(
    vaccinations.where({ inoculationState: vaccinationState.confirmed }).all.map(report => [report.farmerId, report]),
  )
}

function groupOf(report?: Report) {
  if (!report)
    return group.none
  return !report.isInoculation
    ? report.inoculationResult
    : report.inoculationResult < report.inoculationTimes
      ? group.unfinished
      : group.complete
}

/**
 * Returns the people behind a number in the statistics. The type `group.none` has two meanings: for `population.all`,
 * people without a confirmed report; for residents or the floating population alone, people who have reported that they
 * are not vaccinated.
 */
function peopleOf(area: string, personType: number, type: number) {
  const reports = confirmed()
  const groups = type === group.none && personType !== population.all
    ? [group.contraindicated, group.notArranged]
    : [type]
  // The prefix lets the code of a larger area include the places below it. Anybody whose
  // `liveType` is not `resident.yes` belongs to the floating population.
  return villagers.all
    .filter(person =>
      person.area.startsWith(area)
      && person.isCancellation !== residence.cancelled
      && groups.includes(groupOf(reports.get(person.farmerId!.value))),
    )
    .map(person => ({
      ...contactOf(person),
      farmerId: person.farmerId!.value,
      age: person.age,
      sex: person.gender,
      personType: person.liveType === resident.yes ? population.resident : population.floating,
    }))
    .filter(person => personType === population.all || person.personType === personType)
}

function reviewWith(inoculationDetailId: string) {
  // An empty id must not be searched for: it would match the first seeded report that has no
  // `inoculationDetailId`.
  return vaccinations.get(inoculationDetailId && vaccinations.where({ inoculationDetailId }).all[0]?.inoculationId)
}

/**
 * Marks the report as read, but only for a user who looks after its area: an author who opens
 * their own report leaves the mark as it was. `readable` is called before anything changes.
 */
function opened(report: Report, user: User) {
  if (user.looksAfter(readable(report, user).areaCode))
    report.reportState = 1
  return report
}

export default serve(plagueService, {
  saveYqInoculation(
    { idCard, isInoculation, inoculationResult, inoculationTimes, inoculationState, picUrl, remark },
    { user },
  ) {
    needResident(user)
    validIf(inoculationState === vaccinationState.reported)
    const person = villagerWith(idCard)
    const self = villagerOf(user)
    // An unknown identity number and a person for whom the user may not report get the same
    // answer.
    if (!person || !(person === self || isSameHousehold(person, self) || user.looksAfter(person.area)))
      return refused('只能为本人或家庭成员上报，请核对身份证号')
    // With doses, a picture is required and the count must lie between 1 and the number needed: 2
    // of 3 passes, 0 of 3 and 4 of 3 don't. Without doses, `inoculationResult` must be a group
    // from `group.contraindicated` upwards.
    const isWrong = isInoculation
      ? !picUrl || inoculationResult < 1 || inoculationResult > inoculationTimes
      : inoculationResult < group.contraindicated
    if (isWrong)
      return refused('数据填写有误，请重新核对')
    const farmerId = person.farmerId!.value
    // A new report replaces the person's waiting ones, while a confirmed one stays and keeps
    // counting until the village decides. Delete before adding: the new report would match this
    // filter too.
    vaccinations.delete(
      awaitingReview('')
        .filter(report => report.farmerId === farmerId)
        .map(report => report.inoculationId),
    )
    return done(vaccinations.add({
      ...contactOf(person),
      // Children have no phone number. Store that of the user who reports, so that the cadres know whom to call.
      mobilePhone: person.mobilePhone || user.mobilePhone,
      farmerId,
      isInoculation,
      inoculationResult,
      inoculationTimes,
      picUrl,
      remark,
      areaCode: person.area,
      createUserId: user.userId,
      inoculationDetailId: freshId(),
      inoculationState,
      reportState: 0,
    }))
  },

  findYqInoculationById: (id, { user }) => opened(vaccinations.get(id), user),

  findYqInoculationDetailById({ inoculationDetailId, personId }, { user }) {
    // `personId` is a `farmerId` and finds only the confirmed report, while `inoculationDetailId`
    // can also find a waiting one.
    const report = personId ? confirmed().get(personId) : reviewWith(inoculationDetailId)
    if (!report)
      throw new Failure(5, '该人员暂无接种信息')
    return asDetail(opened(report, user))
  },

  findYqInoculationDetailPage: (req, { user }) =>
    pageOf(awaitingReview(cadreArea(user, req.areaCode)).map(asDetail), req),

  updateYqInoculationDetail({ inoculationDetailId, inoculationId, inoculationState }, { user }) {
    const report = inoculationId ? vaccinations.get(inoculationId) : reviewWith(inoculationDetailId)
    // Must come before the assignment, so that a refused call leaves the state unchanged.
    needCadreOf(user, report.areaCode)
    report.inoculationState = inoculationState
    return done()
  },

  findInoculationPersonList(req, { user }) {
    const fits = fitting({ gender: req.sex, age: req.age })
    // `peopleOf` compares `personType` strictly with numbers, hence the conversion. Sex and age
    // are filtered before paging, so that pages are cut from the matching people only.
    const found = peopleOf(cadreArea(user, req.areaCode), Number(req.personType), req.type)
    return pageOf(found.filter(({ sex, age }) => fits({ gender: sex, age })), req)
  },

  findInoculationTotal({ value }, { user }) {
    const area = cadreArea(user, value)
    // Counts the same people that `findInoculationPersonList` lists for this area, type and group
    // when sex and age don't narrow the list, so the two agree.
    const count = (personType: number, type: number) => peopleOf(area, personType, type).length
    return {
      liveDoNum: count(population.resident, group.complete),
      liveUndoNum: count(population.resident, group.unfinished),
      liveJjNum: count(population.resident, group.contraindicated),
      liveOtherNum: count(population.resident, group.notArranged),
      noLiveDoNum: count(population.floating, group.complete),
      noLiveUndoNum: count(population.floating, group.unfinished),
      noLiveJjNum: count(population.floating, group.contraindicated),
      noLiveOtherNum: count(population.floating, group.notArranged),
      noRecord: count(population.all, group.none),
    }
  },
})
