/*
 * Hands ECharts's slider for data zoom to `use` when imported.
 */
import { DataZoomSliderComponent } from 'echarts/components'
import { use } from './echarts'

use(DataZoomSliderComponent)
