import type { Area } from './county'
import { CountryFarmerDto } from '@proto/zara/villager'
import { at, dateText } from './clock'
import { COUNTY, pilotVillages, villageId, villages } from './county'
import { holderOf, identityNumber } from './identity-number'
import { stableId } from './ids'
import { randomFrom } from './random'

export type Person = CountryFarmerDto.AsObject

const surnames = [...'王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕']
const secondNames = { 1: [...'建国志明文德永宏海玉春立长金世家学少俊天'], 2: [...'秀桂玉春晓雪美丽淑月小慧雅思文红艳凤彩素'] }
const lastNames = { 1: [...'军强伟峰平林勇华涛斌杰龙生才福民山刚宇辰'], 2: [...'英兰芳梅珍娟霞萍玲燕琴莲香琳婷敏洁蓉花怡'] }

type Gender = 1 | 2
type Kin = 'head' | 'spouse' | 'child' | 'inLaw' | 'grandchild' | 'parent'

/** The register's codes for the relation to the head of the household, for men and women. */
const relations: Record<Kin, Record<Gender, string>> = {
  head: { 1: '01', 2: '01' },
  spouse: { 1: '02', 2: '02' },
  child: { 1: '03', 2: '04' },
  grandchild: { 1: '05', 2: '05' },
  parent: { 1: '06', 2: '07' },
  inLaw: { 1: '09', 2: '08' },
}

/** The members of a household with their age relative to the head's. A household of three has the first three. */
const youngFamily: [Kin, number][] = [['head', 0], ['spouse', -2], ['child', -26], ['child', -29], ['parent', 24]]
const oldFamily: [Kin, number][] = [
  ['head', 0],
  ['spouse', -2],
  ['child', -24],
  ['inLaw', -26],
  ['grandchild', -49],
  ['grandchild', -52],
  ['child', -27],
  ['inLaw', -28],
  ['grandchild', -53],
  ['parent', 22],
  ['child', -30],
  ['grandchild', -55],
]

const random = randomFrom(20211)

/**
 * The sizes of the first households in the first village. They are not random, so that "test4" and other users whose
 * accounts `npm start` prints have a family.
 */
const firstSizes = [4, 3, 4, 5, 3, 12, 1, 2]

function populate(village: Area, population: number) {
  const people: Person[] = []
  for (let household = 1; people.length < population; household++) {
    const size = (village === villages[0] && firstSizes[household - 1])
      || random.pick([1, 2, 2, 3, 3, 3, 4, 4, 4, 5, 5, 6, 7, 8])
    const familyNo = village.code.slice(6) + String(household).padStart(3, '0')
    people.push(...family(village, familyNo, size))
  }
  return people
}

function family(village: Area, familyNo: string, size: number): Person[] {
  const isOld = size < 3 || size > 5
  const headAge = isOld ? random.between(55, size < 3 ? 84 : 66) : random.between(33, 52)
  const surname = random.pick(surnames)
  const isPoor = random.chance(0.08)
  let gender: Gender = 1
  return (isOld ? oldFamily : youngFamily).slice(0, size).map(([kin, years]) => {
    const isMarriedIn = kin === 'spouse' || kin === 'inLaw'
    // A spouse comes right after their partner in the list, and has the other gender.
    gender = isMarriedIn ? (3 - gender) as Gender : random.chance(kin === 'head' ? 0.85 : 0.5) ? 1 : 2
    return person(village, {
      familyNo,
      relationShip: relations[kin][gender],
      age: Math.max(headAge + years + (kin === 'head' ? 0 : random.between(-1, 1)), 0),
      gender,
      surname: isMarriedIn ? random.pick(surnames) : surname,
      isMarried: isMarriedIn || (size > 1 && headAge + years > 27 && random.chance(0.9)),
      isPoor,
      isAlone: size === 1,
    })
  })
}

interface Sketch {
  familyNo: string
  relationShip: string
  age: number
  gender: Gender
  surname: string
  isMarried: boolean
  isPoor: boolean
  isAlone: boolean
}

let count = 0

function person(
  village: Area,
  { familyNo, relationShip, age, gender, surname, isMarried, isPoor, isAlone }: Sketch,
): Person {
  const serial = ++count
  const birthday = [random.between(1, 12), random.between(1, 28)].map(part => String(part).padStart(2, '0')).join('-')
  // Choose the year so that the person has this age on any date. The accounts depend on the ages, and tests on both.
  const [, thisYear, today] = /^(\d+)-(\d+-\d+)/.exec(dateText())!
  const year = Number(thisYear) - age - (birthday <= today! ? 0 : 1)
  const paperNumber = identityNumber(COUNTY, `${year}${birthday.replace('-', '')}`, random.between(0, 498) * 2 + (gender === 1 ? 1 : 2))
  const isGrown = age >= 18
  const works = isGrown && age < 65
  const isPartyMember = isGrown && random.chance(0.14)
  const income = works ? random.between(8, 46) * 1000 : 0
  const tags = [
    isPartyMember && '01',
    isGrown && random.chance(0.05) && '03',
    works && random.chance(0.1) && '04',
    works && random.chance(0.2) && '05',
    age > 22 && gender === 1 && random.chance(0.06) && '06',
    random.chance(0.03) && '07',
    age >= 6 && age < 22 && '08',
  ]
  const adultEducation = age < 45 ? ['20', '30', '40', '60', '70', '70'] : ['60', '70', '70', '80', '80', '90']
  return {
    ...new CountryFarmerDto().toObject(),
    farmerId: { value: stableId('villager', serial) },
    villageId: villageId(village.code),
    area: village.code,
    realName: surname + (random.chance(0.8) ? random.pick(secondNames[gender]) : '') + random.pick(lastNames[gender]),
    paperType: '居民身份证',
    paperNumber,
    ...holderOf(paperNumber),
    nation: random.chance(0.93) ? '01' : random.pick(['02', '03', '04', '05']),
    education: age < 7 ? '90' : age < 13 ? '80' : age < 16 ? '70' : age < 19 ? '60' : random.pick(adultEducation),
    familyNo,
    relationShip,
    isWb: isAlone && age > 65 ? '1' : '0',
    isDb: isPoor ? '1' : '0',
    mobilePhone: age > 13 ? `1380000${String(serial).padStart(4, '0')}` : '',
    isMarriage: isMarried ? '1' : age > 60 ? '3' : '0',
    houseNo: familyNo.slice(-3),
    isPower: works ? '1' : '0',
    createDate: at('2021-03-01'),
    status: '1',
    isCancellation: serial > 40 && random.chance(0.03) ? random.pick(['0', '2']) : '1',
    health: random.chance(0.9) ? '1' : '2',
    annualRevenues: { value: `${income}.00` },
    aveAnnualRevenues: { value: `${Math.round(income * 0.6)}.00` },
    isMedicalInsurance: random.chance(0.94) ? '1' : '0',
    isSocialSecurity: isGrown && random.chance(0.7) ? '1' : '0',
    socialSecurityMunber: paperNumber,
    registerType: '1',
    identityType: tags.filter(Boolean).join(','),
    isOnly: random.chance(0.15) ? '1' : '0',
    liveType: random.chance(0.55) ? '1' : '0',
    userId: isGrown && (serial <= 40 || random.chance(0.5)) ? stableId('user', serial) : '',
    politicStatus: isPartyMember ? '01' : age >= 14 && age < 28 && random.chance(0.4) ? '03' : '13',
    rewardSupplement: random.chance(0.35) ? random.pick(['01', '02', '03', '04']) : '',
  }
}

/** Gives an identity number the form that it had until 1999: no century, no check digit. */
const shortNumber = (number: string) => number.slice(0, 6) + number.slice(8, 17)

/**
 * What every real register contains, so that all pages and tests meet it: changes of people in the first village, by
 * their place in it. The people around them stay as they are.
 */
const oddities: Record<number, (person: Person) => Partial<Person>> = {
  // Names: with a dot, very long, with a rare character, and of somebody else in the village
  1: () => ({ realName: '热依罕·艾山', nation: '06' }),
  5: () => ({ realName: '古丽努尔·阿卜杜热伊木·托合提', nation: '06' }),
  15: () => ({ realName: '梁𬱖' }),
  17: () => ({ realName: '王慧兰' }), // like 12, a colleague at the bank
  53: () => ({ realName: '邓天刚' }), // like 50, also an appraiser of loans
  132: () => ({ realName: '孙世杰' }), // like 7, the village head
  // Numbers
  8: () => ({ mobilePhone: '16600000009' }),
  33: () => ({ mobilePhone: '19900000034' }),
  38: ({ paperNumber }) => ({ paperNumber: shortNumber(paperNumber) }),
  77: () => ({ mobilePhone: '' }),
  107: ({ paperNumber }) => ({ paperNumber: paperNumber.toLowerCase() }),
  // Incomes: with cents, and above 1亿
  83: () => ({ annualRevenues: { value: '38460.57' } }),
  97: () => ({ annualRevenues: { value: '120000000.00' } }),
  // An old record, without what was added to the form later
  165: () => ({
    nation: '',
    education: '',
    isMarriage: '',
    politicStatus: '',
    houseNo: '',
    annualRevenues: undefined,
    aveAnnualRevenues: undefined,
  }),
}

/** The number of people in the first village. `PEOPLE=2000 npm start` makes it as large as a real one. */
const firstPopulation = Number(process.env.PEOPLE || 200)

/** The last village has no people. */
function populationOf(village: Area) {
  if (village === villages[0])
    return firstPopulation
  if (pilotVillages.includes(village))
    return 80
  return village === villages.at(-1) ? 0 : 18
}

/** The people who are in the county's register at the start, ordered by village and household. */
export const people: Person[] = villages
  .flatMap(village => populate(village, populationOf(village)))
  .map((person, index) => ({ ...person, ...oddities[index]?.(person) }))
