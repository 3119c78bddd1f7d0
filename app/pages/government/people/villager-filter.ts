import { householdHead, yes } from '@codes/zara'
import { CountryFarmerReq } from '@proto/zara'

/** What the person filter sheet hands to the villager query, as JSON text in the query parameter "obj". */
export type VillagerFilter = Partial<Record<
  'villageId' | 'area' | 'sex' | 'selectTime' | 'identityType' | 'rewardsupplement' | 'education' | 'name' | 'idcard' | 'marriage'
  | 'isMedicalInsurance' | 'isSocialSecurity' | 'isOnly' | 'isPower' | 'relationShip',
  string
>>

/** The boxes of the sheet: each stands for a field of the filter. */
export const traits = [
  { value: 'relationShip', label: '户主' },
  { value: 'isMedicalInsurance', label: '有医保' },
  { value: 'isPower', label: '具备劳动能力' },
  { value: 'isOnly', label: '独生子女' },
  { value: 'isSocialSecurity', label: '有社保' },
]

/** The fields of the boxes, filled for those that are ticked ("isOnly,isPower"). */
export function traitFields(ticked: string) {
  const keys = ticked.split(',')
  return Object.fromEntries(traits.map(({ value }) => [value, keys.includes(value) ? value === 'relationShip' ? householdHead : yes : '']))
}

/** Ages from and to, both included. Without an upper age there is no restriction. */
export const ageSection = (from: string, to: string) => to ? `${from || 0},${to}` : ''

/** The identity number comes by itself: it must not stand in the address. */
export function readFilter({ obj, idCard }: Record<string, string>): VillagerFilter {
  try {
    return { ...JSON.parse(obj || '{}'), ...idCard && { idcard: idCard } }
  }
  catch {
    return {}
  }
}

export function villagerRequest(filter: VillagerFilter) {
  return new CountryFarmerReq()
    .setSex(filter.sex)
    .setBrithSection(filter.selectTime)
    .setIdentityType(filter.identityType)
    .setRewardsupplement(filter.rewardsupplement)
    .setWhcd(filter.education)
    .setName(filter.name)
    .setIdCard(filter.idcard)
    .setHyzc(filter.marriage)
    .setIsMedicalInsurance(filter.isMedicalInsurance)
    .setIsSocialSecurity(filter.isSocialSecurity)
    .setIsOnly(filter.isOnly)
    .setIsPower(filter.isPower)
    .setRelationShip(filter.relationShip)
}
