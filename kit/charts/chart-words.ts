/*
 * Pairs each data point with its own name or the category at the same index, then joins the points
 * of each series, and the series.
 */
import type { EChartsOption } from 'echarts'

interface Series { name?: string, data?: unknown[] }

/** The values of a chart as a text for screen readers: "柳湾村196，东坡村80". */
export function chartWords({ series, xAxis, yAxis }: EChartsOption): string {
  // The categories of `lying` bars are on the y axis; a ring has no axes.
  const axes = [xAxis, yAxis].flat() as ({ type?: string, data?: string[] } | undefined)[]
  const names = axes.find(axis => axis?.type === 'category')?.data ?? []
  const all = [series ?? []].flat() as Series[]
  return all.map(({ name, data = [] }) => {
    const points = data.map((point, index) => {
      // Test `point` first: `typeof null` is "object", and `in` throws on null.
      const { name = names[index], value } = point && typeof point === 'object' && 'value' in point
        ? point as { name?: string, value: unknown }
        : { value: point }
      return `${name ?? ''}${value ?? '无'}`
    })
    return (all.length > 1 && name ? `${name}：` : '') + points.join('，')
  }).join('；')
}
