import type { User } from '../users'
import { CollectiveEconomyDto } from '@proto/collective'
import { collectiveService } from '@proto/collective/service'
import { placeName, villageId, villages } from '../county'
import { picture } from '../files'
import { maskNumber } from '../identity-number'
import { people } from '../people'
import { concealed } from '../privacy'
import { randomFrom } from '../random'
import { serve } from '../serve'
import { pageOf, table } from '../table'

const random = randomFrom(24)

const yuan = (amount: number) => ({ value: `${amount}.00` })

/** The villages' cooperatives; the last village has none. */
export const cooperatives = table('cooperatives', CollectiveEconomyDto, () => villages.slice(0, -1).map(({ code, name }, index) => {
  const manager = people.find(person => person.area === code && person.relationShip === '01')!
  const income = random.between(12, 90) * 10000
  return {
    villageId: villageId(code),
    area: placeName(code),
    collectiveName: `${name}股份经济合作社`,
    collectiveCode: code,
    creditCode: `N2${code}${String(index).padStart(4, '0')}`,
    economyManager: manager.realName,
    corporateIdCard: maskNumber(manager.paperNumber),
    corporatePhone: manager.mobilePhone,
    economyType: '股份经济合作社',
    income: yuan(income),
    villageAssetsIncome: yuan(Math.round(income * 0.3)),
    establishDate: `${2016 + index % 5}-0${1 + index % 9}-18`,
    totalAmount: yuan(income * 6),
    isShares: true,
    cooperationScope: '土地流转、农机服务、农产品购销',
    businessScale: ['大型', '中型', '小微'][index % 3],
    bankName: '农商银行',
    bankCard: `6230${String(880000000000 + index * 104729).padStart(15, '0')}`,
    state: '1',
    term: '长期',
    moneySource: '村集体资产折股、成员入股',
    manageGroup: '理事会、监事会',
    picUrl: picture(`${name}合作社`),
  }
}))

/** The manager's numbers and the bank account are for the village's cadres. */
const shownTo = (user: User, row: CollectiveEconomyDto.AsObject) => user.looksAfter(row.collectiveCode) ? row : concealed(row)

export default serve(collectiveService, {
  findCollectiveEconomyList: (req, { user }) => pageOf(cooperatives.all.map(row => shownTo(user, row)), req),
  findCollectiveEconomyById: ({ value }, { user }) => shownTo(user, cooperatives.get(value)),
})
