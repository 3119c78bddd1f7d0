import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /**
   * The area code of the province (2 digits). Pages and area pickers start at the province unless another area is
   * given, for example the user's own.
   */
  provinceCode: '',
  /** The area code of the county whose public notices of subsidies (补贴公示) the subsidy home page shows. */
  countyCode: '',
  /** The units in which the service returns a year's totals (补贴总览): "元" or "万元" for money, "亩" or "万亩" for areas. */
  totalMoneyUnit: '元',
  totalAreaUnit: '亩',
  /** The unit in which the service returns the totals of the money due and the money already paid out: "元" or "万元". */
  payoutMoneyUnit: '元',
  /**
   * The line below the ranking on the page "奖补一览表". It says which office has the final say on the meaning of the
   * reward rule (奖补政策).
   */
  rewardRuleFooter: '',
})
