import type { OAuthAccessToken } from '@proto/oauth'
import { logError } from '@kit/log'
import { storage } from '@kit/storage'

const KEY = 'Tavlo-Token'

/** The service's token and the moment it arrived, on the phone's clock. */
export type TokenRecord = OAuthAccessToken.AsObject & {
  authTime: number
  /** When the sign-in began. An older version of the app did not keep it. */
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
