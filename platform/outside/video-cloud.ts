/*
 * Issues access tokens and answers requests to view, turn or photograph a camera. The app first
 * exchanges its key and secret for a token, which the camera calls then send in their forms.
 * `ofCamera` does the checks that these calls share, and `file` serves the photos, playlists and
 * clips that their replies point to. The tokens and the recorded moves last until a reset.
 */
import type { HttpCall } from '../http'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { now } from '../clock'
import { Failure } from '../failure'
import { Content, serveHttp } from '../http'
import { freshId } from '../ids'
import { onReset } from '../reset'
import { printAtStart, setSettings } from '../settings'
import { formOf, moody } from './moods'

/**
 * Simulates the cloud service of the greenhouse cameras. The folder `cameras` has a photo and a short clip (H.264 in
 * MPEG-TS) for each channel; the live stream repeats the clip.
 */

const root = '/outside/video'
const credential = { videoAppKey: 'development', videoAppSecret: 'development' }
const clipSeconds = 4

const cameras = [
  ['G1300001', 1, '大棚入口', '入口摄像头'],
  ['G1300002', 1, '种植区东', '种植区摄像头'],
  ['G1300002', 2, '种植区中', '种植区摄像头'],
  ['G1300002', 3, '种植区西', '种植区摄像头'],
] as const

export const channels = cameras.map(([deviceSerial, channelNo, addr, channelName]) => ({
  deviceSerial,
  channelNo,
  addr,
  channelName,
  pic: `${root}/files/${deviceSerial}-${channelNo}.jpg`,
}))

setSettings(({ site }) => ({
  videoHost: site + root,
  ...credential,
  myCamera: { deviceSerial: channels[0]!.deviceSerial, channelNo: 1 },
}))
printAtStart(site => `The single camera, which no link reaches: ${site}/#/pages/greenHouse/myVideo/myVideo`)

/** When each token expires. */
export const tokens = new Map<string, number>()
/** The commands that the cameras received, the latest last: "start G1300002-2 3" (action, camera and direction). */
export const moves: string[] = []

// The array is emptied in place because it is exported: modules that import it keep the same
// array.
onReset(() => {
  tokens.clear()
  moves.length = 0
})

const names = channels.map(({ deviceSerial, channelNo }) => `${deviceSerial}-${channelNo}`)
const done = (data?: object) => ({ code: '200', msg: '操作成功', data })

/**
 * Wraps a camera call, checking the token before the camera. An unknown token counts as having
 * expired at 0, so it gets the same reply as an old one. `answer` runs only for a known camera,
 * named like "G1300002-2".
 */
function ofCamera(answer: (camera: string, form: Record<string, string>) => object) {
  return moody('video', { code: '20007', msg: '请求失败:设备不在线' })(async (call) => {
    const form = await formOf(call)
    const camera = `${form.deviceSerial}-${form.channelNo}`
    if ((tokens.get(form.accessToken!) ?? 0) < now())
      return { code: '10002', msg: 'accessToken过期或异常' }
    return names.includes(camera) ? answer(camera, form) : { code: '20002', msg: '设备不存在' }
  })
}

/**
 * Records only the commands that pass the checks. `trim` drops the space at the end when no
 * direction is given.
 */
function move(action: string) {
  return ofCamera((camera, { direction = '' }) => {
    moves.push(`${action} ${camera} ${direction}`.trim())
    return done()
  })
}

/**
 * Builds a live playlist from the clock alone. At 1000 seconds `first` is 250 and the segments are
 * 250 to 253; four seconds later they are 251 to 254, so a segment keeps its number while the
 * window slides. Each one is the same clip with its timestamps starting over, hence the
 * discontinuity marks. There is no end tag, so players keep reloading the list.
 */
function playlist(camera: string) {
  const first = Math.floor(now() / 1000 / clipSeconds)
  const segments = [0, 1, 2, 3].map(
    index => `#EXT-X-DISCONTINUITY\n#EXTINF:${clipSeconds},\n${camera}.mpegts?n=${first + index}\n`,
  )
  return `#EXTM3U\n#EXT-X-VERSION:3\n#EXT-X-TARGETDURATION:${clipSeconds}\n#EXT-X-MEDIA-SEQUENCE:${first}\n#EXT-X-DISCONTINUITY-SEQUENCE:${first}\n${segments.join('')}`
}

/**
 * Splits "G1300002-2.m3u8" into camera and kind. Because the camera must be in `names`, `rest` can
 * only name a file of a listed channel when it becomes part of a path.
 */
function file({ rest }: HttpCall) {
  const [, camera, kind] = /^(.+)\.(m3u8|mpegts|jpg)$/.exec(rest) ?? []
  if (!names.includes(camera!))
    throw new Failure(5, '文件不存在')
  return kind === 'm3u8'
    ? new Content('application/vnd.apple.mpegurl', playlist(camera!))
    : new Content(
        kind === 'jpg' ? 'image/jpeg' : 'video/mp2t',
        readFileSync(join(import.meta.dirname, 'cameras', rest)),
      )
}

export default serveHttp({
  [`POST ${root}/api/lapp/token/get`]: async (call) => {
    const { appKey, appSecret } = await formOf(call)
    if (appKey !== credential.videoAppKey || appSecret !== credential.videoAppSecret)
      return { code: '10030', msg: 'appKey和appSecret不匹配' }
    // The token is valid for five minutes. The app receives the same expiry time that `ofCamera`
    // checks.
    const data = { accessToken: freshId(), expireTime: now() + 5 * 60_000 }
    tokens.set(data.accessToken, data.expireTime)
    return done(data)
  },
  [`POST ${root}/api/lapp/v2/live/address/get`]: ofCamera((camera, { protocol }) =>
    done({ url: protocol === '2' ? `${root}/files/${camera}.m3u8` : `rtmp://localhost/${camera}` }),
  ),
  [`POST ${root}/api/lapp/device/ptz/start`]: move('start'),
  [`POST ${root}/api/lapp/device/ptz/stop`]: move('stop'),
  [`POST ${root}/api/lapp/device/capture`]: ofCamera(camera => done({ picUrl: `${root}/files/${camera}.jpg` })),
  [`GET ${root}/files/*`]: file,
})
