/** Settings of the kit. The app sets them at its start by `configureDevice`. */
export const settings = {
  /** The base URL of pictures and documents whose stored paths have no host. */
  fileSite: '',
  /** The base URL and the key of the map service, which finds addresses, coordinates and places. */
  mapService: '',
  mapKey: '',
  /** The city to search places in, as many villages of the country have the same name. */
  mapCity: '',
  /** The website that shows a route if the phone has no map app. */
  routeSite: '',
  /** The base URL of the map apps' icons. */
  mapIcons: '',
  /** Map apps require these to identify the app that opens them. */
  tencentMapKey: '',
  amapSource: '',
}

/**
 * The URL of a call to the map service. Throws if no map service is set: the URL would be relative, and the call would
 * send the user's position to the app's own host.
 */
export function mapUrl(path: string) {
  if (!settings.mapService)
    throw new Error('地图服务暂时不可用')
  return settings.mapService + path
}

export function configureDevice(changes: Partial<typeof settings>) {
  Object.assign(settings, changes)
}
