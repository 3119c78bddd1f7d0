import { upload } from '@kit/files'
import { http } from '@kit/http'
import { storage } from '@kit/storage'
import { settings } from './settings'

/**
 * The token for uploads, kept only in memory. It may belong to an account that all users share, so it must not replace
 * the stored "Access-Token", which identifies the user in the market.
 */
let ownToken = ''

/** Signs in to the upload back end. Returns false if the back end refuses, or if its address is not configured. */
async function mLogin(loginUser: object) {
  if (!settings.mediaLoginUrl)
    return false
  const { success, result } = await http.post(settings.mediaLoginUrl, loginUser, { quiet: true })
  ownToken = success ? result?.token ?? '' : ''
  return !!ownToken
}

function addressIn(body: string): string | undefined {
  try {
    const { success, message } = JSON.parse(body)
    return success ? message : undefined
  }
  catch {}
}

/** Uploads a file and returns its address. Status 500 may mean an expired token: then sign in again and retry once. */
export async function uploadMedia(file: File) {
  const token = () => ownToken || storage.get<string>('Access-Token')
  const signIn = () => mLogin(storage.get<object>('loginUser') || settings.mediaLoginUser)
  const send = () => {
    const headers = { 'X-Access-Token': token() }
    return upload(settings.staticDomainURL, file, { biz: 'temp' }, { headers, timeout: 120_000 })
  }
  if (!token())
    await signIn()
  let reply = await send()
  if (reply.status === 500 && await signIn())
    reply = await send()
  const address = reply.status !== 500 && addressIn(reply.body)
  if (!address)
    throw new Error('上传失败，请重试')
  return address
}
