/*
 * Takes a crop photo through the whole recognition: choice of crop, upload, recognition,
 * description and the stored record. The tests provoke failures through `moods` or intercepted
 * requests, and some then count the entries in `diseaseRecords` to see whether a step was carried
 * out twice. Failed requests show up as console errors, so the tests use `withUpload`, which
 * tolerates the expected ones.
 */
import type { Page, Route } from 'playwright-core'
import { Buffer } from 'node:buffer'
import { moods } from '@platform/outside/moods'
import { diseaseRecords } from '@platform/outside/pests'
import { expect, givePicture, it, press, sees, signIn, text, top } from '../app'

const choice = '/pages/cropDiscern/selectCrop'
const pick = (page: Page) => () => top(page).getByRole('button', { name: /添加图片/ }).click()

/**
 * Covers the statuses 403, 404, 500 and 504; a console error with another status, such as 502,
 * still fails the test.
 */
const withUpload = it.extend({ allowedErrors: [/status of (?:403|404|50[04])/] })

async function photograph(page: Page, crop: string) {
  await signIn(page, 'test4', choice)
  await press(page, crop)
  await givePicture(page, pick(page))
}

withUpload('shrinks a photo of 12 megapixels, recognises the disease, and opens its description', async ({ page }) => {
  await signIn(page, 'test4', '/pages/cropDiscern/cropDiscern')
  await press(page, '拍照识病')
  await press(page, '苹果')
  const url = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 })
    canvas.getContext('2d')!.fillRect(0, 0, 2000, 3000)
    return canvas.toDataURL('image/jpeg')
  })
  // The part after the comma of a data URL is the Base64 content.
  await givePicture(page, pick(page), { name: 'IMG.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(url.split(',')[1]!, 'base64') })
  const disease = top(page).getByRole('button', { name: /苹果苦痘病/ })
  await disease.getByText('相似度92.46%').waitFor()
  const photo = top(page).getByAltText('作物照片')
  // 4000 pixels become 1600, a factor of 0.4. The poll is needed because `naturalWidth` is 0 until
  // the picture has loaded.
  await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(1600)
  expect(diseaseRecords.all).toMatchObject([{ diseaseName: '苹果苦痘病', similarity: 92.46, image: await photo.getAttribute('src') }])

  await disease.click()
  await sees(page, '发病特征', '果实缺钙')
  await page.goBack()
  await givePicture(page, '重新选择')
  // The second photo needs its own address: two records with the same image would leave the set at
  // 1.
  await expect.poll(() => new Set(diseaseRecords.all.map(record => record.image)).size).toBe(2)
  expect(await photo.count()).toBe(1)
})

withUpload.for([
  ['柑橘', ['柑橘黄龙病', '相似度81.2%', '暂无该病害资料']],
  ['杂草', ['识别不到杂草']],
  ['虫体', ['该类别暂时无法识别']],
] as const)('does not call the crop %s healthy unless the service says so', async ([crop, words], { page }) => {
  await photograph(page, crop)
  await sees(page, ...words)
  expect(await text(page, '无病虫害').count()).toBe(0)
})

withUpload('calls a crop healthy when the service says so', async ({ page }) => {
  await page.route(/senseApi/, route => route.fulfill({ json: { status: 1, content: { result: '苹果健康', score: 97 } } }))
  await photograph(page, '苹果')
  await sees(page, '此作物无病虫害')
})

withUpload('on a retry, repeats only the step of the recognition that failed, with the same photo', async ({ page }) => {
  // Sets both failures at once, so that removing one uncovers the next.
  moods.set('recognition', 'absent').set('diseases', 'refuse')
  await photograph(page, '小麦')
  await sees(page, '识别失败，请重试')
  moods.delete('recognition')
  await page.route(/senseApi/, route => route.fulfill({ status: 403, json: { msg: '今日识别次数已用完' } }), { times: 1 })
  await press(page, '重试')
  await sees(page, '今日识别次数已用完')
  await press(page, '重试')
  await sees(page, '小麦条锈病', '识别记录保存失败')
  moods.clear()
  await press(page, '重试')
  await sees(page, '在各产区都有发生')
  // Three retries later there is one record, so no retry has stored the disease again.
  expect(diseaseRecords.all).toHaveLength(1)
})

withUpload('stores a recognised disease only once although the reply is lost', async ({ page }) => {
  const loseReply = async (route: Route) => {
    // Carries the request out at the service and drops the reply, so the record exists although
    // the app sees a 504.
    await route.fetch()
    await route.fulfill({ status: 504 })
  }
  await page.route(/diseaseRecord\/add/, loseReply, { times: 1 })
  await page.route(/diseaseInformation\/list/, loseReply, { times: 1 })
  await photograph(page, '小麦')
  await press(page, '重试')
  await sees(page, '在各产区都有发生')
  expect(diseaseRecords.all).toHaveLength(1)
})

withUpload('uploads only pictures, and retries a refused upload once after a new sign-in to the upload service', async ({ page }) => {
  const sent: string[] = []
  page.on('request', request => request.url().includes('/outside/media/') && sent.push(request.url().split('/').at(-1)!))
  moods.set('upload', 'refuse')
  await signIn(page, 'test4', choice)
  await press(page, '水稻')
  await givePicture(page, pick(page), { name: 'notes.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('no picture') })
  await sees(page, '无法读取这张图片')
  await givePicture(page, pick(page))
  await sees(page, '上传失败，请重试')
  // The unreadable file causes no request at all. The refused upload is tried again once, after a
  // second login, and then given up.
  expect(sent).toEqual(['login', 'upload', 'login', 'upload'])

  moods.clear()
  await givePicture(page, pick(page))
  await sees(page, '稻瘟病')
})
