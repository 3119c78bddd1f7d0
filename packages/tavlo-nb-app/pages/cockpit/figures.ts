import type { Figure } from '@kit/components/Figures.vue'
import type { AllCodeStatisticsRes, FarmRes, PersonDetailStaticRes } from '@proto/nbapp'
import { formatValue, inSingles, scaled } from '../../format'
import { settings } from '../../settings'

/* The totals that the cockpit page shares with the statistics pages that it opens. */

/* These functions convert the service's figures to 元 and 亩. `settings` contains the units that the service uses. */
export const totalMoney = (value: string | number) => inSingles(value, settings.totalMoneyUnit)
export const totalArea = (value: string | number) => inSingles(value, settings.totalAreaUnit)
export const payoutMoney = (value: string | number) => inSingles(value, settings.payoutMoneyUnit)

/** Splits a figure into value and unit: 25000 yuan become "2.50" and "万元". */
function figure(name: string, value: string | number, unit: string): Figure {
  const text = formatValue(value)
  return text ? { name, value: text.replace('万', ''), unit: text.endsWith('万') ? `万${unit}` : unit } : { name }
}

export function yearTotals(totals: AllCodeStatisticsRes.AsObject): Figure[] {
  return [
    { name: '补贴金额', ...scaled(totalMoney(totals.bonusMoneyCount), '元') },
    { name: '上年补贴金额', ...scaled(totalMoney(totals.lastYearBonusMoney), '元') },
    { name: '确权面积', ...scaled(totalArea(totals.gdConfirmAreaCount), '亩') },
    { name: '补贴面积', ...scaled(totalArea(totals.gdSubsidyAreaCount), '亩') },
  ]
}

export function farmerTotals(farmers: PersonDetailStaticRes.AsObject, openTopFarmer: () => unknown): Figure[] {
  const open = farmers.detailId ? openTopFarmer : undefined
  return [
    figure('户均补贴面积', farmers.averageArea, '亩'),
    figure('户均补贴金额', farmers.averageMoney, '元'),
    { ...figure('最大补贴面积', farmers.maxGdSubsidyArea, '亩'), open },
    { ...figure('最高补贴金额', farmers.maxBonusMoney, '元'), open },
    figure('流转入面积', farmers.gdChangeIntoAreaCount, '亩'),
    figure('流转出面积', farmers.gdChangeOutAreaCount, '亩'),
  ]
}

/** Like `figure`, but does not shorten large values: 25000 stays "25000" with the unit "元". */
export function wholeFigure(name: string, value: string | number, unit: string): Figure {
  return { name, value: value === '' ? undefined : value, unit }
}

export function farmTotals(farms: FarmRes.AsObject, figureOf = figure): Figure[] {
  return [
    figureOf('补贴总面积', farms.farmGdSubsidyAreaCount, '亩'),
    figureOf('补贴总金额', farms.farmBonusMoneyCount, '元'),
    figureOf('国有农场个数', farms.farmCount, '个'),
    figureOf('从业人员人数', farms.farmWorkPeople, '名'),
    figureOf('流转入总面积', farms.farmGdChangeIntoAreaCount, '亩'),
    figureOf('流转出总面积', farms.farmGdChangeOutAreaCount, '亩'),
  ]
}
