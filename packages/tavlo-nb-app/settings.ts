import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** Area code, of 2 digits, of the province: where areas are chosen from, and what a user without an area sees. */
  provinceCode: '',
  /** Area code of the county whose publicities the subsidy home shows. */
  countyCode: '',
  /** The line below the ranking that names who has the last word on the reward rule. */
  rewardRuleFooter: '',
})
