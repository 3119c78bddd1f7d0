import type { Camera } from './api'
import { download, saveDownloaded } from '@kit/files'
import { http } from '@kit/http'
import { logError } from '@kit/log'
import { messageOf } from '@kit/messages'
import { storage } from '@kit/storage'
import { addressGet, checkToken, tokenGet } from '@packages/tavlo-core-app/video-service'
import { settings } from './settings'

/* Calls of the video cloud, which provides the cameras' live streams and moves the cameras. */

/** The fields of a request that concerns one camera. */
export type CameraForm = Camera & { speed?: number, direction?: number, accessToken?: string }
interface Reply<Data> { code: string, msg?: string, data?: Data }

const tokenRefused = '10002'
const isDone = ({ code }: Reply<unknown>) => String(code) === '200'
/** The error message of a reply. Empty after a success, because `msg` is then only "操作成功". */
const reasonOf = (reply: Reply<unknown>) => isDone(reply) ? '' : reply.msg ?? ''
const device = (path: string) => `${settings.videoHost}/api/lapp/device/${path}`

function post<Data>(url: string, fields: object) {
  if (!settings.videoHost)
    throw new Error('视频服务尚未配置')
  return http.post<Reply<Data>>(url, new URLSearchParams(Object.entries(fields)), { quiet: true })
}

let renewal: Promise<void> | undefined

function getAccessToken() {
  return renewal ??= (async () => {
    const reply = await post<{ accessToken: string, expireTime: number }>(tokenGet, {
      appKey: settings.videoAppKey,
      appSecret: settings.videoAppSecret,
    })
    if (!isDone(reply) || !reply.data)
      throw new Error('视频服务登录失败，请稍后重试')
    storage.set('TOKEN', String(reply.data.accessToken))
    storage.set('TIME', Number(reply.data.expireTime))
  })().finally(() => renewal = undefined)
}

/**
 * Sends a request with the stored access token. If the token has expired or the cloud refuses it, gets a new token and
 * sends the request with that one.
 */
async function ask<Data>(url: string, fields: object) {
  // Make `accessToken` the first field of the request, unless the caller put it elsewhere. `send` fills in its value.
  const form = 'accessToken' in fields ? fields : { accessToken: '', ...fields }
  const send = () => post<Data>(url, { ...form, accessToken: storage.get('TOKEN') })
  const reply = checkToken(Date.now()) ? await send() : undefined
  if (reply && String(reply.code) !== tokenRefused)
    return reply
  await getAccessToken()
  return send()
}

/** The address of the camera's live stream. */
export async function getVideoaAddress(form: CameraForm) {
  const reply = await ask<{ url: string }>(addressGet, {
    ...form,
    speed: 1,
    protocol: settings.videoProtocol,
    supportH265: settings.videoSupportH265,
    // Only the page "我的设备" passes `accessToken`. For this page, leave out `quality`, so the cloud uses its default.
    ...'accessToken' in form ? {} : { quality: 1 },
  })
  if (!reply.data?.url)
    throw new Error(reasonOf(reply).split(':')[1] || reasonOf(reply))
  return reply.data.url
}

/** Starts or stops turning or zooming a camera. Throws an error if the cloud refuses. */
export async function panTilt(action: 'start' | 'stop', form: CameraForm) {
  const reply = await ask(device(`ptz/${action}`), { ...form, speed: 1 })
  if (!isDone(reply))
    throw new Error(reasonOf(reply))
}

/** Takes a picture with the camera and saves it to the album. */
export async function capture(form: CameraForm) {
  const reply = await ask<{ picUrl: string }>(device('capture'), form)
  if (!reply.data?.picUrl)
    throw new Error(reasonOf(reply) || '拍照失败，请重试')
  const file = await download(reply.data.picUrl)
  if (!file.url)
    throw new Error('下载失败,请重试')
  await saveDownloaded(file).catch((error) => {
    logError(error)
    throw new Error(messageOf(error, '保存失败，请稍后重试'))
  })
}
