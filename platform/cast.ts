import type { Person } from './people'
import { COUNTY, PROVINCE, villages } from './county'
import { identityNumber } from './identity-number'
import { stableId } from './ids'
import { people } from './people'

/** The password of the accounts that `npm start` prints. */
export const password = process.env.PLATFORM_PASSWORD || 'qelt2024'

/** The banks that give the loans. The accounts of their staff have the bank's id as `organId`. */
export const banks = ['农信社', 'Harlu商银行'].map(name => ({ id: stableId('bank', name), name }))

/** An account that `npm start` prints. It belongs to `person`, who is in the register of villagers. */
interface Part {
  label: string
  roles: string[]
  /** A user name to sign in with, as an alternative to the phone number. */
  userName?: string
  organId?: string
  /**
   * The code of the area that an official is responsible for. For a town or the county, the code of any village in it
   * is enough: `userOf` shortens it. By default the code of the village where they live.
   */
  areaCode?: string
  hasPassword?: boolean
  /** False if the user has not completed the real-name verification yet. */
  isVerified?: boolean
  person: Person
}

const adults = people.slice(0, 200).filter(person => person.age >= 22 && person.age < 61 && person.userId)
/** The heads of the first three households. `third` is the village head. */
const [first, second, third] = adults.filter(person => person.relationShip === '01') as [Person, Person, Person]
const staff = adults.filter(person => person.familyNo > third.familyNo)

const next = () => staff.shift()!

/**
 * The town head. They live in another town, so that tests notice if a page shows that town instead of the one they are
 * responsible for.
 */
const townHead = people.find(({ area, age, userId }) =>
  !area.startsWith(villages[0]!.code.slice(0, 9)) && age > 40 && age < 60 && userId,
)!

const bankStaff = banks.flatMap(({ id, name }) => [
  ['初审', 'bankFirst'],
  ['复审', 'bankRecheck'],
  ['审批', 'bankApproval'],
  ['放款', 'bankLoan'],
].map(([task, role]) => ({ label: `${name}${task}`, roles: [role!], organId: id, person: next() })))

/** The accounts that `npm start` prints, at least one for each role. */
export const cast: Part[] = [
  { label: '超级管理员', userName: 'admin', roles: ['mardel', 'leader'], person: next() },
  { label: '管理者（县领导）', userName: 'test1', roles: ['leader'], person: next() },
  { label: '镇长', userName: 'test2', roles: ['towns'], areaCode: villages[0]!.code, person: townHead },
  { label: '村长', userName: 'test3', roles: ['villagehead'], person: third },
  { label: '村民', userName: 'test4', roles: ['villager'], person: first },
  { label: '游客', userName: 'test5', roles: ['normal'], isVerified: false, person: next() },
  { label: '村民（二）', roles: ['villager'], person: second },
  { label: '村民（未实名认证）', roles: ['villager'], isVerified: false, person: next() },
  { label: '村民（未设密码）', roles: ['villager'], hasPassword: false, isVerified: false, person: next() },
  { label: '超级管理员（镇长身份）', roles: ['mardel', 'towns'], person: next() },
  { label: '超级管理员（村长身份）', roles: ['mardel', 'villagehead'], person: next() },
  { label: '系统管理员', roles: ['admin'], person: next() },
  { label: '贷款：信息审核', roles: ['accountant'], person: next() },
  { label: '贷款：评议员（一）', roles: ['judge'], person: next() },
  { label: '贷款：评议员（二）', roles: ['judge'], person: next() },
  { label: '贷款：评议员（三）', roles: ['judge'], person: next() },
  { label: '贷款：村级审批', roles: ['villageApproval'], person: next() },
  ...bankStaff,
  { label: '担保公司初审', roles: ['guaranteeFirst'], person: next() },
  { label: '担保公司审批', roles: ['guaranteeApproval'], person: next() },
  { label: '担保公司保费审核', roles: ['guaranteeCheck'], person: next() },
  { label: '农补：负责人', roles: ['leader', 'header'], areaCode: PROVINCE, person: next() },
  { label: '农补：农户', roles: ['villager', 'publicd'], isVerified: false, person: next() },
  { label: '农补：审核员', roles: ['leader', 'checker'], areaCode: COUNTY, person: next() },
]

/**
 * A villager who has just moved in. Their real name is verified, but they are not in the register yet, so they
 * have no household.
 */
export const newcomer = {
  userId: stableId('user', 'newcomer'),
  realName: '林远山',
  gender: '1',
  paperNumber: identityNumber('990122', '19790412', 317),
  mobilePhone: '13900000099',
  area: first.area,
}

// Give the accounts in `cast` simple phone numbers: 13900000001, 13900000002, …
cast.forEach(({ person }, index) => person.mobilePhone = `1390000${String(index + 1).padStart(4, '0')}`)
