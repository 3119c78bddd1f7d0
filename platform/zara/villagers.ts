import type { CountryFarmerExportReq } from '@proto/zara/villager'
import type { Call } from '../serve'
import type { Filters } from '../table'
import type { User } from '../users'
import { Buffer } from 'node:buffer'
import { residence } from '@codes/zara'
import { zaraService } from '@proto/zara/service'
import { CountryFarmerDto, CountryFarmerReq } from '@proto/zara/villager'
import { now } from '../clock'
import { placeName, villageId } from '../county'
import { denied, Failure } from '../failure'
import { inChunks } from '../files'
import { holderOf, isIdentityNumber, maskNumber } from '../identity-number'
import { people } from '../people'
import { aliasOf, concealed } from '../privacy'
import { hasInName, isSameNumber } from '../same-person'
import { serve } from '../serve'
import { pageOf, table } from '../table'
import { nameIn } from './dictionary'

type Villager = CountryFarmerDto.AsObject

/** The register of all people in the county. */
export const villagers = table('villagers', CountryFarmerDto, () => people)

/** The user's own record in the register. Tourists have none. */
export function villagerOf({ userId, role }: { userId: string, role?: string }) {
  return role === 'normal' ? undefined : villagers.all.find(villager => villager.userId === userId)
}

interface Resident { familyNo: string, area: string }

/** Matches a household number that only says that there is none, as in the app's `householdNumber`. */
const noHousehold = /^(?:[\p{P}\p{S}\s0０]|暂?无|没有|未知|不详|不清楚|不知道|户号)*$/u

/**
 * Whether two people belong to the same household. Each village numbers its households itself, so other villages may
 * have the same number.
 */
export function isSameHousehold(one: Resident, other?: Resident) {
  return !noHousehold.test(one.familyNo) && one.familyNo === other?.familyNo && one.area === other.area
}

/**
 * Returns a record about a person in full if the user is that person or a cadre of their village, otherwise
 * without private data.
 */
export function shownTo<Row extends { area: string, idCard?: string, paperNumber?: string }>(
  user: User,
  row: Row,
): Row {
  const number = row.idCard || row.paperNumber
  return user.looksAfter(row.area) || (number && number === villagerOf(user)?.paperNumber) ? row : concealed(row)
}

/** Filters by a range of ages ("18,30") or dates of birth ("1980-01-01,1990-12-31"), both limits included. */
function wasBornWithin({ age, birthDate }: Villager, section: string) {
  const [from, to] = section.split(',')
  if (!birthDate)
    return false
  if (!section.includes('-'))
    return age >= Number(from) && age <= Number(to || 200)
  return birthDate.seconds >= new Date(`${from}T00:00`).getTime()
    && birthDate.seconds <= (to ? new Date(`${to}T23:59`).getTime() : now())
}

/**
 * What each checkbox in the filter of the county's people list selects. In a request, `multipleChoice` has the codes of
 * the ticked ones, such as "2,4".
 */
const criteria: Record<string, (villager: Villager) => boolean> = {
  1: villager => villager.identityType.split(',').includes('04'),
  2: villager => villager.relationShip === '01',
  3: villager => villager.identityType.split(',').includes('05'),
  4: villager => villager.isMedicalInsurance === '1',
  5: villager => villager.isPower === '1',
  6: villager => villager.isCancellation === '2',
  7: villager => villager.isOnly === '1',
  8: villager => villager.isSocialSecurity === '1',
}

const filters: Filters<CountryFarmerReq.AsObject, Villager> = {
  areaCode: ['prefix', 'area'],
  name: ({ realName }, wanted) => hasInName(realName, wanted),
  familyNo: 'equal',
  idCard: ({ paperNumber }, wanted) => isSameNumber(paperNumber, wanted),
  // "1" selects men, any other code women, because some pages send "0" for women and some "2".
  sex: ({ gender }, code) => (gender === '1') === (code === '1'),
  // Accept the code or the name of the education, because some pages send one and some the other.
  whcd: ({ education }, wanted) => [education, nameIn('AAB008', education)].includes(wanted),
  hyzc: ['equal', 'isMarriage'],
  identityType: 'has',
  isFamily: villager => villager.relationShip === '01',
  isOnly: 'equal',
  isPower: 'equal',
  isMedicalInsurance: 'equal',
  isSocialSecurity: 'equal',
  isCancellation: 'equal',
  liveType: 'equal',
  politicStatus: 'equal',
  relationShip: 'has',
  rewardsupplement: ['equal', 'rewardSupplement'],
  brithSection: wasBornWithin,
  multipleChoice: (villager, codes) => codes.split(',').every(code => criteria[code]?.(villager) ?? true),
}

/** The people whom a user may see: their own household and, for cadres, everybody in their area. */
function visibleTo(user: User, areaCode = '') {
  const own = villagerOf(user)
  // Cadres may live outside of their area. In their own village they then see only their household.
  const isOnlyHome = areaCode === own?.area && !user.looksAfter(areaCode)
  const area = user.isCadre && !isOnlyHome ? user.within(areaCode) : undefined
  return villagers.where(villager =>
    villager === own || isSameHousehold(villager, own) || (!!area && villager.area.startsWith(area)),
  )
}

function find(req: CountryFarmerReq.AsObject, user: User) {
  const areaCode = req.areaCode || req.villageId
  // People who have been removed from the register are only shown if the request asks for them.
  const isCancellation = req.multipleChoice.split(',').includes('6') ? residence.cancelled : req.isCancellation
  return visibleTo(user, areaCode)
    .where(villager => !!isCancellation || villager.isCancellation !== residence.cancelled)
    .where(villager => !!(areaCode || req.idCard || req.familyNo) || user.surveys(villager.area))
    .find({ ...req, isCancellation, areaCode, villageId: '' }, filters)
    .map((villager) => {
      const shown = shownTo(user, villager)
      // The app looks up household members by the identity numbers in this list. Masked numbers are not unique, so
      // replace each by a unique substitute.
      return req.familyNo && shown !== villager ? { ...shown, paperNumber: aliasOf(villager.paperNumber) } : shown
    })
}

/** Exports the people who match a query as a CSV file. */
function asFile({ req, fileName }: CountryFarmerExportReq.AsObject, { user }: Call) {
  const rows = find(req ?? new CountryFarmerReq().toObject(), user).map(villager => [
    villager.realName,
    nameIn('AAB003', villager.gender),
    villager.age,
    maskNumber(villager.paperNumber),
    villager.mobilePhone,
    placeName(villager.area),
  ])
  const text = [['姓名', '性别', '年龄', '身份证号', '联系电话', '所在村'], ...rows].map(row => row.join(',')).join('\r\n')
  return inChunks({ fileName: fileName || '人员.csv', contentType: 'text/csv', body: Buffer.from(`\uFEFF${text}`) })
}

/**
 * The fields that the form for a villager shows. They are stored even if they are empty, while fields that the form
 * does not show keep their stored value.
 */
const shown = [
  'identityType',
  'mobilePhone',
  'familyNo',
  'relationShip',
  'education',
  'politicStatus',
  'nation',
  'isMarriage',
  'isPower',
  'isMedicalInsurance',
  'isSocialSecurity',
  'isOnly',
  'rewardSupplement',
] as const

export default serve(zaraService, {
  findCountryFarmerPage: (req, { user }) => pageOf(find(req, user), req),
  findCountryFarmerUserIdPage: (req, { user }) => pageOf(find(req, user), req),
  findCountryFarmerList: (req, { user }) => ({ resultsList: find(req, user) }),

  findCountryFarmerById(id, { user }) {
    const villager = villagers.get(id)
    if (!visibleTo(user).all.includes(villager))
      throw denied()
    return shownTo(user, villager)
  },

  saveCountryFarmer(req, { user }) {
    const stored = req.farmerId?.value ? villagers.get(req.farmerId) : undefined
    user.need(stored ? 'qelt:person_query:update' : 'qelt:person_query:add')
    // If the request has no area or only the villager's town or county, keep the stored village.
    const area = stored?.area.startsWith(req.area) ? stored.area : user.within(req.area)
    user.within(stored?.area)
    // Some villagers have a passport or no number at all: accept what is stored.
    const isSameHolder = !!stored && isSameNumber(stored.paperNumber, req.paperNumber)
    if (!isSameHolder && !isIdentityNumber(req.paperNumber))
      throw new Failure(3, '身份证号不正确')
    if (
      !isSameHolder
      && villagers.all.some(other => other !== stored && isSameNumber(other.paperNumber, req.paperNumber))
    ) {
      throw new Failure(3, '该身份证号已登记')
    }
    const result = villagers.save({
      ...req,
      isCancellation: req.isCancellation || stored?.isCancellation || '1',
      liveType: req.liveType || stored?.liveType || '0',
      ...!isSameHolder && holderOf(req.paperNumber),
      area,
      villageId: villageId(area),
    }, [...shown])
    return { code: '200', message: '保存成功', result }
  },

  exportCountryFarmer: asFile,
  printCountryFarmer: asFile,
  downloadCountryFarmer: asFile,

  batchDeleteCountryFarmer({ farmerIdList }, { user }) {
    user.need('qelt:person_query:delete')
    farmerIdList.forEach(id => user.within(villagers.peek(id)?.area))
    return villagers.delete(farmerIdList)
  },
})
