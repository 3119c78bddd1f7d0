import { storage } from '@kit/storage'
import { settings } from './settings'

/** The endpoints of the live-video platform that return an access token and the URL of a stream. */
export const tokenGet = `${settings.videoHost}/api/lapp/token/get`
export const addressGet = `${settings.videoHost}/api/lapp/v2/live/address/get`

/** Returns 1 if the stored access token is still valid at the time `now`, otherwise 0. */
export function checkToken(now: number): 0 | 1 {
  return storage.get('TOKEN') && now <= Number(storage.get('TIME')) ? 1 : 0
}
