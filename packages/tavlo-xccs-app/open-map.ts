// No page uses this file yet. It is for packages that are added later.
import { addressToGeocode, openUrl } from '@kit/device'
import { toast } from '@kit/messages'
import { settings as app } from '@packages/tavlo-core-app/settings'
import { settings } from './settings'

/** Shows a position in the phone's map app, without a route to it. */
export async function toMapAPP(address: string, latitude: string, longitude: string) {
  await (address ? openUrl(`geo:${Number.parseFloat(latitude)},${Number.parseFloat(longitude)}?z=18`) : toast('暂无地址'))
}

export async function getlonlat(address: string) {
  const { jd: longitude, wd: latitude } = await addressToGeocode(settings.marketMapKey || app.mapKey, address)
  return { longitude, latitude }
}
