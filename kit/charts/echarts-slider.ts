import { DataZoomSliderComponent } from 'echarts/components'
import { LabelLayout } from 'echarts/features'
import { use } from './echarts'

// `LabelLayout` hides value labels that would overlap when the user zooms out.
use([DataZoomSliderComponent, LabelLayout])
