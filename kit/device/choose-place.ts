import type { Place } from './addresses'
import { openOverlay } from '../messages/overlay'
import PlaceChooser from './PlaceChooser.vue'

/** Lets the user pick a place nearby or search for one. Returns undefined if they close the list. */
export function choosePlace() {
  return openOverlay<Place>(PlaceChooser)
}
