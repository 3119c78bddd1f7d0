import { storage } from '@kit/storage'
import { settings } from './settings'

/** The live-video platform's endpoints for an access token and for the address of a stream. */
export const tokenGet = `${settings.videoHost}/api/lapp/token/get`
export const addressGet = `${settings.videoHost}/api/lapp/v2/live/address/get`

/** Whether its stored access token is still good at that moment: 1 or 0. */
export function checkToken(now: number): 0 | 1 {
  return storage.get('TOKEN') && now <= Number(storage.get('TIME')) ? 1 : 0
}
