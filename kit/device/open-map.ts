import type { MapApp } from './map-route'
import { chooseOne } from '../messages/choose-one'
import { alert } from '../messages/feedback'
import { noteLeaving } from '../pages/pages'
import { addressToGeocode } from './geocode'
import { mapApps, routeUrl, startName } from './map-route'
import { isInstalled, openUrl } from './open-url'
import { currentPosition } from './position'
import { settings } from './settings'

interface Target {
  /** The address of the destination. The map also shows it as the destination's name. */
  address: string
  /** The text to search the place by, if `address` is not precise enough. */
  lookup?: string
  latitude?: number
  longitude?: number
}

/**
 * Shows the route from here to a place: in the phone's map app (the user picks one if there are several), or else on a
 * website. Opens nothing if the user has left the page in the meantime.
 */
export async function openMap({ address, lookup = address, latitude, longitude }: Target) {
  const hasLeft = noteLeaving()
  let place = latitude && longitude ? { latitude, longitude } : undefined
  const locate = async () => place ??= await placeOf(lookup.trim())

  const found: MapApp[] = []
  for (const app of mapApps) {
    if (await isInstalled(app.packageName, app.scheme))
      found.push(app)
  }
  if (hasLeft())
    return
  const app = found.length > 1
    ? await chooseOne(found.map(app => ({ ...app, icon: settings.mapIcons + app.icon })), '请选择您要使用的导航', locate)
    : found[0]
  if (found.length && !app)
    return

  const name = address.trim()
  const [here, end] = await Promise.all([currentPosition({ address: true }), locate()])
  if (hasLeft())
    return
  const start = { ...here, name: (here.address && startName(here.address)) || '我的位置' }
  if (!await openUrl(routeUrl(app?.type ?? 'web', start, { ...end, name })))
    await alert('本机未安装指定的地图应用')
}

async function placeOf(address: string) {
  const { jd, wd } = await addressToGeocode(settings.mapKey, address)
  return { latitude: Number(wd), longitude: Number(jd) }
}
