import type { Reply } from '../../../api'
import { upload } from '@kit/files'
import { storage } from '@kit/storage'
import { settings as app } from '@packages/tavlo-core-app/settings'
import { api, resultOf, tokenHeader } from '../../../api'
import { settings } from '../../../settings'

/**
 * Uploads a picture and returns its id. If the token has expired, this upload fails, but the app requests a new token for the next one.
 * That needs the sign-in data `loginUser` in the phone's storage.
 */
export async function uploadMedia(picture: File) {
  const url = settings.mediaUploadUrl || `${app.httpBaseUrl || app.baseUrl}/api/upload`
  const { body } = await upload(url, picture, { biz: 'temp' }, { headers: await tokenHeader(), timeout: 120_000 })
  const { success, message }: Reply = JSON.parse(body)
  if (success)
    return message
  const loginUser = storage.get<object>('loginUser')
  if (message === 'Token失效，请重新登录' && loginUser)
    storage.set('Access-Token', resultOf(await api.pLogin(loginUser)).token)
  throw new Error(message)
}
