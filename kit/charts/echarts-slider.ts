import { DataZoomSliderComponent } from 'echarts/components'
import { LabelLayout } from 'echarts/features'
import { use } from './echarts'

// In a widened window not every bar has room for its figure.
use([DataZoomSliderComponent, LabelLayout])
