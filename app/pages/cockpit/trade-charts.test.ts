/*
 * Checks the summaries and chart data that the cockpit derives from the service's rows: their
 * order, missing quarters, exact sums and a rate without views. Rows are passed newest first, as
 * `pointsOf` expects.
 */
import type { LineSeriesOption } from 'echarts'
import type { Period } from './trade-charts'
import { CockpitRes } from '@proto/xccs'
import { expect, it } from 'vitest'
import { periods, tradeIndex, turnoverTrend } from './trade-charts'

const [week, quarter, year] = periods as [Period, Period, Period]
/**
 * `from` supplies the omitted figures as 0, so each test names only the fields that matter to it.
 */
const rows = (...records: Partial<CockpitRes.AsObject>[]) => records.map(record => CockpitRes.from(record).toObject())

it('shows the turnover from the oldest day to the newest, and its exact total', () => {
  // Adding 0.2 and 0.1 as floating-point numbers would give 0.30000000000000004.
  expect(turnoverTrend(rows({ date: '12-26', totalPrice: 0.1 }, { date: '12-25', totalPrice: 0.2 }), week)).toMatchObject({
    summary: '本周累计:0.3元',
    option: { xAxis: { data: ['12-25', '12-26'] }, series: [{ data: [0.2, 0.1] }] },
  })
})

it('draws all four quarters, with 0 for a quarter without data', () => {
  expect(tradeIndex(rows({ date: '3', tradeNum: 57, viewsNum: 100 }), quarter)).toMatchObject({
    summary: '平均成交率:57%',
    option: { xAxis: { data: ['第1季度', '第2季度', '第3季度', '第4季度'] }, series: [{ data: [0, 0, 57, 0] }, { data: [0, 0, 100, 0] }] },
  })
})

it('labels the point of every month with its value', () => {
  // Runs from 12月 with the value 0 to 1月 with 11, so the reversed line begins with 11.
  const months = rows(...Array.from({ length: 12 }, (_, index) => ({ date: `${12 - index}月`, totalPrice: index })))
  const [line] = turnoverTrend(months, year).option.series as LineSeriesOption[]
  const formatter = line!.label!.formatter as (point: object) => string
  expect(line!.data!.map((value, dataIndex) => formatter({ value, dataIndex }))).toEqual(['11', '10', '9', '8', '7', '6', '5', '4', '3', '2', '1', '0'])
})

it('shows a conversion rate of 0% when there are no views', () => {
  // Big throws on a division by zero, so `tradeIndex` has to handle zero views first.
  expect(tradeIndex(rows({ date: '12-26', tradeNum: 3 }), week).summary).toBe('平均成交率:0%')
})
