/*
 * Importing this module registers the polar coordinates that `percentRing` needs.
 */
import { PolarComponent } from 'echarts/components'
import { use } from './echarts'

use(PolarComponent)
