/*
 * Takes pictures along the whole path of a form: chosen in the file dialog, cropped one after
 * another, uploaded and shown as stored. Most files are drawn on a canvas in the page, so their
 * sizes and colours are known. Failures are caused by intercepting the upload request, by going
 * back during it, or by reloading while the file dialog is open, which imitates a phone that ends
 * the app. The last test leaves pictures aside and checks the colours of the login page under
 * forced darkening.
 */
import type { Page } from 'playwright-core'
import { Buffer } from 'node:buffer'
import { choose, expect, field, fill, givePicture, it, platform, press, sees, signIn, text, top } from '../app'

const form = '/pages/government/villageManage/taskManage/taskLog/addProgress'

/**
 * A 12-megapixel photo as taken by a phone held upright: it is stored sideways, with an EXIF tag for its orientation. Shown upright, its
 * upper half is red.
 */
async function photograph(page: Page) {
  const url = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 })
    const context = canvas.getContext('2d')!
    context.fillStyle = 'blue'
    context.fillRect(0, 0, 4000, 3000)
    context.fillStyle = 'red'
    // This is the left half of the picture as stored; it becomes the upper half once the
    // orientation tag is applied.
    context.fillRect(0, 0, 2000, 3000)
    return canvas.toDataURL('image/jpeg', 0.8)
  })
  const jpeg = Buffer.from(url.split(',')[1]!, 'base64')
  const orientation = Buffer.from('ffe1002245786966000049492a0008000000010012010300010000000600000000000000', 'hex')
  // A JPEG file begins with a marker of two bytes, and the EXIF segment belongs right after it, so
  // the tag is inserted there.
  return { name: 'IMG_1.jpg', mimeType: 'image/jpeg', buffer: Buffer.concat([jpeg.subarray(0, 2), orientation, jpeg.subarray(2)]) }
}

/** An empty picture with this width and height. */
async function screenshot(page: Page, [width, height]: readonly [number, number]) {
  const url = await page.evaluate(size => Object.assign(document.createElement('canvas'), size).toDataURL('image/png'), { width, height })
  return { name: 'Screenshot_1.png', mimeType: 'image/png', buffer: Buffer.from(url.split(',')[1]!, 'base64') }
}

async function crop(page: Page) {
  await page.locator('.cropper img').last().waitFor()
  await press(page, '确定')
}

const stored = (page: Page) => page.getByRole('button', { name: '查看图片' })

it('crops a photo, uploads it upright, shows it and removes it', async ({ page }) => {
  await signIn(page, 'test3', form)
  // Disable `aspect-ratio`, which the oldest supported phones do not have.
  await page.addStyleTag({ content: '* { aspect-ratio: auto !important }' })
  await givePicture(page, '添加图片', await photograph(page))
  await crop(page)
  await stored(page).waitFor()

  const picture = await stored(page).locator('img').getAttribute('src')
  const { shape, colours } = await page.evaluate(async (src) => {
    const bitmap = await createImageBitmap(await (await fetch(src)).blob())
    const canvas = Object.assign(document.createElement('canvas'), { width: bitmap.width, height: bitmap.height })
    const context = canvas.getContext('2d')!
    context.drawImage(bitmap, 0, 0)
    // Samples the middle column at 2% and 98% of the height. In a picture of 900 × 600 these are
    // the rows 12 and 588, far from the border between the colours.
    const colours = [0.02, 0.98].map(part => [...context.getImageData(bitmap.width / 2, bitmap.height * part, 1, 1).data.slice(0, 3)])
    return { shape: [bitmap.width, bitmap.height], colours }
  }, picture!)
  // The picture has the proportions of the crop frame.
  expect(shape).toEqual([900, 600])
  // JPEG compression changes colours slightly, so the test asks for strong red above and strong
  // blue below instead of exact values.
  expect(colours[0]![0]).toBeGreaterThan(200)
  expect(colours[1]![2]).toBeGreaterThan(200)

  await press(page, '删除图片')
  await stored(page).waitFor({ state: 'detached' })
})

it('keeps the other pictures when an upload fails, and retries it without asking for the file again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/uploadcloud|ERR_|网络|store-pictures/)
  await signIn(page, 'test3', form)
  await givePicture(page, '添加图片', await photograph(page))
  await crop(page)
  await stored(page).waitFor()

  // Playwright drops this route after one use: the next upload fails, and the retry gets through.
  await page.route('**/uploadcloud.jhtml', route => route.abort(), { times: 1 })
  await givePicture(page, '添加图片', await photograph(page))
  await crop(page)
  await page.getByText('图片没有上传成功').waitFor()
  expect(await stored(page).count()).toBe(1)
  await press(page, '重新上传')
  await expect.poll(() => stored(page).count()).toBe(2)
})

it('keeps the pictures in the order in which they were chosen if the second upload fails and is retried', async ({ page, allowedErrors }) => {
  allowedErrors.push(/uploadcloud|ERR_|网络|store-pictures/)
  await signIn(page, 'test3', form)
  /** The ids in the order of the uploads. */
  const uploaded: string[] = []
  await page.route('**/uploadcloud.jhtml', async (route) => {
    // `push` returns the new length, so 2 marks the second request. Its entry stays in the list
    // although it never gets an id, and the later uploads thus keep their numbers.
    const isSecond = uploaded.push('') === 2
    if (isSecond)
      return route.abort()
    const response = await route.fetch()
    uploaded[uploaded.length - 1] = (await response.json()).anyfileTempPathName
    await route.fulfill({ response })
  })
  await givePicture(page, '添加图片', await Promise.all([1, 2, 3].map(() => screenshot(page, [900, 600]))))
  for (const at of [1, 2, 3]) {
    await sees(page, `第 ${at} 张，共 3 张`)
    await crop(page)
  }
  await press(page, '重新上传')
  await expect.poll(() => stored(page).count()).toBe(3)
  // Each address is turned into the index of its upload. Index 1 is the aborted one and index 3
  // its retry, so pictures in the chosen order give 0, 3, 2. `id &&` passes over an entry without
  // an id.
  const shown = await stored(page).locator('img').evaluateAll(images => images.map(image => (image as HTMLImageElement).src))
  // The fourth upload is the retry of the second picture.
  expect(shown.map(src => uploaded.findIndex(id => id && src.includes(id)))).toEqual([0, 3, 2])
})

it('cancels an upload with the back key, and keeps the form open', async ({ page }) => {
  // Opens another page first, because the last step back in this test needs an entry before the
  // form.
  await signIn(page, 'test3', '/pages/user/user')
  await page.getByText('关于我们').waitFor()
  await page.goto(`/#${form}`)
  await page.getByText('添加图片').waitFor()
  const address = page.url()
  // This handler never answers, so the upload stays in progress until it is cancelled.
  await page.route('**/uploadcloud.jhtml', () => {})
  await givePicture(page, '添加图片', await photograph(page))
  await crop(page)
  await page.getByText('图片上传中').waitFor()
  await page.goBack()
  await page.getByText('已取消上传').waitFor()
  expect([page.url(), await page.getByText('图片上传中').count(), await stored(page).count()]).toEqual([address, 0, 0])
  // Nothing is in progress any more, so the same key now leaves the form.
  await page.goBack()
  await expect.poll(() => page.url()).not.toBe(address)
})

it('shows an error for a file that the browser cannot show', async ({ page }) => {
  await signIn(page, 'test3', form)
  await givePicture(page, '添加图片', { name: 'IMG_1.heic', mimeType: 'image/heic', buffer: Buffer.from('unknown format') })
  await sees(page, '请重新选择图片', '手机打不开“IMG_1.heic”，请重新拍照或选择其他图片')
})

it('keeps a long screenshot legible, within the size that iPhones can draw', async ({ page }) => {
  await signIn(page, 'test3', form)
  // The first two pictures end up 800 wide: 15000 × 800 / 1080 ≈ 11111. At that width the third
  // would be 26667 high and have over 21 million pixels, so it shrinks further, to 693 × 23094,
  // about 16 million.
  for (const [size, shrunk] of [[[1080, 15000], [800, 11111]], [[2000, 14000], [800, 5600]], [[900, 30000], [693, 23094]]] as const) {
    await givePicture(page, '添加图片', await screenshot(page, size))
    const image = page.locator('.cropper img')
    await image.waitFor()
    expect(await image.evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])).toEqual(shrunk)
    await press(page, '取消')
    // The old cropper must be gone before the next round, whose `waitFor` would otherwise find the
    // previous picture.
    await image.waitFor({ state: 'detached' })
  }
})

it('if the phone ends the app while the user takes a photo, restores the typed texts, except identity numbers, and asks the user to check the rest', async ({ page }) => {
  await signIn(page, 'test3', form)
  const title = field(page, '标题节点')
  const message = '手机在选择图片时关闭了本应用，请重新核对证件号码、选项、日期和图片'
  for (const [typed, restored] of [['', ''], ['修水渠', '修水渠'], ['11010119900307851X', '']] as const) {
    await title.fill(typed)
    // Waits for the file dialog from before the tap, and leaves it unanswered: the reload then
    // comes while a picture is still being chosen.
    await Promise.all([page.waitForEvent('filechooser'), press(page, '添加图片')])
    // The identity number must not even reach the storage. The search leaves out its final letter,
    // so it would also find the number with that letter changed or missing.
    expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('11010119900307851')
    await page.reload()
    await title.waitFor()
    expect(await title.inputValue()).toBe(restored)
    await sees(page, message)
  }

  // The opposite case: once a picture has arrived in the app, a reload is an ordinary one, which
  // restores no text and shows no message.
  await title.fill('修水渠')
  await givePicture(page)
  await page.locator('.cropper img').waitFor()
  await page.reload()
  await title.waitFor()
  expect([await title.inputValue(), await text(page, message).count()]).toEqual(['', 0])
})

it('does not restore the user\'s own identity number beside the name of a relative, whom they were reporting when the phone ended the app', async ({ page }) => {
  await signIn(page, 'test4', '/pages/epidemic/vaccination/vaccinationReport')
  const person = ['姓名', '身份证号', '手机号码'].map(name => field(page, name))
  const readPerson = () => Promise.all(person.map(field => field.inputValue()))
  // Waits until the form has filled in the user's own details, which could otherwise overwrite
  // what is typed next.
  await expect.poll(readPerson).not.toContain('')
  await fill(page, { 姓名: '张小芳', 身份证号: '11010119900307851X', 手机号码: '' })
  await choose(page, '是否已接种新型冠状疫苗', '是')
  await Promise.all([page.waitForEvent('filechooser'), press(page, '添加图片')])
  await page.reload()
  // The form fills in the user's own number on a normal visit. After the restart it must leave
  // that field empty, since the restored name belongs to someone else.
  await expect.poll(readPerson).toEqual(['张小芳', '', ''])
})

it('returns to the form if Android has ended the app while the user takes a photo, and restores their correction of a number that the form fills in', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const release = '/packages/tavlo-xccs-app/pages/ruralMarket/release/release'
  // An init script runs before the page's own scripts at every navigation, so the app still takes
  // itself for the Android package after reloading.
  await page.addInitScript(() => Object.assign(window, {
    Capacitor: { getPlatform: () => 'android', isNativePlatform: () => true },
    CapacitorCustomPlatform: { name: 'android' },
  }))
  await signIn(page, 'test4')
  await sees(page, '我的')
  await page.goto(`/#${release}`)
  const phone = field(page, '联系电话')
  await expect.poll(() => phone.inputValue()).not.toBe('')
  await phone.fill('13800138000')
  await Promise.all([page.waitForEvent('filechooser'), top(page).getByRole('button', { name: '添加图片' }).first().click()])

  // Android's package always starts at the home page. If that page fails to open a second time, the app reloads.
  platform.options.isDown = () => true
  await page.goto('/')
  await Promise.all([page.waitForRequest(request => request.isNavigationRequest()), press(page, '重试')])
  // The server answers again only after the reload has begun, so it is the reloaded app that has
  // to find its way back to the form.
  platform.options.isDown = () => false
  // The typed number must win over the one that the form fills in by itself.
  await expect.poll(() => phone.inputValue()).toBe('13800138000')
  await page.goBack()
  await sees(page, '我的')
  expect(page.url()).toMatch(/#\/pages\/index$/)
})

it('keeps its colours on a phone that darkens web pages by itself: a signature would be black on black', async ({ page }) => {
  await page.emulateMedia({ colorScheme: 'dark' })
  const phone = await page.context().newCDPSession(page)
  // `emulateMedia` merely reports a dark colour scheme; the darkening itself is switched on
  // through Chromium's debugging protocol.
  await phone.send('Emulation.setAutoDarkModeOverride', { enabled: true })
  await page.goto('/#/packages/tavlo-oauth-app/views/login/login')
  await sees(page, '密码登录')
  // Forced darkening happens during painting and does not show in computed styles, so the test
  // examines a pixel of a screenshot, near the corner.
  const screenshot = (await page.screenshot()).toString('base64')
  const colour = await page.evaluate(async (screenshot) => {
    const picture = await createImageBitmap(new Blob([Uint8Array.from(atob(screenshot), sign => sign.charCodeAt(0))]))
    const canvas = document.createElement('canvas').getContext('2d')!
    canvas.drawImage(picture, 0, 0)
    return [...canvas.getImageData(2, 2, 1, 1).data]
  }, screenshot)
  expect(colour).toEqual([255, 255, 255, 255])
})
