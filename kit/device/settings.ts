/** What the app tells the kit once, at its start. */
export const settings = {
  /** Where the pictures and documents lie that stored texts name without a host. */
  fileSite: '',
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

/** The address of a call to the map service. Without a service there is none: a bare path would carry the position to another host. */
export function mapUrl(path: string) {
  if (!settings.mapService)
    throw new Error('地图服务暂时不可用')
  return settings.mapService + path
}

export function configureDevice(changes: Partial<typeof settings>) {
  Object.assign(settings, changes)
}
