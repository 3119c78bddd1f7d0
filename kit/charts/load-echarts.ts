import type { EChartsOption } from 'echarts'

const rareKinds = {
  gauge: () => import('./echarts-gauge'),
  polar: () => import('./echarts-polar'),
  slider: () => import('./echarts-slider'),
}
export type RareKind = keyof typeof rareKinds

/** The rarer parts of ECharts that a chart needs, such as "gauge". Only pages with such charts load them. */
export function rareKindsOf({ series = [], polar, dataZoom }: EChartsOption = {}) {
  return [
    [series].flat().some(({ type }) => type === 'gauge') && 'gauge',
    polar && 'polar',
    dataZoom && 'slider',
  ].filter(Boolean) as RareKind[]
}

export async function loadEcharts(kinds: RareKind[] = []) {
  const [library] = await Promise.all([import('./echarts'), ...kinds.map(kind => rareKinds[kind]())])
  return library
}

// This module is loaded with the first page that has a chart. Load ECharts right away, while the page loads its data.
loadEcharts().catch(() => {})
