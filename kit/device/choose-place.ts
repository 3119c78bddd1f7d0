import type { Place } from './addresses'
import { openOverlay } from '../messages/overlay'
import PlaceChooser from './PlaceChooser.vue'

/** Lets the user pick a place nearby or search for one. Returns undefined if they close the list. */
export function choosePlace() {
  return openOverlay<Place>(PlaceChooser)
}

/**
 * Like `choosePlace`, but returns only an address. The user can also type one, because the map service may be
 * unavailable or not know it.
 */
export async function chooseAddress() {
  const place = await openOverlay<Pick<Place, 'name' | 'address'>>(PlaceChooser, { acceptsTyped: true })
  return place && (place.address || place.name)
}
