import type { Address } from './addresses'
import type { Point } from './gcj02'
import { settings } from './settings'

/** The start or the destination of a route. The map shows its name. */
export interface End extends Point { name: string }

export const mapApps = [
  { name: '百度地图', type: 'baidu', icon: 'baiduMapIcon.svg', packageName: 'com.baidu.BaiduMap', scheme: 'baidumap://' },
  { name: '腾讯地图', type: 'qq', icon: 'qqMapIcon.svg', packageName: 'com.tencent.map', scheme: 'qqmap://' },
  { name: '高德地图', type: 'amap', icon: 'amapIcon.svg', packageName: 'com.autonavi.minimap', scheme: 'amapuri://' },
] as const

export type MapApp = typeof mapApps[number]

/** The URL that opens the route by car in a map app, or in the browser (`web`). */
export function routeUrl(app: MapApp['type'] | 'web', from: End, to: End) {
  const [start, end] = [from, to].map(({ name }) => encodeURIComponent(name))
  switch (app) {
    case 'baidu':
      return `baidumap://map/direction?region=${start}&origin=${start}&destination=${end}&coord_type=gcj02&mode=driving&src=andr.baidu.openAPIdemo`
    case 'qq':
      return `qqmap://map/routeplan?type=drive&from=${start}&fromcoord=${from.latitude},${from.longitude}`
        + `&to=${end}&tocoord=${to.latitude},${to.longitude}&referer=${encodeURIComponent(settings.tencentMapKey)}`
    case 'amap':
      return `amapuri://route/plan?sourceApplication=${encodeURIComponent(settings.amapSource)}&sid=A&slat=${from.latitude}&slon=${from.longitude}&sname=${start}`
        + `&did=B&dlat=${to.latitude}&dlon=${to.longitude}&dname=${end}&dev=0&t=0`
    case 'web':
      return `${settings.routeSite}/navigation/carmap/saddr=${from.longitude},${from.latitude},${start}&daddr=${to.longitude},${to.latitude},${end}`
  }
}

/** The name of the start: the nearest known place, or else the street. */
export function startName({ poiName, district, street, streetNum }: Address) {
  return poiName || district + street + streetNum
}
