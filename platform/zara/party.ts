/*
 * Keeps the members of the party branch and village committees in one table, where somebody who
 * sits on both has one record for each. Calls narrow the requested area with `user.within` and
 * then read through `membersOf`. Lists, single records, figures and save replies pass through
 * `complete`, which derives age, gender and party years from the stored data. Saving and deleting
 * check the user's permission and area before the table changes.
 */
import type { CountryPartyCommittee } from '@proto/zara/party-committee'
import type { Person } from '../people'
import type { User } from '../users'
import { committee, residence } from '@codes/zara'
import { CountryPartyCommitteeDto } from '@proto/zara/party-committee'
import { zaraService } from '@proto/zara/service'
import { at, dateText, now } from '../clock'
import { areaName, pilotVillages, villageId, villages } from '../county'
import { holderOf, isIdentityNumber } from '../identity-number'
import { people } from '../people'
import { hasInName, isSameNumber } from '../same-person'
import { serve } from '../serve'
import { table } from '../table'
import { dictionary, nameIn } from './dictionary'
import { shownTo } from './villagers'

/**
 * `branchId` tells which of the two committees the record is for.
 */
type Member = CountryPartyCommitteeDto.AsObject & { branchId: string }

/** The code of the secretary's post in the dictionary "has_job". */
const SECRETARY = '01'
/**
 * Posts are given by position, and the length of the list caps the number of members. The
 * secretary has to stay first, because the first party member also takes the first post in
 * `villagePosts`.
 */
const branchPosts = [SECRETARY, '03', '04', '02', '05', '04', '03']
const villagePosts = ['06', '08', '07', '08', '08']

const isPartyMember = (person: Person) => person.politicStatus === '01'

/** The members of two committees in each pilot village: that of the party branch and that of the village itself. */
export const committeeMembers = table<CountryPartyCommitteeDto, { branchId: string }>(
  'committee-members',
  CountryPartyCommitteeDto,
  () => pilotVillages.flatMap(({ code }) => {
    // Both age limits are exclusive, so people from 28 to 67 qualify. `member` lets them join the
    // party at 20 to 27, which therefore lies in the past.
    const adults = people.filter(person =>
      person.area === code && person.isCancellation === residence.registered && person.age > 27 && person.age < 68,
    )
    // Each pilot village needs at least one such party member, since `comrades[0]!` below is
    // passed to `member` without a check.
    const comrades = adults.filter(isPartyMember)
    const others = adults.filter(person => !isPartyMember(person))
    return [
      ...comrades
        .slice(0, branchPosts.length)
        .map((person, index) => member(person, committee.partyBranch, branchPosts[index]!)),
      // The secretary of the party branch is also the head of the village committee.
      ...[comrades[0]!, ...others]
        .slice(0, villagePosts.length)
        .map((person, index) => member(person, committee.village, villagePosts[index]!)),
    ]
  }),
)

/**
 * Education codes are compared as text, and those from "80" upwards are recorded as "70".
 */
function member(person: Person, branchId: string, holdType: string): Partial<Member> {
  // Characters 7 to 10 of the identity number are the year of birth.
  const born = Number(person.paperNumber.slice(6, 10))
  // Spreads the joining dates without random values: for 1975, `born % 8` is 7, so the person
  // joined in 2002 and pays "45". People outside the party get neither value.
  const joined = born + 20 + born % 8
  return {
    branchId,
    villageId: person.villageId,
    area: person.area,
    realName: person.realName,
    idCard: person.paperNumber,
    mobilePhone: person.mobilePhone,
    holdType,
    branchName: person.area,
    knowledgeLevel: person.education < '80' ? person.education : '70',
    ...isPartyMember(person) && { joinPartyTime: at(`${joined}-07-01`), partyMoney: String(10 + born % 8 * 5) },
  }
}

/**
 * Area codes are hierarchical, so the prefix "990121100" covers the village "990121100201", and an
 * empty area matches all villages.
 */
function membersOf(area: string, branchId: string) {
  return committeeMembers.where(member => member.branchId === branchId && member.area.startsWith(area)).all
}

/**
 * The numbers of members in the party and village committees of an area. People who belong to both committees count
 * only once in `lwNum`.
 */
export function committeeFigures(area: string) {
  // With seven people in the branch and five in the village committee, one of them in both,
  // `lwNum` is 11.
  const [branch, village] = [membersOf(area, committee.partyBranch), membersOf(area, committee.village)]
  return {
    lwNum: new Set([...branch, ...village].map(({ idCard }) => idCard)).size,
    cdzbNum: branch.length,
    cwwyNum: village.length,
  }
}

/** Adds the values that follow from the identity number and the date of joining the party. */
function complete(member: Member) {
  // These values come after `...member` in the result, so they replace any that were stored with
  // the record.
  const { age, gender } = holderOf(member.idCard)
  // `seconds` holds milliseconds here. The time since joining is read as a date counted from 1970:
  // 18 years and 3 months give 1988, hence 18. Without a joining date the person counts as no
  // party member.
  const joined = member.joinPartyTime?.seconds
  return {
    ...member,
    age,
    gender,
    isPartyMembers: joined ? '1' : '0',
    partyYears: joined ? new Date(now() - joined).getFullYear() - 1970 : 0,
  }
}

/** For each test, counts the members of the party branch who pass it. */
function figures({ area }: { area: string }, user: User, tests: Record<string, (member: Member) => boolean>) {
  // The tests read age and gender, so the members have to be completed first.
  const members = membersOf(user.within(area), committee.partyBranch).map(complete)
  return {
    farmerimageListList: Object.entries(tests).map(([name, test]) => {
      // Three of seven members give the value "3" and the ratio "43%". An empty branch gets an
      // empty ratio instead of a division by zero.
      const count = members.filter(test).length
      return { name, value: String(count), ratio: members.length ? `${Math.round(count / members.length * 100)}%` : '' }
    }),
  }
}

/**
 * Both limits are included, so neighbouring groups must not share a number.
 */
const isBetween = (from: number, to: number) => ({ age }: Member) => age >= from && age <= to

/**
 * These groups overlap, so their ratios do not add up to 100%. Lower education codes mean higher
 * education, and an empty code is excluded explicitly because it would also sort before "30".
 */
const mainFigures = {
  '支部成员': () => true,
  '女成员': ({ gender }: Member) => gender === '2',
  '35岁以下': isBetween(0, 35),
  '60岁以上': isBetween(60, 150),
  '大专以上': ({ knowledgeLevel }: Member) => !!knowledgeLevel && knowledgeLevel <= '30',
}

/**
 * The groups join without gap or overlap, so a member up to 150 years old is counted exactly once.
 */
const ages = {
  '35岁以下': isBetween(0, 35),
  '36-45岁': isBetween(36, 45),
  '46-59岁': isBetween(46, 59),
  '60岁以上': isBetween(60, 150),
}

/**
 * Returns the first reason to refuse the record, or a falsy value if it can be saved.
 */
function whyNot(req: CountryPartyCommittee.AsObject, stored?: Member) {
  // The code must be that of a village itself; a town or county code is refused.
  if (!villages.some(({ code }) => code === req.area))
    return '请先选择村'
  if (!isIdentityNumber(req.idCard))
    return '身份证号不正确'
  // The stored record is skipped, otherwise every edit that keeps the number would collide with
  // itself. The same person may still be listed in the other committee.
  const isListed = committeeMembers.all.some(other =>
    other !== stored
    && isSameNumber(other.idCard, req.idCard)
    && other.area === req.area
    && other.branchId === req.branchId,
  )
  return isListed && '该成员已登记'
}

export default serve(zaraService, {
  findCountryPartyBranchByAreaCode({ value }, { user }) {
    const area = user.within(value)
    // For an area above a village this pools several branches, and the leader is the first
    // secretary found.
    const members = membersOf(area, committee.partyBranch)
    const name = areaName(area)
    return {
      villageId: villageId(area),
      area,
      branchName: `${name}党支部`,
      branchInfo: members.length ? `${name}党支部以服务群众、发展产业为重点，坚持“三会一课”和主题党日，带领党员联系农户、调解纠纷、帮扶困难家庭。` : '',
      branchLeader: members.find(({ holdType }) => holdType === SECRETARY)?.realName,
      branchPeopleCount: members.length,
    }
  },

  findCountryParty({ area, type, realName }, { user }) {
    user.need('qelt:branch_member:menu')
    // The name filter and `complete` need the full record, so they run before `shownTo` may
    // conceal parts of it.
    const resultsList = membersOf(user.within(area), type || committee.partyBranch)
      .filter(member => hasInName(member.realName, realName))
      .map(member => shownTo(user, complete(member)))
      .map(({ joinPartyTime, isPartyMembers, ...member }) => ({
        ...member,
        age: String(member.age),
        holdType: nameIn('has_job', member.holdType),
        partyMembers: isPartyMembers,
        joinPartyTime: joinPartyTime && dateText(joinPartyTime.seconds).slice(0, 10),
        partyYears: String(member.partyYears),
        partyMoney: Number(member.partyMoney),
      }))
    return { resultsList }
  },

  findCountryPartyCommitteeById({ committeeId }, { user }) {
    user.need('qelt:branch_member:menu')
    const member = committeeMembers.get(committeeId)
    // Called only to refuse members outside the user's area.
    user.within(member.area)
    return shownTo(user, complete(member))
  },

  saveCountryPartyCommittee(req, { user }) {
    const stored = req.committeeId?.value ? committeeMembers.get(req.committeeId) : undefined
    user.need(stored ? 'qelt:branch_member:update' : 'qelt:branch_member:add')
    // Both the old and the new area are checked, so that a member can be moved neither out of nor
    // into an area the user has no access to.
    user.within(stored?.area)
    user.within(req.area)
    const refusal = whyNot(req, stored)
    // The refusal is an ordinary reply with its own code, not a thrown failure.
    if (refusal)
      return { code: '400', message: refusal }
    // The listed fields are stored even if they are empty, so the form can clear them.
    const saved = committeeMembers.save({ ...req, villageId: villageId(req.area) }, [
      'mobilePhone',
      'joinPartyTime',
      'partyMoney',
      'knowledgeLevel',
    ])
    return { ...complete(saved), code: '200', message: '保存成功' }
  },

  batchDeleteCountryPartyCommittee({ committeeIdList }, { user }) {
    user.need('qelt:branch_member:delete')
    // All areas are checked before anything is deleted, so one refusal keeps every record. Unknown
    // ids have no area to check.
    committeeIdList.forEach(id => user.within(committeeMembers.peek(id)?.area))
    return committeeMembers.delete(committeeIdList)
  },

  findCountryPartyCommitteeCountList: (req, { user }) => figures(req, user, mainFigures),
  findCountryPartyCommitteeImageList: (req, { user }) => figures(req, user, ages),
  findCountryPartyCommitteeEduList(req, { user }) {
    // Builds one test per education level in the dictionary, keyed by its name.
    const reply = figures(req, user, Object.fromEntries(dictionary('AAB008').map(({ dictCode, dictName }) =>
      [dictName, ({ knowledgeLevel }: Member) => knowledgeLevel === dictCode])))
    // Levels without members are dropped. The ratios of the others still refer to the whole
    // branch.
    return { farmerimageListList: reply.farmerimageListList.filter(({ value }) => value !== '0') }
  },
})
