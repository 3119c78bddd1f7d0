import { DataZoomSliderComponent } from 'echarts/components'
import { LabelLayout } from 'echarts/features'
import { use } from './echarts'

// `LabelLayout` hides values that would overlap when the user zooms out.
use([DataZoomSliderComponent, LabelLayout])
