import type { Point } from './gcj02'
import { http } from '../http'
import { mapUrl, settings } from './settings'

export interface Address {
  /** The whole address in one text. */
  text: string
  province: string
  city: string
  district: string
  street: string
  streetNum: string
  /** The name of the nearest place on the map, such as a school. */
  poiName: string
}

export interface Place extends Point { name: string, address: string }

/** The map service returns an empty list instead of an empty text. */
type Text = string | []

interface FoundPlace { name: string, address: Text, location: string, pname?: Text, cityname?: Text, adname?: Text }

export async function findAddress({ longitude, latitude }: Point): Promise<Address> {
  const { regeocode } = await ask('/v3/geocode/regeo', { location: `${longitude},${latitude}`, extensions: 'all' })
  const parts = regeocode.addressComponent
  return {
    text: text(regeocode.formatted_address),
    province: text(parts.province),
    // 北京市 and some other cities are provinces too. The service returns no city for them: use the province.
    city: text(parts.city) || text(parts.province),
    district: text(parts.district),
    street: text(parts.streetNumber?.street),
    streetNum: text(parts.streetNumber?.number),
    poiName: text(regeocode.pois?.[0]?.name),
  }
}

/** Places around a point, the nearest one first. */
export function placesNear({ longitude, latitude }: Point) {
  return findPlaces('/v3/place/around', { location: `${longitude},${latitude}` })
}

export function searchPlaces(keywords: string) {
  return findPlaces('/v3/place/text', { keywords, city: settings.mapCity })
}

async function findPlaces(path: string, query: object): Promise<Place[]> {
  const { pois = [] } = await ask(path, query)
  return pois.map(({ name, address, location, pname, cityname, adname }: FoundPlace) => {
    // For a village, the service returns no address, or one that ends with the town: add the village's name.
    const village = /(?:^|[县区镇乡]|街道)$/.test(text(address)) ? name : ''
    return {
      name,
      address: [...new Set([pname, cityname, adname, address, village].map(text))].join(''),
      ...toPoint(location),
    }
  })
}

/** Parses the service's "longitude,latitude". */
function toPoint(location: string): Point {
  const [longitude, latitude] = location.split(',').map(Number)
  return { longitude: longitude!, latitude: latitude! }
}

async function ask(path: string, query: object) {
  const reply = await http.get(mapUrl(path), { query: { key: settings.mapKey, ...query }, quiet: true })
  if (reply.status !== '1')
    throw new Error('地图服务暂时不可用')
  return reply
}

function text(value?: Text) {
  return typeof value === 'string' ? value : ''
}
