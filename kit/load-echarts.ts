import { fetchModule } from './pages/fetch-module'

export const loadEcharts = () => fetchModule(() => import('./echarts'))

// The first page with charts brings this module along: the library arrives while the page's figures do.
loadEcharts().catch(() => {})
