// @vitest-environment node
import type { ChartOption } from '.'
import { expect, it } from 'vitest'
import { bars, gauge, lines, percentRing, ring } from '.'
import { loadEcharts, rareKindsOf } from './load-echarts'

// Load ECharts before the tests start: loading it during a test could exceed the test's time limit.
await loadEcharts()

/**
 * Must equal `WIDTH` in index.ts, or the charts are laid out for another width than they are drawn
 * in. Node has no `screen`, so that is max(280, 360) - 56 = 304.
 */
const WIDTH = 304
const villages = (count: number) => Array.from({ length: count }, (_, at) => `${at + 1}号村`)
const cooperatives = Array.from('一二三四五六七八', number => `柳湾镇东坡村第${number}股份经济合作社`)
/**
 * The figures are texts, as they may come from the services: `figures(2, 10)` is "10.61", "11.61".
 */
const figures = (count: number, first: number) => Array.from({ length: count }, (_, at) => `${first + at}.61`)
const slices = (names: string[], values: unknown[]) => names.map((name, at) => ({ name, value: values[at] as string }))
const one = (values: (string | number)[]) => [{ name: '面积', values }]

/** Renders the chart as wide as in a card on a small phone. Returns its texts with their positions. */
async function textsOf(option: ChartOption) {
  const { init } = await loadEcharts(rareKindsOf(option))
  // A gauge has no `minHeight`, so it is drawn 240 px high.
  const height = Math.max(240, option.minHeight ?? 0)
  const chart = init(null, null, { ssr: true, renderer: 'svg', width: WIDTH, height })
  // Without animation, the elements are at their final positions at once.
  chart.setOption({ ...option, animation: false })
  // Each line of a wrapped label is a `tspan` of its own, so a label can yield several texts.
  // Labels that ECharts hides are not in the display list.
  const spans = chart.getZr().storage.getDisplayList(true).filter(({ type, style }) => type === 'tspan' && style.text)
  const texts = spans.map((span) => {
    // `applyTransform` changes the box in place, so work on a copy of the element's cached one.
    // The result is in the chart's coordinates, which makes boxes comparable.
    const box = span.getBoundingRect().clone()
    box.applyTransform(span.getComputedTransform())
    // With 2 px taken off above and below, lines of text may overlap by up to 4 px in height
    // before they count as colliding.
    return { text: String(span.style.text), left: box.x, right: box.x + box.width, top: box.y + 2, bottom: box.y + box.height - 2 }
  })
  chart.dispose()
  return { texts, height }
}

// The last column lists pieces of text that must be visible. Six figures such as "2057.61" need
// slots of 63 + 4 = 67 px; only four fit into 288 px, so `bars` lays these bars down. The 80
// upright bars show four at a time, the horizontal ones twelve. Eight long names below a line
// chart get 248 / 8 - 3 = 28 px each and are written one character below the other, hence the
// single characters.
it.each([
  ['numbers above neighbouring bars', bars(villages(6), one(figures(6, 2057))), figures(6, 2057)],
  ['long names, ten-digit amounts', bars(cooperatives, one(figures(8, 1234567890))), figures(8, 1234567890)],
  ['long names in groups', bars(cooperatives, [...one(figures(8, 10)), { name: '产量', values: figures(8, 20) }]), figures(8, 20)],
  ['names of three characters, in groups', bars(['柳湾村', '东坡村', '石桥村', '云溪村', '上河村', '枣园村'], [...one(figures(6, 10)), { name: '产量', values: figures(6, 20) }]), ['柳湾村', '枣园村']],
  ['80 bars', bars(villages(80), one(figures(80, 2057))), figures(3, 2057)],
  ['80 horizontal bars', bars(villages(80), one(figures(80, 2057)), { lying: true }), figures(12, 2057)],
  ['fractions with many decimals', bars(cooperatives, [...one([1.76366828571429]), ...one([2 / 3])]), ['1.7637', '0.6667']],
  ['a ring with half percents', ring(slices(villages(2), [71, 129])), ['35.5%', '64.5%']],
  ['a ring with long names', ring(slices(cooperatives, figures(8, 1234567890))), figures(8, 1234567890)],
  ['a ring of twelve slices', ring(slices(villages(12), figures(12, 2057))), figures(12, 2057)],
  ['a line chart with long names', lines(cooperatives, one(figures(8, 1234567890))), ['亿', '一', '八']],
  ['a line chart with five age groups', lines(['≤25岁', '26-35岁', '36-45岁', '46-55岁', '≥56岁'], one(figures(5, 50))), ['25', '26-35', '36-45', '46-55', '56']],
  ['a line chart in which only the last name is long', lines(['0', '200', '400', '600', '800以上'], one(figures(5, 50))), ['800以上']],
  ['a gauge', gauge(40, { unit: '分' }), ['40分']],
  ['a percentage', percentRing('87.55'), ['87.55%']],
])('%s: shows all labels, none cut off or overlapping', async (_, option, wanted) => {
  const { texts, height } = await textsOf(option)
  expect(wanted.filter(figure => !texts.some(({ text }) => text.includes(figure)))).toEqual([])
  expect(texts.filter(({ left, right, top, bottom }) => left < 0 || right > WIDTH || top < 0 || bottom > height)).toEqual([])
  // Compares the objects, not their texts, so two labels with the same text are still checked
  // against each other.
  expect(texts.filter(a => texts.some(b => a !== b && a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom))).toEqual([])
})

it('wraps all names of an axis in the same way', async () => {
  // "≤25岁" is 46 px wide and would fit into its 46.6 px, but "26-35岁" would not. So "岁" must be on
  // its own line under all five names.
  const { texts } = await textsOf(lines(['≤25岁', '26-35岁', '36-45岁', '46-55岁', '≥56岁'], one(figures(5, 50))))
  expect(texts.filter(({ text }) => text === '岁')).toHaveLength(5)
})

it('lets the user zoom out to all bars, and hides labels that would overlap', async () => {
  const { dataZoom: [slider], ...option } = bars(villages(40), one(figures(40, 20)), { zoom: true }) as ChartOption & { dataZoom: object[] }
  expect(slider).not.toHaveProperty('zoomLock')
  // Index 39 is the last of the 40 bars: this is the state after zooming out completely.
  const { texts } = await textsOf({ ...option, dataZoom: [{ ...slider, endValue: 39 }] })
  expect(texts.map(({ text }) => text)).toContain('1号村')
  expect(texts.filter(a => texts.some(b => a !== b && a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom))).toEqual([])
})

it('leaves out values that are not numbers, and rounds 7.500000000000001 to 7.5', async () => {
  // `toNumber` turns all but 0 and the last value into null. The extra charts below cover a ring
  // with a sum of 0, and a gauge and a percentage without a value.
  const values = [Number.NaN, '未知', 0, 1 / 0, 7.500000000000001]
  for (const option of [bars(villages(5), one(values)), lines(villages(5), one(values)), ring(slices(villages(5), values)), ring(slices(villages(2), [0, 0])), gauge(Number.NaN), percentRing('')])
    expect((await textsOf(option)).texts.map(({ text }) => text).join(' ')).not.toMatch(/NaN|Infinity|null|undefined|0001/)
})

it('gives each of many slices a colour of its own', () => {
  // The first 8 colours are the fixed ones, the other 22 are computed: index 8 gets the hue 8 *
  // 137 % 360 = 16.
  expect(new Set(ring(slices(villages(30), figures(30, 1))).color as string[]).size).toBe(30)
})
