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
  /** What the map shows as the end of the way. */
  address: string
  /** What the place is looked up by, when the address alone does not say enough. */
  lookup?: string
  latitude?: number
  longitude?: number
}

/** Shows the way from here to a place: in the phone's map app, which the user picks when there are several, else on the web. Who has gone on meanwhile gets no map. */
export async function openMap({ address, lookup = address, latitude, longitude }: Target) {
  const hasLeft = noteLeaving()
  let place = latitude && longitude ? { latitude, longitude } : undefined
  const locate = async () => place ??= await placeOf(lookup.trim())

  const found: MapApp[] = []
  for (const app of mapApps) {
    if (await isInstalled(app.packageName, app.scheme))
      found.push(app)
  }
  const app = found.length > 1
    ? await chooseOne(found.map(app => ({ ...app, icon: settings.mapIcons + app.icon })), '请选择您要使用的导航', locate)
    : found[0]
  if (found.length && !app)
    return

  const name = address.trim()
  const [here, end] = await Promise.all([currentPosition({ address: true }), locate()])
  if (hasLeft())
    return
  const start = { ...here, name: here.address ? startName(here.address) : '我的位置' }
  if (!await openUrl(routeUrl(app?.type ?? 'web', start, { ...end, name })))
    await alert('本机未安装指定的地图应用')
}

async function placeOf(address: string) {
  const { jd, wd } = await addressToGeocode(settings.mapKey, address)
  return { latitude: Number(wd), longitude: Number(jd) }
}
