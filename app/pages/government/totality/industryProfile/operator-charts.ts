/*
 * Turns counts by name into a total, a ring chart or a single stacked bar. All three convert each
 * `value` with `Number` first.
 */
import type { AgroDto } from '@proto/zara'
import type { EChartsOption } from 'echarts'
import { bars, ring } from '@kit/charts'

type Counts = AgroDto.AsObject[]

/**
 * Without `Number`, a count that arrives as text would be appended instead of added: 0 + '12'
 * gives '012'. An empty list gives 0.
 */
export const sumOf = (counts: Counts) => counts.reduce((sum, { value }) => sum + Number(value), 0)

export function operatorRing(counts: Counts, title: string) {
  return ring(counts.map(({ name, value }) => ({ name, value: Number(value) })), { unit: '个', title })
}

/** A single bar with a segment for each size of business. */
export function scaleBar(counts: Counts): EChartsOption {
  // Each count becomes a series of its own with one value, so that the series can be stacked on
  // the single, unnamed category.
  const { series, ...option } = bars(
    [''],
    counts.map(({ name, value }) => ({ name, values: [Number(value)] })),
    { lying: true, legend: true },
  )
  // `bottom` is the height of the legend.
  const { bottom } = option.grid as { bottom: number }
  // The shared `stack` name joins the segments into one bar, and `dataMax` ends the axis at their
  // sum, so the bar fills the width.
  return {
    ...option,
    minHeight: 36 + bottom,
    grid: { top: 0, right: 0, bottom, left: 0 },
    xAxis: { type: 'value', show: false, max: 'dataMax' },
    yAxis: { type: 'category', show: false },
    series: (series as object[]).map(segment => ({
      ...segment,
      type: 'bar' as const,
      stack: '规模',
      barMaxWidth: 32,
      itemStyle: {},
      label: {
        show: true,
        position: 'inside',
        color: '#fff',
        fontSize: 14,
        fontWeight: 'bold',
        textBorderColor: '#0b3f78',
        textBorderWidth: 2,
      },
    })),
  }
}
