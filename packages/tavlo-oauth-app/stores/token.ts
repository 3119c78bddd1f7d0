import type { OAuthAccessToken } from '@proto/oauth'
import { logError } from '@kit/log'
import { storage } from '@kit/storage'

const KEY = 'Tavlo-Token'

/** The service's token, with the time on the phone's clock when it arrived. */
export type TokenRecord = OAuthAccessToken.AsObject & {
  authTime: number
  /**
   * The time of the sign-in, which stays the same when the token is renewed. Missing if an older version of the app has
   * stored the token.
   */
  since?: number
}
export type HeldToken = TokenRecord | ''

export function getToken(): HeldToken {
  const text = storage.get<string>(KEY)
  if (!text)
    return ''
  try {
    const record = JSON.parse(text)
    return record?.accessToken ? record : ''
  }
  catch (e) {
    logError('unreadable token', e)
    return ''
  }
}

export function setToken(value: HeldToken) {
  storage.set(KEY, JSON.stringify(value))
}
