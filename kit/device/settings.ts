/** What the app tells the kit once, at its start. */
export const settings = {
  /** The map service that answers addresses, coordinates and places, and its key. */
  mapService: '',
  mapKey: '',
  /** The city in which places are searched: names of villages recur all over the country. */
  mapCity: '',
  /** Where a route is shown when the phone has no map app. */
  routeSite: '',
  /** Where the pictures of the map apps lie. */
  mapIcons: '',
  /** What the map apps want to know of the app that opens them. */
  tencentMapKey: '',
  amapSource: '',
}

export function configureDevice(changes: Partial<typeof settings>) {
  Object.assign(settings, changes)
}
