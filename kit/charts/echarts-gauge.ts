/*
 * Importing this module registers the gauge series that `gauge` needs.
 */
import { GaugeChart } from 'echarts/charts'
import { use } from './echarts'

use(GaugeChart)
