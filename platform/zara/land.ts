import type { Area } from '../county'
import type { Person } from '../people'
import type { User } from '../users'
import { LandDetailDto } from '@proto/zara/land-parcel'
import { at } from '../clock'
import { positionOf, villageId, villages } from '../county'
import { people } from '../people'
import { randomFrom } from '../random'
import { table } from '../table'
import { isSameHousehold, villagerOf } from './villagers'

export interface Planting { year: number, crop: string, subsidy: string }

/** Data about a parcel for which `LandDetailDto` has no fields. Money is in yuan. */
interface Dealings {
  /** The latest year first. Empty if the land is fallow. */
  plantings: Planting[]
  /** Whether the holder has a certificate of the land contract. */
  isConfirmed: boolean
  transfer?: { years: number, price: number, times: number, since: number }
  pawn?: { money: number, years: number }
  loan?: { money: number, date: string }
}

export type Parcel = LandDetailDto.AsObject & Dealings

/** The subsidies in yuan per mu. */
export const subsidyRates: Record<string, number> = { 耕地地力补贴: 67, 种粮补贴: 22.5, 退耕还林补助: 125 }

export const landTypes: Record<string, { crops: string[], subsidies: string[] }> = {
  水浇地: { crops: ['小麦', '玉米', '马铃薯', '蔬菜'], subsidies: ['耕地地力补贴', '耕地地力补贴', '种粮补贴'] },
  旱地: { crops: ['玉米', '小麦', '荞麦', '胡麻', '马铃薯'], subsidies: ['耕地地力补贴', '耕地地力补贴', ''] },
  果园: { crops: ['苹果'], subsidies: [''] },
  林地: { crops: ['中药材'], subsidies: ['退耕还林补助', ''] },
}

/** A variety of each crop, and its sowing date. */
const varieties: Record<string, [variety: string, sown: string]> = {
  小麦: ['晋麦47', '2020-09-28'],
  玉米: ['先玉335', '2021-04-26'],
  马铃薯: ['青薯9号', '2021-04-18'],
  荞麦: ['晋荞麦2号', '2021-06-22'],
  胡麻: ['陇亚10号', '2021-04-06'],
  苹果: ['红富士', ''],
  蔬菜: ['大白菜', '2021-07-20'],
  中药材: ['黄芪', '2021-04-12'],
}

const places = ['东坡', '西梁', '南滩', '北湾', '河沿', '大路边', '村后', '水渠边', '庙前', '石崖下', '杨树林', '老井旁']
const grades = ['一等地', '二等地', '三等地', '三等地', '四等地', '五等地']

const random = randomFrom(584)

function parcel(village: Area, serial: number, head: Person): Partial<Parcel> {
  const landType = random.pick(['水浇地', '水浇地', '旱地', '旱地', '旱地', '果园', '林地'])
  const { crops, subsidies } = landTypes[landType]!
  const plantings = random.chance(0.07)
    ? []
    : [2021, 2020, 2019].map(year => ({ year, crop: random.pick(crops), subsidy: random.pick(subsidies) }))
  const [plantType, sown] = varieties[plantings[0]?.crop ?? ''] ?? ['', '']
  const transfer = random.chance(0.28)
    ? {
        years: random.between(3, 15),
        price: random.between(30, 90) * 10,
        times: random.between(1, 3),
        since: random.between(2017, 2021),
      }
    : undefined
  const position = positionOf(village.code)
  return {
    villageId: villageId(village.code),
    area: village.code,
    realName: head.realName,
    masterNo: head.familyNo,
    idCard: head.paperNumber,
    landCode: village.code + String(serial + 1).padStart(5, '0'),
    landName: `${random.pick(places)}${random.between(1, 9)}号`,
    landType,
    landArea: { value: (random.between(60, 1150) / 100).toFixed(2) },
    landLevel: random.pick(grades),
    isBase: crops.includes('玉米') && random.chance(0.75),
    isChange: !!transfer,
    landUsed: '种植业',
    contractNo: `${village.code}J${String(serial + 1).padStart(5, '0')}`,
    // The parcels form a grid around the village.
    longitude: { value: (Number(position.longitude) + (serial % 8 - 4) * 0.0016).toFixed(6) },
    latitude: { value: (Number(position.latitude) + (Math.floor(serial / 8) - 4) * 0.0012).toFixed(6) },
    precision: { value: '5' },
    soilsType: random.pick(['黄绵土', '褐土', '潮土']),
    plantType,
    plantDate: sown ? at(sown) : undefined,
    plantings,
    isConfirmed: random.chance(0.92),
    transfer,
    pawn: !transfer && random.chance(0.12)
      ? { money: random.between(3, 30) * 1000, years: random.between(1, 5) }
      : undefined,
    loan: random.chance(0.1)
      ? { money: random.between(2, 20) * 10000, date: `2021-0${random.between(1, 9)}-1${random.between(0, 9)}` }
      : undefined,
  }
}

/** Old records with little more than an owner. The second one's owner is not in the register any more. */
const oldParcels = [
  people.find(({ familyNo }) => familyNo === '100201027')!,
  { realName: '赵四海', familyNo: '', paperNumber: '990121440317053' },
].map(({ realName, familyNo: masterNo, paperNumber: idCard }, index): Partial<Parcel> => {
  const { code: area } = villages[0]!
  return {
    villageId: villageId(area),
    area,
    realName,
    masterNo,
    idCard,
    landCode: `${area}9999${index}`,
    landType: '旱地',
    landArea: { value: '0' },
    plantings: [],
    isConfirmed: false,
  }
})

/** One to four parcels for each household, registered to its head, and the old ones. */
export const parcels = table<LandDetailDto, Dealings>('parcels', LandDetailDto, [...villages.flatMap(village => people
  .filter(person => person.area === village.code && person.relationShip === '01')
  .flatMap(head => Array.from<Person>({ length: random.between(1, 4) }).fill(head))
  .map((head, serial) => parcel(village, serial, head))), ...oldParcels])

/**
 * The parcels that a user may see and change: for cadres those in their area, for others their own and those of
 * their household.
 */
export function parcelsOf(user: User, area = '') {
  if (user.isCadre) {
    const within = user.within(area)
    return parcels.where(parcel => parcel.area.startsWith(within))
  }
  const own = villagerOf(user)
  return parcels.where(parcel =>
    parcel.area.startsWith(area)
    && ((!!parcel.idCard && parcel.idCard === own?.paperNumber)
      || isSameHousehold({ familyNo: parcel.masterNo, area: parcel.area }, own)),
  )
}

export const areaOf = (parcel: Parcel) => Number(parcel.landArea?.value || 0)

/** The total size of the parcels in mu, with two decimals. */
export const sumArea = (rows: Parcel[]) => rows.reduce((sum, row) => sum + areaOf(row), 0).toFixed(2)

/** The current planting of a parcel, or that of the given year. */
export function plantingOf({ plantings }: Parcel, year = '') {
  return year ? plantings.find(planting => planting.year === Number(year)) : plantings[0]
}
