import type { ChartOption } from '@kit/charts'
import type { CockpitRes } from '@proto/xccs'
import type { LineSeriesOption } from 'echarts'
import { bars, lines, shortFigure } from '@kit/charts'
import Big from 'big.js'

type Row = CockpitRes.AsObject
type Figure = 'totalPrice' | 'tradeNum' | 'viewsNum'

/** The service has two codes for each period: `course` for charts over time, `categories` for the chart by category. */
export const periods = [
  { name: '周', course: 'week', categories: 'category-week', total: '本周累计:' },
  { name: '季度', course: '', categories: 'category-a', total: '本季度累计:' },
  { name: '年', course: 'year', categories: 'category-year', total: '本年累计:' },
]
export type Period = typeof periods[number]

const sum = (rows: Row[], figure: Figure) => rows.reduce((total, row) => total.plus(row[figure]), new Big(0)).round(2)

/**
 * Sorts the rows from the oldest to the newest, as the service sends the newest first. Quarters have the `date` "1" to
 * "4"; missing quarters are added with the value 0.
 */
function pointsOf(rows: Row[], { course }: Period) {
  return course
    ? [...rows].reverse()
    : [1, 2, 3, 4].map(quarter => ({
        totalPrice: 0,
        tradeNum: 0,
        viewsNum: 0,
        ...rows.find(row => Number(row.date) === quarter),
        date: `第${quarter}季度`,
      }))
}

function areas(rows: Row[], period: Period, figures: Record<string, Figure>): ChartOption {
  const points = pointsOf(rows, period)
  const series = Object.entries(figures).map(([name, figure]) => ({ name, values: points.map(point => point[figure]) }))
  const option = lines(points.map(point => point.date), series, { area: true, legend: series.length > 1 })
  // More than seven labels do not fit side by side, so rotate them.
  const isCrowded = points.length > 7
  const isPair = series.length > 1
  // If there are two lines, put the labels of the first line below its points, so that they do not cover the second
  // line. Move the names on the x axis down to make room.
  const labelOf = (isBelow: boolean): LineSeriesOption['label'] => ({
    position: isBelow ? 'bottom' : 'top',
    ...isCrowded && { rotate: 90, align: isBelow ? 'right' : 'left', verticalAlign: 'middle', distance: 8 },
  })
  const { axisLabel, ...xAxis } = option.xAxis as { axisLabel: object }
  const figureHeight = isCrowded ? Math.max(...series[0]!.values.map(value => shortFigure(value).length)) * 8 : 12
  return {
    ...option,
    ...isCrowded && isPair && { minHeight: 340 },
    ...isPair && { xAxis: { ...xAxis, axisLabel: { ...axisLabel, margin: figureHeight + 12 } } },
    grid: { ...option.grid, top: isCrowded ? 56 : 28 },
    series: (option.series as LineSeriesOption[]).map((line, index): LineSeriesOption => ({
      ...line,
      label: {
        show: true,
        fontSize: 12,
        formatter: ({ value }) => shortFigure(Number(value)),
        ...labelOf(isPair && !index),
      },
    })),
  }
}

export function turnoverTrend(rows: Row[], period: Period) {
  // This chart shows four quarters, while that of the categories shows only the current one.
  const label = period.course ? period.total : '四个季度累计:'
  return { summary: `${label}${sum(rows, 'totalPrice')}元`, option: areas(rows, period, { 成交额: 'totalPrice' }) }
}

export function categoryVolume(rows: Row[], period: Period) {
  const shown = [...rows].reverse()
  return {
    summary: `${period.total}${sum(rows, 'tradeNum')}`,
    option: bars(shown.map(row => row.categoryName), [{ name: '成交量', values: shown.map(row => row.tradeNum) }]),
  }
}

export function tradeIndex(rows: Row[], period: Period) {
  const views = sum(rows, 'viewsNum')
  const rate = views.eq(0) ? 0 : sum(rows, 'tradeNum').times(100).div(views).round()
  return { summary: `平均成交率:${rate}%`, option: areas(rows, period, { 成交量: 'tradeNum', 浏览量: 'viewsNum' }) }
}
