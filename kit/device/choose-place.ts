import type { Place } from './addresses'
import { openOverlay } from '../overlay'

/** Lets the user pick a place near by or search for one; undefined when he closes the list. */
export async function choosePlace() {
  const { default: PlaceChooser } = await import('./PlaceChooser.vue')
  return openOverlay<Place>(PlaceChooser)
}
