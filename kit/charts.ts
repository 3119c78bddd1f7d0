import type { EChartsOption } from 'echarts'

/*
 * The recurring charts, readable on a small screen in sunlight. Each is a plain ECharts option:
 * `{ ...ring(data), title: … }` changes what one page needs otherwise.
 */

export interface Slice { name: string, value: number }
export interface Series { name: string, values: (number | null)[] }

interface AxisOptions {
  /** Written above the values ("人", "亩"). */
  unit?: string
}

export const colors = ['#0077eb', '#0b3f78', '#5db2ff', '#008c95', '#7a93ad', '#66cbd1', '#2f5f8f', '#a9d3fb']
/** Lines cross each other: their colours must differ more than those of neighbours in a ring. */
const lineColors = ['#0077eb', '#b35200', '#08783e', '#7a3ea8', '#16191d', '#008c95', '#b8326e', '#7a93ad']
const dark = '#16191d'
const text = { color: dark, fontSize: 14 }
const line = { lineStyle: { color: '#dce0e6' } }

/** Shares of a whole: percentages in the ring, the figures beside it. */
export function ring(slices: Slice[], { unit = '', title = '' } = {}): EChartsOption {
  const values = new Map(slices.map(slice => [slice.name, slice.value]))
  return {
    color: colors,
    title: { text: title, left: '27%', top: 'center', textAlign: 'center', textStyle: { ...text, width: 58, overflow: 'break' } },
    tooltip: { trigger: 'item', formatter: `{b}：{c}${unit}（{d}%）`, confine: true, textStyle: text },
    legend: {
      type: 'scroll',
      orient: 'vertical',
      left: '58%',
      top: 'middle',
      icon: 'circle',
      itemGap: 12,
      itemWidth: 12,
      itemHeight: 12,
      textStyle: { ...text, width: 118, overflow: 'break' },
      formatter: name => `${name}${name.length > 5 ? '\n' : ' '}${values.get(name) ?? 0}${unit}`,
    },
    series: {
      type: 'pie',
      radius: ['38%', '76%'],
      center: ['28%', '50%'],
      data: slices,
      // A thin slice has no room for its figure.
      minShowLabelAngle: 24,
      label: { position: 'inside', formatter: ({ percent = 0 }) => `${Math.round(percent)}%`, fontSize: 14, fontWeight: 'bold', color: '#fff', textBorderColor: '#0b3f78', textBorderWidth: 2 },
      labelLine: { show: false },
      itemStyle: { borderColor: '#fff', borderWidth: 2 },
    },
  }
}

/**
 * Upright bars; `lying` ones for long names or figures. The bars of a single series carry their figures, so that no axis has to.
 * Its name is shown only with `legend`.
 */
export function bars(names: string[], series: Series[], { unit = '', lying = false, legend = series.length > 1 } = {}): EChartsOption {
  const isSingle = series.length === 1
  // Names share the width of a small screen: long ones break into lines. With many bars, some names are left out.
  const width = lying ? 96 : Math.max(28, (isSingle ? 290 : 240) / names.length - 4)
  const axisLabel = names.length > 8 && !lying ? text : { ...text, interval: 0, width, overflow: 'break' as const }
  const category = { type: 'category' as const, data: names, axisTick: { show: false }, axisLine: line, axisLabel }
  // Above the highest bar there is room for its figure.
  const value = { type: 'value' as const, name: unit, boundaryGap: [0, '12%'] as [number, string], nameTextStyle: { ...text, align: 'left' as const }, splitNumber: 3, splitLine: { ...line, show: !isSingle }, axisLabel: { ...text, show: !isSingle } }
  return {
    ...frame(series, legend, lying && !unit ? 8 : 36),
    ...(lying ? { xAxis: { ...value, name: '', show: !isSingle }, yAxis: { ...category, inverse: true, name: unit, nameLocation: 'start', nameTextStyle: text } } : { xAxis: category, yAxis: value }),
    series: series.map(({ name, values }) => ({
      type: 'bar',
      name,
      data: values,
      barMaxWidth: 22,
      label: { show: isSingle, position: lying ? 'right' : 'top', ...text },
      itemStyle: { borderRadius: lying ? [0, 4, 4, 0] : [4, 4, 0, 0] },
    })),
  }
}

export function lines(names: string[], series: Series[], { unit = '' }: AxisOptions = {}): EChartsOption {
  return {
    ...frame(series, true),
    color: lineColors,
    xAxis: { type: 'category', data: names, boundaryGap: false, axisLine: line, axisLabel: { ...text, interval: 0, hideOverlap: names.length > 6 } },
    yAxis: { type: 'value', name: unit, nameTextStyle: text, splitNumber: 3, splitLine: line, axisLabel: text },
    series: series.map(({ name, values }) => ({ type: 'line', name, data: values, symbolSize: 8, lineStyle: { width: 3 } })),
  }
}

function frame(series: Series[], hasLegend: boolean, top = 36): EChartsOption {
  // Its names stand in as many rows as a small screen needs.
  const legendRows = Math.ceil(series.reduce((width, { name }) => width + name.length * 14 + 30, 0) / 320)
  return {
    color: colors,
    grid: { top, right: 20, bottom: hasLegend ? 12 + legendRows * 26 : 8, left: 8, outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' },
    tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' }, confine: true, textStyle: text },
    legend: { show: hasLegend, bottom: 0, icon: 'circle', itemWidth: 12, itemHeight: 12, textStyle: text },
  }
}
