import type { EChartsOption } from 'echarts'
import type { Figure } from './chart-text'
import { LINE_HEIGHT, linesOf, shortFigure, text, toNumber, widthOf } from './chart-text'

/*
 * The usual charts, readable on a small screen in sunlight. `ring`, `bars` and `lines` choose the layout and the height
 * that their labels need.
 * Each function returns a plain ECharts option, so a page can change details: `{ ...ring(data), title: … }`.
 */

export { shortFigure } from './chart-text'

export interface Slice { name: string, value: Figure }
export interface Series { name: string, values: Figure[] }
/** `minHeight`: the height in px that the labels need. `<Chart>` is at least that high. */
export type ChartOption = EChartsOption & { minHeight?: number }

interface AxisOptions {
  /** Shown at the top left of the chart ("人", "亩"). */
  unit?: string
  /** Shows the names of the series below the chart. */
  legend?: boolean
  /** A colour for each series, instead of the usual ones. */
  color?: string[]
}

/** In px: the width of a chart in a card on this phone, held upright. A folded phone's outer screen has only 280. */
const WIDTH = Math.max(280, globalThis.screen ? Math.min(480, innerWidth, screen.width, screen.height) : 360) - 56
const SLIDER = 24

export const colors = ['#0077eb', '#0b3f78', '#5db2ff', '#008c95', '#e08a00', '#7a93ad', '#7a3ea8', '#66cbd1']
/** Lines cross each other, so their colours must differ more than those of neighbouring slices. */
const lineColors = ['#0077eb', '#b35200', '#08783e', '#7a3ea8', '#16191d', '#008c95', '#b8326e', '#7a93ad']
const line = { lineStyle: { color: '#dce0e6' } }
const valueAxis = {
  type: 'value' as const,
  splitNumber: 3,
  splitLine: line,
  axisLabel: { ...text, formatter: shortFigure },
}
const legendMarks = { icon: 'circle', itemWidth: 12, itemHeight: 12 }

/** Returns `count` different colours: the given ones, then others that are far apart on the colour wheel. */
function palette(count: number, given = colors) {
  return Array.from({ length: count }, (_, at) => given[at] ?? `hsl(${at * 137 % 360}, 60%, ${at % 2 ? 62 : 36}%)`)
}

/** A ring chart with percentages in the ring. The legend with the values is beside it, or below if it is large. */
export function ring(slices: Slice[], { unit = '', title = '', separator = ' ' } = {}): ChartOption {
  const data = slices.flatMap(({ name, value }) => toNumber(value) === null ? [] : { name, value: toNumber(value)! })
  // The legend has one entry for each name: add up slices of the same name.
  const figure = (name: string) =>
    `${toNumber(data.reduce((sum, slice) => slice.name === name ? sum + slice.value : sum, 0))}${unit}`
  const isBeside = data.length <= 8 && data.every(({ name }) => widthOf(name, figure(name)) <= WIDTH - 192)
  const width = isBeside ? WIDTH - 192 : WIDTH - 20
  const entry = (name: string) =>
    name + (widthOf(name + separator + figure(name)) > width ? '\n' : separator) + figure(name)
  const rows = data.map(({ name }) => {
    const parts = entry(name).split('\n')
    return parts.reduce((height, part) => height + linesOf([part], width) * LINE_HEIGHT, 10)
  })
  // A legend of more than 14 entries is split into pages.
  const isPaged = rows.length > 14
  const legendHeight = rows.slice(0, 14).reduce((sum, height) => sum + height, 12)
  const isBlank = data.every(({ value }) => !value)
  const center = isBeside ? [84, '50%'] : ['50%', 92]
  return {
    minHeight: isBeside ? Math.max(172, legendHeight) : 184 + legendHeight,
    color: palette(data.length),
    title: {
      text: title,
      left: center[0],
      top: center[1],
      padding: 0,
      textAlign: 'center',
      textVerticalAlign: 'middle',
      textStyle: { ...text, width: 58, overflow: 'break' },
    },
    tooltip: { trigger: 'item', formatter: `{b}：{c}${unit}（{d}%）`, confine: true, textStyle: text },
    legend: {
      ...legendMarks,
      ...isBeside ? { left: 174, top: 'middle' } : { left: 'center', top: 190 },
      type: isPaged ? 'scroll' : 'plain',
      orient: 'vertical',
      align: 'left',
      padding: 0,
      itemGap: 10,
      pageIconSize: 24,
      pageButtonItemGap: 16,
      pageTextStyle: text,
      textStyle: { ...text, width, lineHeight: LINE_HEIGHT, overflow: 'break' },
      formatter: entry,
    },
    series: {
      type: 'pie',
      // Leave space between the ring and the chart's edge: a percentage may stick out of the ring.
      radius: [34, 80],
      center,
      data,
      // The ring has room for only one decimal, and slices of less than 28° have no room for a percentage.
      percentPrecision: 1,
      minShowLabelAngle: 28,
      label: {
        show: !isBlank,
        position: 'inside',
        formatter: '{d}%',
        fontSize: 14,
        fontWeight: 'bold',
        color: '#fff',
        textBorderColor: '#0b3f78',
        textBorderWidth: 2,
      },
      labelLine: { show: false },
      // If all values are 0, ECharts draws equal shares: draw a grey ring instead.
      itemStyle: isBlank ? { color: line.lineStyle.color } : { borderColor: '#fff', borderWidth: isPaged ? 1 : 2 },
    },
  }
}

/**
 * A bar chart. With several series, each name has a group of bars. The bars are horizontal with `lying`, or if the
 * labels of upright bars have no room.
 * With `zoom` or more than 20 names, the chart has a slider if not all names fit, and shows only some names at a time.
 * Without `lying`, the bars of such a chart are horizontal only if fewer than three names fit side by side. With
 * `zoom`, the user can also zoom out to all names.
 */
export function bars(
  names: string[],
  series: Series[],
  options: AxisOptions & { lying?: boolean, zoom?: boolean } = {},
): ChartOption {
  const { zoom = names.length > 20 } = options
  const data = series.map(({ values }) => values.map(toNumber))
  const figureWidth = widthOf(...data.flat())
  // A single series shows its values at the bars, so the value axis is hidden.
  const isSingle = series.length === 1
  const room = WIDTH - (isSingle ? 16 : 56)
  // Names may be split into two lines, but not if all have three characters ("柳湾村") or fewer.
  const longest = widthOf(...names)
  const slot = Math.max(
    32,
    isSingle ? figureWidth + 4 : series.length * 12 + 8,
    (longest > 42 ? Math.ceil(longest / 28) * 14 : longest) + 4,
  )
  const fitting = Math.floor(room / slot)
  const lying = options.lying || fitting < Math.min(names.length, zoom ? 3 : Infinity)
  const shown = zoom ? Math.min(names.length, lying ? Math.ceil(12 / series.length) : fitting) : names.length
  const slider = shown < names.length ? SLIDER + 8 : 0
  const nameWidth = lying ? 98 : room / shown - 4
  const { grid, ...option } = frame(series, options, colors)

  const category = {
    type: 'category' as const,
    data: names,
    axisTick: { show: false },
    axisLine: line,
    axisLabel: { ...text, interval: 0, hideOverlap: true, width: nameWidth, overflow: 'break' as const },
  }
  const rowHeight = Math.max(linesOf(names, nameWidth) * 14, series.length * 20) + 10
  const range = sliderWindow(shown, options.zoom)
  const layout: ChartOption = lying
    ? {
        minHeight: grid.top + shown * rowHeight + grid.bottom,
        grid: { ...grid, right: figureWidth + 8 + slider },
        xAxis: { type: 'value', show: false, max: ({ max }) => max > 0 ? max : 1 },
        yAxis: { ...category, inverse: true },
        ...slider
          ? { dataZoom: [{ ...range, yAxisIndex: 0, right: 4, width: SLIDER, top: grid.top, bottom: grid.bottom }] }
          : {},
      }
    : {
        minHeight: 170 + grid.bottom + slider,
        grid: { ...grid, bottom: grid.bottom + slider },
        xAxis: category,
        // Leave room for the value above the highest bar.
        yAxis: { ...valueAxis, show: !isSingle, boundaryGap: [0, '12%'] },
        ...slider ? { dataZoom: [{ ...range, left: 8, right: 12, height: SLIDER, bottom: grid.bottom }] } : {},
      }
  return {
    ...option,
    ...layout,
    series: series.map(({ name }, at) => ({
      type: 'bar',
      name,
      data: data[at],
      barMaxWidth: 22,
      label: { show: isSingle || lying, position: lying ? 'right' : 'top', ...text },
      labelLayout: { hideOverlap: true },
      itemStyle: { borderRadius: lying ? [0, 4, 4, 0] : [4, 4, 0, 0] },
    })),
  }
}

/** A line chart. `area` fills the space below each line with its colour. Colours in `color` must then be "#rrggbb". */
export function lines(
  names: string[],
  series: Series[],
  options: AxisOptions & { area?: boolean, smooth?: boolean } = {},
): ChartOption {
  const { area, smooth, color = lineColors } = options
  const { grid, ...option } = frame(series, { legend: true, ...options }, lineColors)
  // Names too wide for one line are wrapped, but never within a number. If they still lack room, only some are shown.
  const slot = (WIDTH - 56) / Math.max(1, names.length) - 3
  const isRoomy = names.every((name, at) =>
    (widthOf(name) + widthOf(names[at + 1] ?? name)) / 2 < slot + (at + 1 < names.length ? 0 : 12),
  )
  const column = widthOf('村', ...names.flatMap(name => name.match(/[\d.-]+/g) ?? []))
  const isCrowded = !isRoomy && slot < column
  // Names wrapped after two characters would run together with their neighbours: write one character below the other.
  const wrappedWidth = slot < 42 && widthOf(...names) > slot ? column : slot
  const nameWidth = isRoomy ? widthOf(...names) + 14 : isCrowded ? 98 : wrappedWidth
  // If names are wrapped, put every unit on its own line, even in short names such as "≤25岁", so that all look alike.
  const formatter = isRoomy || isCrowded ? undefined : (name: string) => name.replace(/(\d)(\D)$/, '$1\n$2')
  return {
    ...option,
    minHeight: 180 + linesOf(names, nameWidth) * 14 + grid.bottom,
    grid: { ...grid, right: isCrowded ? 24 : 8 },
    xAxis: {
      type: 'category',
      data: names,
      axisTick: { show: false },
      axisLine: line,
      axisLabel: { ...text, formatter, width: nameWidth, overflow: 'break', interval: isCrowded ? 'auto' : 0 },
    },
    yAxis: valueAxis,
    series: series.map(({ name, values }, at) => ({
      type: 'line',
      name,
      data: values.map(toNumber),
      smooth,
      symbolSize: names.length > 16 ? 4 : 8,
      lineStyle: { width: 3 },
      areaStyle: area ? { color: fading(color[at % color.length]!) } : undefined,
    })),
  }
}

/** A score from 0 to `max` on an arc, with its value in the middle. */
export function gauge(figure: Figure, { unit = '', max = 100, color = colors[0]! } = {}): ChartOption {
  const value = toNumber(figure)
  return {
    series: {
      type: 'gauge',
      center: ['50%', '68%'],
      radius: '125%',
      startAngle: 200,
      endAngle: -20,
      max,
      data: value === null ? [] : [{ value }],
      progress: { show: true, width: 18, itemStyle: { color } },
      axisLine: { lineStyle: { width: 18, color: [[1, line.lineStyle.color]] } },
      pointer: { show: false },
      axisTick: { show: false },
      splitLine: { show: false },
      axisLabel: { show: false },
      detail: { offsetCenter: [0, '-10%'], formatter: `{value}${unit}`, color: text.color, fontSize: 28 },
    },
  }
}

/** A percentage as a partly filled ring. `rest` is the colour of the unfilled part. */
export function percentRing(figure: Figure, { color = colors[0]!, rest = line.lineStyle.color } = {}): ChartOption {
  const value = toNumber(figure)
  return {
    title: { text: `${value ?? ''}%`, left: 'center', top: 'middle', textStyle: text },
    tooltip: { trigger: 'item', formatter: '{c}%', confine: true, textStyle: text },
    polar: { radius: ['72%', '96%'] },
    angleAxis: { min: 0, max: 100, show: false },
    radiusAxis: { type: 'category', show: false },
    series: {
      type: 'bar',
      coordinateSystem: 'polar',
      data: value === null ? [] : [value],
      color,
      barCategoryGap: 0,
      roundCap: true,
      showBackground: true,
      backgroundStyle: { color: rest },
    },
  }
}

function sliderWindow(shown: number, widens = false) {
  return {
    type: 'slider' as const,
    startValue: 0,
    endValue: shown - 1,
    ...widens ? {} : { zoomLock: true, handleSize: 0 },
    brushSelect: false,
    showDetail: false,
    showDataShadow: false,
    fillerColor: '#5db2ff',
  }
}

function fading(color: string) {
  return {
    type: 'linear' as const,
    x: 0,
    y: 0,
    x2: 0,
    y2: 1,
    colorStops: [
      { offset: 0, color: `${color}80` },
      { offset: 1, color: `${color}00` },
    ],
  }
}

function frame(series: Series[], { unit = '', legend = series.length > 1, color }: AxisOptions, usual: string[]) {
  return {
    color: palette(series.length, color ?? usual),
    title: { text: unit, left: 0, top: 0, textStyle: { ...text, fontWeight: 'normal' as const } },
    grid: {
      top: unit ? 36 : 12,
      right: 8,
      bottom: 8 + (legend ? legendRows(series) * 25 + 4 : 0),
      left: 8,
      outerBoundsMode: 'same' as const,
      outerBoundsContain: 'axisLabel' as const,
    },
    tooltip: { trigger: 'axis' as const, axisPointer: { type: 'shadow' as const }, confine: true, textStyle: text },
    legend: { ...legendMarks, show: legend, bottom: 0, itemGap: 10, textStyle: text },
  }
}

function legendRows(series: Series[]) {
  let rows = 0
  let free = 0
  for (const { name } of series) {
    const width = widthOf(name) + 27
    if (width > free) {
      rows++
      free = WIDTH
    }
    free -= width
  }
  return rows
}
