import { householdHead, yes } from '@codes/zara'
import { strictNumber } from '@kit/forms'
import { CountryFarmerReq } from '@proto/zara'

/** The filter that the sheet SelectFrom.vue passes to the villager query page, as JSON in the query parameter "obj". */
export type VillagerFilter = Partial<Record<
  | 'villageId' | 'area' | 'sex' | 'selectTime' | 'identityType' | 'rewardsupplement' | 'education'
  | 'name' | 'idcard' | 'marriage' | 'isMedicalInsurance' | 'isSocialSecurity' | 'isOnly' | 'isPower' | 'relationShip',
  string
>>

/** The checkboxes of the sheet. Each `value` is a field of the filter. */
export const traits = [
  { value: 'relationShip', label: '户主' },
  { value: 'isMedicalInsurance', label: '有医保' },
  { value: 'isPower', label: '具备劳动能力' },
  { value: 'isOnly', label: '独生子女' },
  { value: 'isSocialSecurity', label: '有社保' },
]

/** Turns the selected checkboxes ("isOnly,isPower") into fields of the filter. The fields of all others are empty. */
export function traitFields(ticked: string) {
  const keys = ticked.split(',')
  return Object.fromEntries(
    traits.map(({ value }) => [value, keys.includes(value) ? value === 'relationShip' ? householdHead : yes : '']),
  )
}

/** The age range, such as "18,60" (inclusive). Without an upper age it is empty, and the lower age has no effect. */
export const ageSection = (from: string, to: string) => to ? `${strictNumber(from) || 0},${strictNumber(to)}` : ''

/**
 * Reads the filter from a page's query. The identity number is not in `obj`, but in `idCard`, which the app keeps out
 * of the browser's address bar.
 */
export function readFilter({ obj, idCard }: Record<string, string>): VillagerFilter {
  try {
    return { ...JSON.parse(obj || '{}'), ...idCard && { idcard: idCard } }
  }
  catch {
    return {}
  }
}

export function villagerRequest(filter: VillagerFilter) {
  return CountryFarmerReq.from({
    sex: filter.sex,
    brithSection: filter.selectTime,
    identityType: filter.identityType,
    rewardsupplement: filter.rewardsupplement,
    whcd: filter.education,
    name: filter.name,
    idCard: filter.idcard,
    hyzc: filter.marriage,
    isMedicalInsurance: filter.isMedicalInsurance,
    isSocialSecurity: filter.isSocialSecurity,
    isOnly: filter.isOnly,
    isPower: filter.isPower,
    relationShip: filter.relationShip,
  })
}
