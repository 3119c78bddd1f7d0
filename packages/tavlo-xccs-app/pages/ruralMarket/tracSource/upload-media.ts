import { upload } from '@kit/files'
import { storage } from '@kit/storage'
import { settings as app } from '@packages/tavlo-core-app/settings'
import { api, resultOf, sendWithToken, TOKEN_REFUSED } from '../../../api'
import { settings } from '../../../settings'

/**
 * Uploads a picture and returns its id. If the token of `pLogin` has expired, this upload fails, but the app requests a
 * new one for the next upload. That needs the sign-in data `loginUser` in the phone's storage.
 */
export async function uploadMedia(picture: File) {
  const url = settings.mediaUploadUrl || `${app.httpBaseUrl || app.baseUrl}/api/upload`
  const { success, message } = await sendWithToken(async (headers) => {
    const { body } = await upload(url, picture, { biz: 'temp' }, { headers, timeout: 120_000 })
    return JSON.parse(body)
  })
  if (success)
    return message
  const loginUser = storage.get<object>('loginUser')
  if (message === TOKEN_REFUSED && loginUser)
    storage.set('Access-Token', resultOf(await api.pLogin(loginUser)).token)
  throw new Error(message)
}
