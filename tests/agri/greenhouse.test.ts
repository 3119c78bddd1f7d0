/*
 * Drives the greenhouse, device and camera pages in a browser and checks them against the
 * simulated services. The tests tap and read what the user sees, and also reach into the
 * simulation: they push readings through the sockets in `listeners`, and compare `running` and
 * `moves` with what the page claims. Device tests first wait for the socket and the sign-in,
 * because a reading sent earlier would reach no page. Failures are set up before the step that
 * should meet them, through `moods`, settings or intercepted requests.
 */
import type { Page } from 'playwright-core'
import { readFileSync } from 'node:fs'
import { listeners, running } from '@platform/outside/greenhouse'
import { moods } from '@platform/outside/moods'
import { moves, tokens } from '@platform/outside/video-cloud'
import { dropSockets } from '@platform/sockets'
import { expect, it, platform, press, sees, signIn, tapTwice, text, top } from '../app'

const environment = '/pages/greenHouse/greenHouse'
const controls = '/pages/greenHouse/farmerLine/farmerLine'
const soon = { timeout: 15_000 }

const switchOf = (page: Page, name: string) => top(page).getByRole('switch', { name })
/**
 * The state is looked up inside the row of the device, so that another device in the same state
 * cannot satisfy the wait.
 */
const shows = (page: Page, name: string, state: string) => top(page).locator('.list-row', { hasText: name }).getByText(`当前状态:${state}`).waitFor()
/**
 * Polls, because sockets open and close some time after the tap that causes it. `connected(0)`
 * checks that the page has closed its socket.
 */
const connected = (count = 1) => expect.poll(() => listeners.size, soon).toBe(count)
const tell = (frame: string | object) => listeners.forEach(peer => peer.send(frame))

/**
 * Waits until the page is signed in to the device platform. The reading sent here arrives after the reply to the sign-in, so once the page
 * shows the reading, the page is signed in.
 */
async function waitForSignIn(page: Page) {
  // With no socket open, `tell` would send to nobody and the wait for the reading would time out.
  await connected()
  tell({ type: 'DEVDATA', monid: '02_03', devname: '补光灯', value: '开' })
  await shows(page, '补光灯', '开')
}

async function plays(page: Page) {
  // `videoWidth` is 0 until the size of the video is known, so the expression stays 0 and the
  // first poll goes on.
  const clock = () => top(page).locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth && video.currentTime)
  await expect.poll(clock, soon).toBeGreaterThan(0)
  const start = await clock()
  // A still first picture does not count as playing: from a start at 0.2 s, the clock has to pass
  // 0.5 s.
  await expect.poll(clock, soon).toBeGreaterThan(start + 0.3)
}

it('lets the user switch the fan on after an alarm, and still shows it as running when they come back to the page', async ({ page }) => {
  await signIn(page, 'test4', environment)
  await sees(page, '预警信息：2910>1500偏高', '预警信息：16400<20000偏低', '适宜：18 - 30°C', '适宜：15~25°C')
  await top(page).getByRole('button', { name: '处理', exact: true }).first().click()
  await shows(page, '水泵', '开')
  await waitForSignIn(page)

  await switchOf(page, '风机').click()
  await shows(page, '风机', '开')
  // The row shows only what the page believes; `running` shows that the command has reached the
  // back end.
  await expect.poll(() => running.has('风机'), soon).toBe(true)
  await press(page, '历史处理')
  await sees(page, '操作处理：打开风机')
  await page.goBack()
  await shows(page, '风机', '开')

  // The first page must still receive new readings when the user comes back to it.
  await page.goBack()
  await sees(page, '大棚气象检测')
  tell({ type: 'DEVDATA', monid: '01_01_01', devname: '空气温度', value: '27.7°C', unitname: '°C' })
  await sees(page, '27.7°C')
  await press(page, '视频监控', 'tab')
  await connected(0)
  await press(page, '设备控制', 'tab')
  await shows(page, '风机', '开')
})

it('switches a device only once on a double tap, even if the device reports its new state between the taps', async ({ page }) => {
  await page.clock.install()
  await signIn(page, 'test4', controls)
  await waitForSignIn(page)
  const fan = switchOf(page, '风机')
  await tapTwice(page, fan, async () => {
    if (await fan.getAttribute('aria-checked') !== 'true')
      return false
    tell({ type: 'DEVDATA', monid: '02_01', devname: '风机', value: '开' })
    // The lamp reading serves as a marker. Frames on one socket arrive in order, so once the lamp
    // changes from 开 to 关, the page has also received the fan reading before it.
    tell({ type: 'DEVDATA', monid: '02_03', devname: '补光灯', value: '关' })
    await shows(page, '补光灯', '关')
    return true
  })
  // A second command would have switched the fan off again and removed it from `running`.
  await expect.poll(() => running.has('风机'), soon).toBe(true)
  await shows(page, '风机', '开')
})

it('shows the latest state of a device, whether the device has sent it or the page has loaded it from the back end', async ({ page }) => {
  await signIn(page, 'test4', controls)
  await waitForSignIn(page)
  tell({ type: 'DEVDATA', monid: '02_01', devname: '风机', value: '关' })
  // Changes the back end without sending a reading, so the page can learn of it only by loading
  // the states when the user returns.
  running.add('风机')
  await press(page, '历史处理')
  await sees(page, '操作处理：打开风机')
  await page.goBack()
  await shows(page, '风机', '开')
  // Now the order is reversed: `running` still holds the fan, but the reading is newer than the
  // load and must win.
  tell({ type: 'DEVDATA', monid: '02_01', devname: '风机', value: '关' })
  await shows(page, '风机', '关')
})

it('opens the home screen instead of a greenhouse page, and requests no greenhouse data, if the user\'s menu has no greenhouse', async ({ page }) => {
  const asked: string[] = []
  page.on('request', request => asked.push(request.url()))
  page.on('websocket', socket => asked.push(socket.url()))
  await signIn(page, 'test5', controls)
  await page.waitForURL(/pages\/index/)
  // An empty list proves something only after the page has had time to send its requests.
  await page.waitForLoadState('networkidle')
  expect(asked.filter(url => /\/greenhouse\/|outside\/(?:devices|video)/.test(url))).toEqual([])
})

it('says that the connection to the devices is lost, and sends no commands until the user has reconnected', async ({ page }) => {
  await signIn(page, 'test4', controls)
  await waitForSignIn(page)
  tell('{half')
  await sees(page, '收到无法识别的设备数据')

  dropSockets()
  await sees(page, '设备连接已断开，当前不是实时数据')
  await switchOf(page, '风机').click()
  await sees(page, '设备未连接，指令未发送')
  expect(await switchOf(page, '风机').getAttribute('aria-checked')).toBe('false')

  // When the user comes back to the page, it loads all states from the back end again. There the lamp (补光灯) is off: `waitForSignIn` has
  // only sent the page a reading "开", without switching the lamp on.
  await press(page, '历史处理')
  await sees(page, '操作处理：打开风机')
  await page.goBack()
  await shows(page, '补光灯', '关')

  await press(page, '重新连接')
  await waitForSignIn(page)
  await switchOf(page, '水泵').click()
  // The pump runs from the start, so switching it off empties `running`. A fan command kept from
  // the time without a connection would leave one device in it.
  await expect.poll(() => running.size, soon).toBe(0)
})

it('lists an alarm only once after the connection was lost and restored', async ({ page }) => {
  const alarm = { type: 'DEVDATA', monid: '03', devname: '烟感', value: '9', unitname: '', max: 1, eventlevel: 1 }
  // Each load returns the same alarm, at the start and again after the reconnection.
  await page.route(/getmonitorData/, route => route.fulfill({ json: [alarm] }))
  await signIn(page, 'test4', environment)
  await connected()
  dropSockets()
  await Promise.all([page.waitForResponse(/getmonitorData/), press(page, '重新连接')])
  await connected()
  await sees(page, '预警信息：9>1偏高')
  expect(await text(page, '设备名称:烟感').count()).toBe(1)
})

it('does not switch a device on if the device platform refuses the sign-in', async ({ page }) => {
  platform.options.settings = { devicePassword: 'wrong' }
  await signIn(page, 'test4', controls)
  await sees(page, '设备平台登录失败')
  await switchOf(page, '风机').click()
  await sees(page, '指令未发送')
  await shows(page, '风机', '关')
})

it('says that the data are not live if the device platform does not reply to the sign-in', async ({ page }) => {
  // The socket still opens, but the page's sign-in never leaves the browser, so no reply can come.
  await page.addInitScript('WebSocket.prototype.send = () => {}')
  await page.clock.install()
  await signIn(page, 'test4', environment)
  await sees(page, '适宜：18 - 30°C')
  // Moves the page's clock on instead of waiting, so the time allowed for the reply must not
  // exceed 15 s.
  await page.clock.fastForward(15_000)
  await sees(page, '当前不是实时数据')
})

it('if the back end lists no command for a device, says that the device cannot be switched on', async ({ page }) => {
  // Neither entry offers a way to switch on: 喷灌 has no action after its name, and 补光灯 has only the
  // one for off.
  await page.route(/getControllist/, route => route.fulfill({ json: { code: 200, data: [{ id: 1, name: '喷灌' }, { id: 2, name: '补光灯-关' }] } }))
  await signIn(page, 'test4', controls)
  await waitForSignIn(page)
  await switchOf(page, '喷灌').click()
  await sees(page, '该设备不支持此操作')
  await shows(page, '喷灌', '关')
})

it('plays the video of the chosen camera, moves the camera, saves a picture, and stops the video when the page closes', async ({ page }) => {
  await signIn(page, 'test4', '/pages/greenHouse/videoList/videoList')
  const [stream] = await Promise.all([page.waitForRequest(/\.m3u8/), press(page, '种植区东')])
  // Streams are named by serial number and channel: `G1300002-1` is channel 1 of the device
  // `G1300002`.
  expect(stream.url()).toContain('G1300002-1')
  await plays(page)

  await press(page, '种植区东', 'tab')
  await Promise.all([page.waitForRequest(/G1300002-3\.m3u8/), press(page, '种植区西')])
  await plays(page)
  const [saved] = await Promise.all([page.waitForEvent('download'), press(page, '拍照')])
  await sees(page, '保存图片成功')
  expect(readFileSync(await saved.path()).equals(readFileSync('platform/outside/cameras/G1300002-3.jpg'))).toBe(true)

  // Make the video service refuse the app's token before it has expired: the app must then request a new one.
  tokens.clear()
  await press(page, '大棚入口', 'tab')
  await press(page, '操作')
  const [move] = await Promise.all([page.waitForRequest(/ptz\/start/), press(page, '向左')])
  expect(move.postData()).toMatch(/^accessToken=[^&]+&deviceSerial=G1300001&channelNo=1&direction=2&speed=1$/)
  await expect.poll(() => moves, soon).toEqual(['start G1300001-1 2', 'stop G1300001-1 2'])
  await plays(page)

  // Keeps hold of the element itself, because a locator would no longer find it once the page has
  // closed.
  const video = await top(page).locator('video').elementHandle()
  await page.goBack()
  await connected(0)
  // `readyState` 0 means that the element holds no media data, so the stream has been released.
  await expect.poll(() => video!.evaluate((ended: HTMLVideoElement) => ended.readyState)).toBe(0)
})

it('says why a camera shows no video, and plays the video after a retry', async ({ page }) => {
  moods.set('video', 'refuse')
  await signIn(page, 'test4', controls)
  await top(page).getByText('设备不在线', { exact: true }).waitFor()
  await press(page, '拍照')
  await sees(page, '请求失败:设备不在线')

  // This reply reports success but carries no picture, which the app must treat as a failure.
  await page.route(/capture/, route => route.fulfill({ json: { code: '200', msg: '操作成功' } }))
  await press(page, '拍照')
  await sees(page, '拍照失败')

  moods.clear()
  // With the refusal lifted, the failure moves on to the playlist, whose content is not a valid
  // one.
  await page.route(/\.m3u8/, route => route.fulfill({ body: 'no playlist' }))
  await press(page, '重试')
  await sees(page, '视频播放失败')
  await page.unroute(/\.m3u8/)
  await press(page, '重试')
  await plays(page)
})

it('sends a stop command right after each camera movement on the page "我的设备"', async ({ page }) => {
  const [live] = await Promise.all([page.waitForRequest(/live\/address/), signIn(page, 'test4', '/pages/greenHouse/myVideo/myVideo')])
  expect([...new URLSearchParams(live.postData()!).keys()]).toEqual(['deviceSerial', 'channelNo', 'speed', 'accessToken', 'protocol', 'supportH265'])
  await plays(page)
  await press(page, '停止')
  await expect.poll(() => moves, soon).toEqual(['stop G1300001-1'])
  await press(page, '放大')
  await expect.poll(() => moves.slice(1), soon).toEqual(['start G1300001-1 8', 'stop G1300001-1 8'])
})

it('stops the video when the phone is locked, and starts it anew afterwards', async ({ page }) => {
  const lock = (isLocked: boolean) => page.evaluate((isLocked) => {
    // An own property hides the built-in getter of `document`. It must be `configurable`, or the
    // second call could not redefine it.
    Object.defineProperty(document, 'hidden', { configurable: true, value: isLocked })
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
  }, isLocked)
  await signIn(page, 'test4', '/pages/greenHouse/myVideo/myVideo')
  await plays(page)
  await lock(true)
  await expect.poll(() => top(page).locator('video').evaluate((video: HTMLVideoElement) => video.readyState)).toBe(0)
  await lock(false)
  await plays(page)
})

it('says that the network is too slow if a picture to be saved does not arrive within 30 s', async ({ page }) => {
  await page.clock.install()
  // A handler that never answers keeps the request for the picture pending.
  await page.route(/G1300001-1\.jpg/, () => {})
  await signIn(page, 'test4', '/pages/greenHouse/myVideo/myVideo')
  // The clock may jump only once the request is under way; before that, there is no wait to run
  // out.
  await Promise.all([page.waitForRequest(/G1300001-1\.jpg/), press(page, '拍照')])
  await page.clock.fastForward(30_000)
  await sees(page, '网络太慢，请稍后重试')
})

// Each row gives the setting, the page to open, the text expected there and a pattern for requests
// that must not occur. `/^ws/` matches every WebSocket URL.
it.for([
  ['greenhouseLayerId', environment, '大棚尚未配置', /\/greenhouse\/|outside\/devices/],
  ['deviceSocketUrl', environment, '设备平台尚未配置', /^ws/],
  ['videoHost', controls, '视频服务尚未配置', /api\/lapp/],
  ['recognitionHost', '/pages/cropDiscern/discernImg', '识别服务尚未配置', /outside\/(?:media|recognition)/],
] as const)('sends no requests to a service whose setting %s is empty', async ([key, route, words, unwanted], { page }) => {
  const asked: string[] = []
  page.on('request', request => asked.push(request.url()))
  page.on('websocket', socket => asked.push(socket.url()))
  platform.options.settings = { [key]: '' }
  await signIn(page, 'test4', route)
  await text(page, words).waitFor()
  await page.waitForLoadState('networkidle')
  expect(asked.filter(url => unwanted.test(url))).toEqual([])
})
