import { http } from '../http'
import { log } from '../log'
import { mapUrl } from './settings'

/**
 * The coordinates of an address as texts: `jd` is the longitude, `wd` the latitude. Rejects with code 300 if the
 * address is not found.
 */
export async function addressToGeocode(key: string, address: string) {
  const reply = await http.get(mapUrl('/v3/geocode/geo'), { query: { key, address }, quiet: true })
  // The service refuses calls, for example after too many on one day, with HTTP status 200 and an `infocode` such as
  // "10003" or "40000". If it does not know the address, the code begins with "30".
  if (reply.status === '0' && reply.infocode && !reply.infocode.startsWith('30'))
    throw new Error('地图服务暂时不可用')
  const found = reply.geocodes?.[0]
  log('高德res', found)
  if (!found?.location)
    throw Object.assign(new Error('没有找到该地址的位置'), { code: 300 })
  const [jd, wd] = found.location.split(',') as [string, string]
  return { jd, wd }
}
