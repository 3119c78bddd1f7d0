import type { Reply } from '../../../api'
import { upload } from '@kit/files'
import { storage } from '@kit/storage'
import { settings as app } from '@packages/tavlo-core-app/settings'
import { api, resultOf, tokenHeader } from '../../../api'
import { settings } from '../../../settings'

/** Answers the stored file's id. An expired token is renewed, for the user's next try. */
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
