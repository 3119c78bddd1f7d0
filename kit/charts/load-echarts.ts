import type { EChartsOption } from 'echarts'

const rareKinds = {
  gauge: () => import('./echarts-gauge'),
  polar: () => import('./echarts-polar'),
  slider: () => import('./echarts-slider'),
}
export type RareKind = keyof typeof rareKinds

/** What a chart needs beyond bars, lines and rings: only its own pages load that. */
export function rareKindsOf({ series = [], polar, dataZoom }: EChartsOption = {}) {
  return [[series].flat().some(({ type }) => type === 'gauge') && 'gauge', polar && 'polar', dataZoom && 'slider'].filter(Boolean) as RareKind[]
}

export async function loadEcharts(kinds: RareKind[] = []) {
  const [library] = await Promise.all([import('./echarts'), ...kinds.map(kind => rareKinds[kind]())])
  return library
}

// The first page with charts brings this module along: the library arrives while the page's figures do.
loadEcharts().catch(() => {})
