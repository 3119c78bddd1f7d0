import type { Area } from '../county'
import type { Person } from '../people'
import { recordState, subsidy, unsubsidisedLand } from '@codes/nbapp'
import { cast } from '../cast'
import { areas, COUNTY, villages } from '../county'
import { Failure } from '../failure'
import { bankCards } from '../identities'
import { identityNumber } from '../identity-number'
import { people } from '../people'
import { randomFrom } from '../random'
import { onReset } from '../reset'

export const landFields = [
  'gdConfirmArea',
  'gdStateOwnArea',
  'gdChangeIntoArea',
  'gdChangeOutArea',
  ...unsubsidisedLand,
] as const
export type Land = Record<typeof landFields[number], number>

/** Sizes of land are stored in ten-thousandths of a mu and money in fen, so that sums are exact. */
export const MU = 10_000
export const muText = (area: number) => (area / MU).toFixed(4)
export const yuanText = (fen: number) => (fen / 100).toFixed(2)

/** The subsidy for farmland in yuan per mu, by year. 2019 is only needed to compare 2020 with the year before. */
const rates: Record<string, number> = { 2019: 65, 2020: 67, 2021: 70 }
export const DEFAULT_YEAR = '2020'
export const groupNames = ['第一村民小组', '第二村民小组', '第三村民小组']

interface Holder {
  realName: string
  gender: string
  idCard: string
  mobilePhone: string
  familyNo: string
  bankType: string
  bankCard: string
  area: string
  groupName: string
  /** Only for a state farm. The other fields then name its legal representative. */
  farm?: {
    farmName: string
    farmWorkPeople: number
    pubSituation: string
    isWorking: string
    createDate: string
    creditCode: string
  }
}

/** One subsidy in one year for one holder, who is a farmer or a state farm. */
export interface SubsidyRecord extends Holder {
  detailId: string
  appDetail: string
  year: string
  bonusName: string
  land: Land
  /** For each size of land that has been corrected, its value before the last correction. */
  before: Partial<Land>
  subsidyArea: number
  money: number
  state: string
  issueDate: string
  modifyDate: string
  /** The auditor's last decision. It is cleared when the record is reported again. */
  verdict?: 'passed' | 'rejected'
}

/** Calculates how much of the land is subsidised. For the farmland subsidy, also calculates the money. */
export function calculateSubsidy(record: SubsidyRecord) {
  const { land } = record
  const taken = unsubsidisedLand.reduce((sum, name) => sum + land[name], land.gdChangeOutArea)
  record.subsidyArea = Math.max(0, land.gdConfirmArea + land.gdStateOwnArea + land.gdChangeIntoArea - taken)
  if (record.bonusName === subsidy.farmland)
    record.money = Math.round(record.subsidyArea * rates[record.year]! * 100 / MU)
  return record
}

const banks = ['农商银行', '农商银行', 'Harlu商银行', 'Harlu商银行', '邮政银行', '农业银行', '建设银行']
const noLand = Object.fromEntries(landFields.map(name => [name, 0])) as Land

function seed() {
  const random = randomFrom(1701)
  const records: SubsidyRecord[] = []
  const mu = (least: number, most: number) => random.between(least * 10, most * 10) * MU / 10

  function holderIn({ code }: Area, index: number, person?: Person): Holder {
    const namesake = person ?? random.pick(people)
    const card = person && bankCards.peek(person.paperNumber)
    const birth = `${random.between(1950, 1990)}0${random.between(1, 9)}${random.between(10, 28)}`
    return {
      realName: person?.realName ?? random.pick(people).realName[0] + namesake.realName.slice(1),
      gender: namesake.gender === '1' ? '男' : '女',
      idCard: person?.paperNumber
        ?? identityNumber(code.slice(0, 6), birth, random.between(0, 498) * 2 + Number(namesake.gender)),
      mobilePhone: person?.mobilePhone ?? `1370000${random.between(1000, 9999)}`,
      familyNo: person?.familyNo ?? `${code.slice(6)}${500 + index}`,
      bankType: card?.bankName ?? random.pick(banks),
      bankCard: card?.bankCard ?? `6230${code}${String(index).padStart(3, '0')}`,
      area: code,
      groupName: groupNames[index % groupNames.length]!,
    }
  }

  function add(holder: Holder, year: string, own: Partial<SubsidyRecord>) {
    const number = String(records.length + 1).padStart(6, '0')
    const day = `${year}-0${random.between(6, 8)}-${random.between(10, 28)}`
    const state = own.state
      ?? (year === '2019' || random.chance(year === '2020' ? 0.9 : 0.7) ? recordState.issued : recordState.notIssued)
    const record = {
      ...holder,
      year,
      bonusName: subsidy.farmland,
      land: { ...noLand },
      before: {},
      subsidyArea: 0,
      money: 0,
      ...own,
      state,
    }
    records.push(calculateSubsidy({
      ...record,
      detailId: `D${number}`,
      appDetail: `A${number}`,
      modifyDate: day,
      issueDate: state === recordState.issued ? day : '',
    }))
  }

  function addHousehold(holder: Holder, { isGrower = false, state = undefined as string | undefined }) {
    const land = {
      ...noLand,
      gdConfirmArea: isGrower ? mu(150, 1400) : mu(2, 18),
      gdChangeIntoArea: isGrower ? mu(0, 30) : 0,
      gdChangeOutArea: random.chance(0.15) ? isGrower ? mu(40, 140) : mu(0.5, 1.5) : 0,
      gdNoAbandonArea: random.chance(0.06) ? mu(0.1, 0.5) : 0,
    }
    const before = state === recordState.inReview ? { gdConfirmArea: land.gdConfirmArea - MU } : {}
    for (const year of Object.keys(rates))
      add(holder, year, { land: { ...land }, ...year === DEFAULT_YEAR && { state, before } })
    if (isGrower && random.chance(0.7)) {
      add(holder, random.pick(['2020', '2021']), {
        bonusName: subsidy.machinery,
        money: random.between(12, 180) * 10_000,
        state,
      })
    }
  }

  const signsIn = new Set(cast.map(({ person }) => person))
  const farmers = new Set(cast.filter(({ roles }) => roles.includes('villager')).map(({ person }) => person))
  const firstHousehold = cast.find(({ userName }) => userName === 'test4')!.person.familyNo

  for (const village of areas.filter(({ code }) => code.length === 12)) {
    const registered = people.filter(person =>
      person.area === village.code
      && (person.relationShip === '01' || signsIn.has(person) || person.familyNo === firstHousehold),
    )
    registered.forEach((person, index) => {
      // The farmers in `cast` have not reported their records yet. Those of some others are waiting for the auditor.
      const waits = !signsIn.has(person) && person.familyNo !== firstHousehold && index % 12 === 5
      const holder = {
        ...holderIn(village, index, person),
        ...person.familyNo === firstHousehold && { bankType: banks[0] },
      }
      addHousehold(holder, {
        state: farmers.has(person) ? recordState.collecting : waits ? recordState.inReview : undefined,
      })
    })
    // Add people who are not in the register, since it contains only a part of each village.
    for (let index = registered.length, count = index + random.between(70, 130); index < count; index++) {
      addHousehold(holderIn(village, index), {
        isGrower: random.chance(0.25),
        state: village === villages[0] && index % 40 === 0 ? recordState.inReview : undefined,
      })
    }
  }

  const issued = records.filter(record => record.year === DEFAULT_YEAR && record.state === recordState.issued)
  for (const record of issued.slice(20, 24))
    record.verdict = 'passed'

  areas
    .filter(({ code }) => code.length === 12 && (code.endsWith('201') || !code.startsWith(COUNTY)))
    .forEach((village, index) => {
      const farm = {
        farmName: `国营${village.name.slice(0, -1)}${index % 3 ? '农场' : '良种场'}`,
        farmWorkPeople: random.between(18, 240),
        pubSituation: index % 4 ? '国有独资' : '国有控股',
        isWorking: index === 4 ? '停业' : '经营中',
        createDate: `${random.between(1958, 1996)}-0${random.between(1, 9)}-15`,
        creditCode: `91${village.code.slice(0, 6)}MA0${random.between(1_000_000, 9_999_999)}`,
      }
      const holder = { ...holderIn(village, 400), farm }
      const land = {
        ...noLand,
        gdConfirmArea: mu(1500, 9000),
        gdChangeIntoArea: mu(0, 400),
        gdChangeOutArea: mu(0, 600),
      }
      Object.keys(rates).forEach(year => add(holder, year, { land: { ...land }, state: recordState.issued }))
    })
  return records
}

// A plain array, because a `table` would copy some 10,000 records after each reset.
let records: SubsidyRecord[] | undefined
onReset(() => records = undefined)

/** All subsidy records. The sums and statistics of the farm subsidies are calculated from them. */
export const allRecords = () => records ??= seed()

export function recordWith(key: 'detailId' | 'appDetail', id: string) {
  const record = allRecords().find(record => record[key] === id)
  if (!record)
    throw new Failure(5, '记录不存在或已删除')
  return record
}

export interface Scope { year: string, area: string }

function farmland({ year, area }: Scope) {
  return allRecords().filter(record =>
    record.year === (year || DEFAULT_YEAR) && record.bonusName === subsidy.farmland && record.area.startsWith(area),
  )
}

/** The farmland records of farmers in a year and an area. An empty area stands for the whole province. */
export const farmersIn = (scope: Scope) => farmland(scope).filter(({ farm }) => !farm)
export const farmsIn = (scope: Scope) => farmland(scope).filter(({ farm }) => farm)

export const isIssued = ({ state }: SubsidyRecord) => state === recordState.issued

export type Measure = (record: SubsidyRecord) => number
export const sum = (rows: SubsidyRecord[], measure: Measure) => rows.reduce((total, row) => total + measure(row), 0)
export const money: Measure = record => record.money
export const subsidyArea: Measure = record => record.subsidyArea
export const confirmArea: Measure = record => record.land.gdConfirmArea
export const intoArea: Measure = record => record.land.gdChangeIntoArea
export const outArea: Measure = record => record.land.gdChangeOutArea
export const percent = (part: number, whole: number) => (whole ? part / whole * 100 : 0).toFixed(2)
