import type { Place } from './addresses'
import { openOverlay } from '../messages/overlay'
import PlaceChooser from './PlaceChooser.vue'

/** Lets the user pick a place near by or search for one; undefined when he closes the list. */
export function choosePlace() {
  return openOverlay<Place>(PlaceChooser)
}
