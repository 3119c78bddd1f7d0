import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The area code of the province (2 digits). Area pickers start there, and users without an area see its data. */
  provinceCode: '',
  /** The area code of the county whose public notices of subsidies (补贴公示) the subsidy home page shows. */
  countyCode: '',
  /** The units in which the service returns the cockpit's totals and the money paid out: "元" or "万元", "亩" or "万亩". */
  totalMoneyUnit: '元',
  totalAreaUnit: '亩',
  payoutMoneyUnit: '元',
  /** The line below the ranking. It names the office that decides how the reward rule is to be read. */
  rewardRuleFooter: '',
})
