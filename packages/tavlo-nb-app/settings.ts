import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** Area code, of 2 digits, of the province: where areas are chosen from, and what a user without an area sees. */
  provinceCode: '',
  /** Area code of the county whose publicities the subsidy home shows. */
  countyCode: '',
  /** In what the service counts the cockpit's totals ("元" or "万元", "亩" or "万亩"), and the money paid out. */
  totalMoneyUnit: '元',
  totalAreaUnit: '亩',
  payoutMoneyUnit: '元',
  /** The line below the ranking that names who has the last word on the reward rule. */
  rewardRuleFooter: '',
})
