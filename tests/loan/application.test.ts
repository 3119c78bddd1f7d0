/*
 * Drives the loan application pages in a browser and compares what they show with what the test
 * platform stored or last received. Tests sign in by account name or with the phone of a seeded
 * application, set up faults, fixed answers or delayed requests, and then work the forms as a user
 * would. Such a setup must come before the tap that sends the request it concerns. Lookups like
 * `assets.where(...)` are often built first and read through `all` after the actions, so one
 * lookup serves for the state before and after a save.
 */
import type { Page, Route } from 'playwright-core'
import { Buffer } from 'node:buffer'
import { asset } from '@codes/xyloan'
import { accountOf } from '@platform/users'
import { itemsOf } from '@platform/xyloan/access'
import { filesOf } from '@platform/xyloan/files'
import { subjectOf } from '@platform/xyloan/records'
import { assets, counterGuarantees, operatingData } from '@platform/xyloan/sections'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { choose, expect, field, fill, givePicture, hold, it, loseConnection, platform, press, sees, signIn, text, top } from '../app'
import { watchRequests } from '../visits'
import { answer, apply, fillApplication, fillCollateral, handIn, loanPages, openOverview, seesProgress, startApplication, tapRow } from './applicant'

/**
 * The exact match keeps a picture category from also matching a longer label that contains its
 * name.
 */
const slot = (page: Page, name: string) => top(page).getByRole('group', { name, exact: true })
/**
 * Counts the view buttons of a category, one for a shown picture. `count()` does not wait, so a
 * caller must poll it while an upload is still running.
 */
const picturesIn = (page: Page, name: string) => slot(page, name).getByRole('button', { name: '查看图片' }).count()
/**
 * Matches part of the name, so `车辆1` would also match `车辆10`. The tests here stay at four entries
 * or fewer.
 */
const entry = (page: Page, name: string) => top(page).getByRole('region', { name })

/**
 * Returns once a text of the overview shows, so a caller can read the stored records straight
 * afterwards. A form that stays open, for example because of a missing field, makes the wait fail.
 */
async function save(page: Page) {
  await press(page, '提交')
  await sees(page, '提额锦囊')
}

/** Delays the next call of this method. It reaches the platform when the test calls the returned function. */
async function holdBack(page: Page, method: string) {
  // The executor of a promise runs at once, so `deliver` is assigned before the function returns.
  // The `!` tells the compiler so.
  let deliver!: () => void
  const isDelivered = new Promise<void>(resolve => deliver = resolve)
  // The route must be in place before the tap that sends the request, so callers await this
  // function first. With `times: 1`, a later save with the same method goes straight through.
  await page.route(`**/${method}`, route => isDelivered.then(() => route.continue()), { times: 1 })
  return deliver
}

it('lets a villager fill in a loan application and submit it for review', async ({ page }) => {
  await signIn(page, 'test4')
  await press(page, '担保贷款')
  await press(page, '我要贷款')
  await press(page, '我符合条件，立即申请')
  // The form takes amounts in 万 (10,000). 344.01 is just above the limit of 344 and must be
  // refused.
  await fillApplication(page, { amount: '344.01' })
  // Being married makes the identity number of the spouse a required field. One submit must report
  // both this and the amount.
  await choose(page, '婚姻状况', '已婚')
  await press(page, '提交')
  await sees(page, '最多344万', '请输入配偶身份证号')

  // 0.57 × 10000 gives 5699.999999999999 in floating point. The platform must still receive
  // exactly 5700.
  await fill(page, { 申请金额: '0.57' })
  // A divorced applicant needs no spouse data, so the missing consent to the contract is what
  // still stops the form.
  await choose(page, '婚姻状况', '离异')
  await press(page, '提交')
  await page.getByRole('alert').getByText('请阅读并同意贷款合同').waitFor()
  await press(page, '我已阅读并同意', 'checkbox')
  await save(page)
  expect(platform.lastRequest(xyloanExtraService, 'saveItemBaseInfo')).toMatchObject({
    xyItem: { applyAmount: { value: '5700' }, loanUseId: '02', loanUse: '资金周转', lifeTime: 12, haveLoan: '是' },
    xySubject: { actualBusinessAddress: 'Harlu省-Mirran市-Wenlo县', peopleHaveBusinessLicense: false },
  })
  // The first limit is 20% of the amount: 5700 × 0.2 = 1140.
  await sees(page, '1,140.00', '20%')

  await tapRow(page, '惠农情况')
  await answer(page, '是否获得惠农财政补贴', '是')
  await save(page)
  // The completed subsidy section raises the share from 20% to 30%.
  await sees(page, '30%')
  await top(page).getByRole('button', { name: /惠农情况 编辑/ }).waitFor()
  // The two saved forms are no longer in the browser history.
  await page.goBack()
  await sees(page, '我符合条件，立即申请')

  await handIn(page)
  await seesProgress(page, '申请中')
  await openOverview(page)
  await tapRow(page, '基础信息')
  await sees(page, '王春生', '农信社')
  // A submitted application is read-only: no text field and no button to submit or add a picture.
  // `count()` does not wait, so the check above for the applicant's data has to come first, or an
  // empty page would pass.
  expect(await top(page).getByRole('textbox').or(top(page).getByRole('button', { name: /提交|添加图片/ })).count()).toBe(0)

  // While this application is open, a new one must be refused, and the user ends up on a page with
  // the guide button.
  await startApplication(page)
  await sees(page, '您有未结束的贷款，请解保后再次申请!')
  await top(page).getByRole('button', { name: '办事指南' }).waitFor()
})

it('stores each form of an application only once, and submits the application only once, although the replies are lost', async ({ page, allowedErrors }) => {
  // Lists the errors that the lost replies and failed reads below are expected to cause.
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, 'test4')
  await startApplication(page)
  await fillApplication(page)
  await press(page, '我已阅读并同意', 'checkbox')
  // The platform stores the form but its reply does not arrive. `save` still expects the overview,
  // so the app has to find out by itself that the form was stored.
  platform.trouble('saveItemBaseInfo', 'lost')
  await save(page)
  // A blind second request would have created a second application, which would land in `others`.
  const [item, ...others] = itemsOf(accountOf('test4'))
  expect(others).toEqual([])

  await tapRow(page, '房产信息')
  await fill(page, { 商品房面积: '100.0', 市场估计: '35.50', 详细地址: '村东' })
  await choose(page, '地址', 'Wenlo县')
  platform.trouble('saveSubjectAsset', 'lost')
  // The last argument is the number of calls that fail. With two failed reads the app cannot
  // confirm that the house was stored, so it shows a message that the user has to dismiss.
  platform.trouble('findSubjectAssetFileList', 14, 2)
  await press(page, '提交')
  await press(page, '我知道了')
  // The house is already stored with 35.50 when the user changes it. The next save must replace
  // that record, not add another.
  await fill(page, { 市场估计: '40' })
  await save(page)
  // `toMatchObject` also compares the length of an array, so a duplicate house fails here. The 40
  // typed in 万 is stored as 400000.
  expect(assets.where({ subjectId: subjectOf(item!).subjectId }).all).toMatchObject([{ marketVal: { value: '400000' } }])

  await tapRow(page, '惠农情况')
  platform.trouble('saveXySubjectManage', 'lost')
  // Let the credit limit on the overview fail to load. The user must still be able to submit the application.
  platform.trouble('getLimitAssess', 14, 9)
  await save(page)
  expect(operatingData.where({ subjectId: subjectOf(item!).subjectId }).all).toMatchObject([{ haveSupportAgricultureSubsidy: false }])

  // Handing in twice would be refused or repeated, so after the lost reply the app must still
  // arrive at the success message.
  platform.trouble('examineStart', 'lost')
  await press(page, '马上借')
  await press(page, '确定')
  await sees(page, '信息已提交')
  // `item` was taken from the store before the application was handed in, so this check relies on
  // the platform changing that same object.
  expect(item!.itemState).toBe('00')
})

it('opens the overview after saving a new application, even if the reply contains only the applicant\'s data', async ({ page }) => {
  // The phone already has a draft. The answers below hide it until the form is saved, as otherwise
  // the app would lead the user to the draft instead of a new form.
  const { item, phone } = seeded('draft')
  const xySubject = subjectOf(item)
  let xyItem: typeof item | undefined
  platform.answer(xyloanExtraService, {
    getRuntimeItem: () => ({ xyItem, xySubject }),
    saveItemBaseInfo() {
      // From here on `getRuntimeItem` reports the application, while the reply to the save itself
      // leaves `xyItem` out.
      xyItem = item
      return { xySubject }
    },
  })
  await signIn(page, phone)
  await startApplication(page)
  await fillApplication(page)
  await press(page, '我已阅读并同意', 'checkbox')
  await save(page)
})

it('does not say that the user already has an application if they leave the form while it is loading', async ({ page }) => {
  await signIn(page, seeded('sentBack').phone)
  // Keeps the answer pending until `release` is called, so the user can leave while the form still
  // shows that it is loading.
  const release = await hold(page, 'getRuntimeItem')
  await startApplication(page)
  await sees(page, '加载中')
  // Start waiting before the release, or the response could arrive unnoticed.
  const answered = page.waitForResponse('**/getRuntimeItem')
  await press(page, '返回')
  release()
  // Wait for the complete body. The missing notice checked below proves something only if the late
  // answer has really reached the browser.
  await (await answered).finished()
  await press(page, '返回')
  await sees(page, '返回首页')
  expect(await text(page, '您有一份尚未提交或被驳回的申请').count()).toBe(0)
})

it('refuses a second application if the user began it while the first was being saved', async ({ page }) => {
  await signIn(page, 'test4')
  await startApplication(page)
  await fillApplication(page)
  await press(page, '我已阅读并同意', 'checkbox')
  // The first save stays on its way while the user goes back and opens a second form. At that
  // moment the platform knows of no application, so the second form opens normally.
  const deliver = await holdBack(page, 'saveItemBaseInfo')
  await press(page, '提交')
  await press(page, '返回')
  await press(page, '我符合条件，立即申请')
  await fill(page, { 申请金额: '20' })
  // Now the first application gets stored. The second form is already open and partly filled in,
  // and must give way to the notice.
  deliver()
  await sees(page, '您有一份尚未提交或被驳回的申请', '暂时不能申请新的贷款')
})

it('leads a user whose application was sent back to that application instead of a new one, and lets them submit it again', async ({ page }) => {
  const { item, phone } = seeded('sentBack')
  // Some services write 330000 as "3.3E+5".
  platform.answer(xyloanExtraService, { getLimitAssess: () => '3.3E+5' })
  await signIn(page, phone)
  await seesProgress(page, '审批驳回')
  await sees(page, '申请被驳回。请在“我的贷款—补充资料”中修改后再次点击“马上借”。')
  await startApplication(page)
  // The notice appears on the overview of the existing application, and the limit written with an
  // exponent must be shown as a normal amount.
  await sees(page, '您有一份尚未提交或被驳回的申请，请修改后点击“马上借”', '提额锦囊', '330,000.00')
  await press(page, '马上借')
  await press(page, '确定')
  await sees(page, '信息已提交')
  expect(item.itemState).toBe('00')
})

it('if the phone ends the app while the user takes a photo, restores the texts of each house, although two stored ones have the same size', async ({ page }) => {
  const { item, phone } = seeded('sentBack')
  const houses = assets.where({ subjectId: subjectOf(item).subjectId, assetType: asset.house })
  // The copy differs from the stored house in its id alone, so the app cannot tell the two apart
  // by their size when it restores the texts.
  assets.add({ ...houses.all[0]!, assetId: { value: 'another' } })
  await signIn(page, phone)
  await openOverview(page)
  await tapRow(page, '房产信息')
  // Builds the locator anew at each call, so the same helper works before and after the reload.
  const area = (house: string) => entry(page, house).getByRole('textbox', { name: '商品房面积' })
  const stored = await area('房产1').inputValue()
  await press(page, '添加更多不动产')
  await area('房产2').fill('88')
  await area('房产3').fill('77')
  // Start listening before the click, because the chooser event comes during it. The reload that
  // follows plays the part of the phone ending the app behind the camera.
  await Promise.all([page.waitForEvent('filechooser'), entry(page, '房产3').getByRole('button', { name: '添加图片' }).click()])
  await page.reload()
  // The third house was not stored on the platform, so the test adds it again before it expects
  // its text back.
  await press(page, '添加更多不动产')
  // House 1 was not edited and must show its stored size. Its twin, house 2, must show 88: a
  // mix-up between the two would swap these values.
  expect([await area('房产1').inputValue(), await area('房产2').inputValue(), await area('房产3').inputValue()]).toEqual([stored, '88', '77'])
})

it('shows the button that deploys the loan workflow only to administrators', async ({ phoneOf }) => {
  const [administrator, villager] = [await phoneOf('系统管理员', `${loanPages}/index/index`), await phoneOf('test4', `${loanPages}/index/index`)]
  await sees(administrator, '流程部署')
  // Wait until the villager's page has content. On a page that is still empty, the count of 0
  // below would prove nothing.
  await sees(villager, '返回首页')
  expect(await text(villager, '流程部署').count()).toBe(0)
})

it('opens the service agreement as a PDF', async ({ page }) => {
  await signIn(page, 'test4')
  await startApplication(page)
  // Listens on the whole browser context, so the request is found even if the PDF opens in another
  // tab. The wait starts together with the tap so as not to miss it.
  const [request] = await Promise.all([page.context().waitForEvent('request', { predicate: request => request.url().endsWith('.pdf') }), press(page, '《担保贷款服务协议》')])
  // Fetches the document again to read its content. A PDF begins with the bytes `%PDF-`, and
  // latin1 turns each of these five bytes into one character.
  expect((await (await page.request.get(request.url())).body()).toString('latin1', 0, 5)).toBe('%PDF-')
})

it('keeps each picture in its category, also if an upload fails, and after a second save', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|网络/)
  await signIn(page, 'test4')
  await apply(page)
  await tapRow(page, '基础信息')
  await givePicture(page, () => slot(page, '未婚证明').getByRole('button', { name: '添加图片' }).click())
  // The upload takes a while after the file is chosen, so poll for the picture.
  await expect.poll(() => picturesIn(page, '未婚证明')).toBe(1)

  const held: Route[] = []
  // Keeps upload requests unanswered in `held`, so that the test decides the outcome of each one
  // in turn.
  await page.route('**/uploadcloud.jhtml', route => void held.push(route))
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), slot(page, '户口本').getByRole('button', { name: '添加图片' }).click()])
  // A screenshot is a genuine PNG, so it can serve as the content of all three files.
  const buffer = Buffer.from(await page.screenshot())
  await chooser.setFiles(['a', 'b', 'c'].map(name => ({ name: `${name}.png`, mimeType: 'image/png', buffer })))
  for (const [at, number] of ['1/3', '2/3', '3/3'].entries()) {
    await sees(page, `图片上传中 ${number}`)
    // The next upload may start only after the previous one has ended. In the first round one
    // request is held, in the second two, and in the third three.
    await expect.poll(() => held.length).toBe(at + 1)
    // Lets the first and third upload through and breaks off the second, so `a` and `c` remain and
    // `b` is missing.
    await (at === 1 ? held[at]!.abort() : held[at]!.continue())
  }
  // Gives up the failed picture. The two that arrived must stay in the form.
  await press(page, '放弃')
  await save(page)

  // A function, because the stored files are read once after each of the two saves.
  const stored = () => filesOf(itemsOf(accountOf('test4'))[0]!.itemId).listList.map(file => [file.fileCategory, file.fileId!.value])
  const first = stored()
  // One picture in the first category and two in the other. A picture that slipped into the wrong
  // category would change this list.
  expect(first.map(([category]) => category)).toEqual(['IFTC_00_IFTC_04', 'IFTC_00_IFTC_01', 'IFTC_00_IFTC_01'])
  await tapRow(page, '基础信息')
  // A double tap must delete one picture. Once the first is gone, the next one moves into its
  // place, where the second tap could hit it.
  await slot(page, '户口本').getByRole('button', { name: '删除图片' }).first().dblclick()
  await save(page)
  // `first[1]`, the picture `a`, is gone, and the others keep their ids, so the second save did
  // not store them anew.
  expect(stored()).toEqual([first[0], first[2]])
  expect(platform.lastRequest(xyloanExtraService, 'saveItemBaseInfo')!.files!.listList.map(file => file.fileId!.value)).toEqual([first[0]![1], first[2]![1]])
})

it('shows which of four cars lacks a number plate, and saves none of them until the user fills it in', async ({ page }) => {
  const { item, phone } = seeded('draft')
  // Needs no filter by type, because the draft has no assets yet, as the empty list checked below
  // confirms.
  const cars = assets.where({ subjectId: subjectOf(item).subjectId })
  await signIn(page, phone, `${loanPages}/application/car`)
  for (const number of [1, 2, 3, 4]) {
    // The form opens with one empty car, so the button is needed from the second car on.
    if (number > 1)
      await press(page, '添加更多车辆')
    for (const [name, value] of Object.entries({ 车型: `货车${number}`, 车牌号: number === 3 ? '' : `A000${number}`, 市场估价: '12.3456' }))
      await entry(page, `车辆${number}`).getByRole('textbox', { name }).fill(value)
  }
  await press(page, '提交')
  await entry(page, '车辆3').getByText('请输入车牌号').waitFor()
  // One error for four cars, and nothing stored: the form is checked as a whole before any car is
  // sent.
  expect([await text(page, '请输入车牌号').count(), cars.all]).toEqual([1, []])
  // The first car has no delete button, even if there are others.
  expect(await entry(page, '车辆1').getByRole('button', { name: '删除' }).count()).toBe(0)

  // The error must stay with its car when another car is deleted.
  await entry(page, '车辆2').getByRole('button', { name: '删除' }).click()
  // Cars are numbered by position. With the second one gone, the third becomes `车辆2` and must
  // bring its error along.
  await entry(page, '车辆2').getByText('请输入车牌号').waitFor()
  await entry(page, '车辆2').getByRole('textbox', { name: '车牌号' }).fill('A0003')
  await save(page)
  // The prices were typed in 万 with four decimals: 12.3456 becomes exactly 123456. The deleted car
  // is missing and the others keep their order.
  expect(cars.all.map(car => `${car.carType} ${car.marketVal!.value}`)).toEqual(['货车1 123456', '货车3 123456', '货车4 123456'])
})

it('does not restore a car that the user removes after a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const { item, phone } = seeded('draft')
  await signIn(page, phone, `${loanPages}/application/car`)
  await press(page, '添加更多车辆')
  for (const number of [1, 2]) {
    for (const [name, value] of Object.entries({ 车型: `货车${number}`, 车牌号: `A000${number}`, 市场估价: '12' }))
      await entry(page, `车辆${number}`).getByRole('textbox', { name }).fill(value)
  }
  // Both cars get stored, but the app does not learn of it from the reply.
  platform.trouble('saveSubjectAsset', 'lost')
  // Let three reads of the cars fail: the app looks twice whether both cars were stored, and then reloads the form. So the form is still
  // stale when the user removes a car.
  platform.trouble('findSubjectAssetFileList', 14, 3)
  await press(page, '提交')
  await press(page, '我知道了')
  await entry(page, '车辆2').getByRole('button', { name: '删除' }).click()
  // The second save must also remove car 2 from the platform, not just leave it out of the form.
  await save(page)
  expect(assets.where({ subjectId: subjectOf(item).subjectId }).all.map(car => car.carType)).toEqual(['货车1'])
})

it('tells the user that the service has kept a house which they have removed', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const { item, phone } = seeded('sentBack')
  const [house] = assets.where({ subjectId: subjectOf(item).subjectId, assetType: asset.house }).all
  assets.add({ ...house!, assetId: { value: 'another' } })
  // The service replies as if it had saved, but changes nothing, so the removed house remains
  // stored.
  platform.answer(xyloanExtraService, { saveSubjectAsset: () => ({}) })
  await signIn(page, phone, `${loanPages}/application/addCredit`)
  // In the first round the app can read the houses after saving and notices the one that was kept.
  // In the second round that read fails, so it can report no more than the successful save.
  for (const canRead of [true, false]) {
    await tapRow(page, '房产信息')
    await entry(page, '房产2').getByRole('button', { name: /删除$/ }).click()
    if (!canRead)
      platform.trouble('findSubjectAssetFileList', 14)
    await press(page, '提交')
    await sees(page, canRead ? '已保存，但删除的房产仍在资料中' : '提交成功', '提额锦囊')
  }
})

it('fills in farm assets from the land register, and requires the size of the leased land if its remaining years are given', async ({ page }) => {
  // The draft has no farm assets of its own, so the form takes size and years from the register.
  platform.answer(xyloanExtraService, { getZaraLandInfo: () => ({ ownLandArea: { value: '8.5' }, ownLandYear: 31 }) })
  await signIn(page, seeded('draft').phone, `${loanPages}/application/assets?status=编辑&IDNum=1`)
  // Owned and leased land both have a field with this label. The last one belongs to the leased
  // land.
  await field(page, '剩余使用年限').last().fill('5')
  await press(page, '提交')
  await sees(page, '请输入土地流转面积')
  await field(page, '剩余使用年限').last().fill('')
  // Clearing the years removes the requirement, and the error must vanish without another submit.
  await text(page, '请输入土地流转面积').waitFor({ state: 'hidden' })
  await save(page)
  // Shows how values are sent: the register's number 31 becomes the text '31', an empty count
  // becomes 0, and an empty amount stays an empty text.
  expect(platform.lastRequest(xyloanExtraService, 'saveSubjectAsset')!.listList[0]!.xysubjectasset)
    .toMatchObject({ ownLandArea: { value: '8.5' }, ownLandYear: { value: '31' }, greenhouseNum: 0, annualIncome: { value: '' } })
})

it('keeps a stored loan term and purpose that the form does not offer, and, when the user deletes one of two documents without ids, keeps the other', async ({ page }) => {
  const { item, phone } = seeded('sentBack')
  // Neither document has an id to tell it by. The `#2` gives the second a different URL that still
  // loads the same image, since a fragment is not sent to the server.
  const listList = ['01', '07'].map(number => ({ fileId: { value: '' }, fileCategory: `IFTC_00_IFTC_${number}`, fileUrl: filesOf(item.itemId).listList[0]!.fileUrl + (number === '07' ? '#2' : '') }))
  platform.answer(xyloanExtraService, {
    // Nine months and this purpose are not among the form's choices. The form must show and return
    // them instead of falling back to a choice of its own.
    getItemBaseInfo: () => ({ xyItem: { ...item, lifeTime: 9, loanUseId: '', loanUse: '购买农机' }, xySubject: subjectOf(item), files: { listList } }),
  })
  await signIn(page, phone, `${loanPages}/application/application?status=编辑`)
  await sees(page, '9个月')
  // Deletes the document of category 07. Code that matched documents by their equal ids could
  // remove both.
  await slot(page, '征信报告及其他证件照').getByRole('button', { name: '删除图片' }).click()
  await save(page)
  expect(platform.lastRequest(xyloanExtraService, 'saveItemBaseInfo'))
    .toMatchObject({ xyItem: { lifeTime: 9, loanUse: '购买农机' }, files: { listList: [{ fileCategory: 'IFTC_00_IFTC_01' }] } })
})

it('opens a document when the user taps the middle of its picture, and does not delete it', async ({ page }) => {
  await signIn(page, seeded('sentBack').phone, `${loanPages}/application/application?status=编辑`)
  const name = '户口本'
  // Playwright clicks the middle, and fails if another element covers it.
  await slot(page, name).locator('img').click()
  await page.locator('.van-image-preview').waitFor()
  // The picture is still there, so the tap did not hit the delete button.
  expect(await picturesIn(page, name)).toBe(1)
})

it('accepts an address in a county that the form does not list', async ({ page }) => {
  const elsewhere = '青山省-河口市-石门县'
  await signIn(page, seeded('sentBack').phone, `${loanPages}/application/application?status=编辑`)
  await tapRow(page, '实际经营地址')
  // The free text field takes the place of the list of counties, and its text must be sent exactly
  // as typed.
  await fill(page, { 其他地区: elsewhere })
  await press(page, '确定')
  await sees(page, elsewhere)
  await save(page)
  expect(platform.lastRequest(xyloanExtraService, 'saveItemBaseInfo')!.xySubject!.actualBusinessAddress).toBe(elsewhere)
})

it('saves a negative yearly profit, and opens the next form without the identity number of the applicant in the URL', async ({ page }) => {
  const { item, phone } = seeded('sentBack')
  await signIn(page, phone, `${loanPages}/application/addCredit`)
  await tapRow(page, '经营情况')
  // The same rounding case as 0.57 万 above, now with a minus sign, which the field must accept and
  // keep.
  await fill(page, { 年度利润: '-0.57' })
  await save(page)
  expect(platform.lastRequest(xyloanExtraService, 'saveSubjectManageFileList')!.listList[0]!.xysubjectmanage!.annualProfits).toEqual({ value: '-5700' })
  await tapRow(page, '资产信息')
  // Wait for the next form to open before reading the URL, or the check would look at the previous
  // address.
  await sees(page, '自有土地面积')
  expect(page.url()).not.toContain(subjectOf(item).peopleIdNo)
})

it('shows an error instead of the form if its data fails to load, and the form after a retry', async ({ page, allowedErrors }) => {
  // Matches any error message that is not empty, as the failed load may cause several.
  allowedErrors.push(/./)
  // One read fails, so the retry further down gets the data.
  platform.trouble('findXySubjectManageList', 14)
  await signIn(page, seeded('sentBack').phone, `${loanPages}/application/planting?status=编辑`)
  await sees(page, '加载失败')
  // Without the stored data there must be no submit button, or the user could overwrite that data
  // with an empty form.
  expect(await text(page, '提交').count()).toBe(0)
  await press(page, '加载失败，点击重试')
  await sees(page, '果类50亩以下')
})

it('deletes a stored counter-guarantee (反担保) as soon as the user confirms, and saves the others with the form', async ({ page, allowedErrors }) => {
  allowedErrors.push(/PERMISSION_DENIED|Failed to load resource|UNAVAILABLE|记录不存在/)
  const { item, phone } = seeded('sentBack')
  const stored = counterGuarantees.where({ subjectId: subjectOf(item).subjectId })
  // Must be set up before the sign-in, so that it sees the requests from the start.
  const settled = watchRequests(page)
  await signIn(page, phone, `${loanPages}/application/addCredit`)
  await tapRow(page, '反担保信息')
  const name = entry(page, '抵押物1').getByRole('textbox', { name: '名称', exact: true })
  // This text is not saved. It shows below that a refused deletion leaves the user's input alone.
  await name.fill('冷库')
  await entry(page, '抵押物1').getByRole('button', { name: '删除' }).click()
  // The request goes out when the user confirms, so the fault can still be arranged while the
  // question is open.
  platform.trouble('deleteXySubjectCounterGuarantee', 7)
  await press(page, '确定')
  // The question stays open after the failure, so the user can confirm again.
  await sees(page, '删除失败', '确认删除？')
  expect(await name.inputValue()).toBe('冷库')
  platform.trouble('deleteXySubjectCounterGuarantee', 'lost')
  // Combined with the fault above, the second attempt reaches the platform late and its reply is
  // lost as well.
  const deliver = await holdBack(page, 'deleteXySubjectCounterGuarantee')
  await press(page, '确定')
  await page.goBack()
  // Opens the question for another entry while the first deletion is still on its way.
  await entry(page, '自然人1').getByRole('button', { name: '删除' }).click()
  deliver()
  await entry(page, '抵押物1').waitFor({ state: 'hidden' })
  // The question about `自然人1` must have survived the end of the first deletion. Cancelling it must
  // leave that person stored, as the length of 1 below confirms.
  await press(page, '取消')
  await save(page)
  expect(stored.all).toHaveLength(1)
  await tapRow(page, '反担保信息')
  await entry(page, '自然人1').waitFor()
  expect(await entry(page, '抵押物1').count()).toBe(0)

  await press(page, '新增法人')
  // This entry was just added and is not stored, so it goes at once, with no question and no
  // request needed.
  await entry(page, '法人1').getByRole('button', { name: '删除' }).click()
  await sees(page, '删除法人成功')
  await press(page, '新增抵押物')
  await fillCollateral(page)
  // The app cannot know whether the save arrived, so its message has to say that it may have
  // succeeded. `reconnect` ends the fault.
  const reconnect = loseConnection('saveSubjectCounterGuaranteeList')
  await press(page, '提交')
  await sees(page, '可能已经成功')
  reconnect()
  await press(page, '我知道了')
  // Wait until the page has loaded the stored collateral. The app asks for confirmation only before deleting a stored one.
  await settled()
  await entry(page, '抵押物1').getByRole('button', { name: '删除' }).click()
  await sees(page, '确认删除？')
  await press(page, '取消')
  // Saves again after the uncertain attempt. Two records in the list below, not three, show that
  // the collateral was stored once.
  await save(page)
  // The pattern accepts both `72000` and `72000.0`, as the two mean the same amount.
  expect(stored.all).toMatchObject([
    { counterName: '周建华', counterIncomeYear: { value: expect.stringMatching(/^72000(\.0)?$/) }, counterCreditNormal: true },
    { counterMarketValue: { value: '800000' }, counterPledgeRate: { value: '70' }, counterHaveRegister: true },
  ])
})

it('keeps what the user has typed for one counter-guarantee, and does not restore another that was deleted on a second phone', async ({ page, allowedErrors }) => {
  allowedErrors.push(/记录不存在/)
  const { item, phone } = seeded('sentBack')
  const stored = counterGuarantees.where({ subjectId: subjectOf(item).subjectId })
  await signIn(page, phone, `${loanPages}/application/counterGuarantee?status=编辑`)
  await entry(page, '自然人1').getByRole('textbox', { name: '工作单位' }).fill('镇卫生院')
  await press(page, '新增法人')
  await entry(page, '法人1').getByRole('textbox', { name: '企业名称' }).fill('青禾公司')

  // Deletes the collateral directly in the store, as a second phone would, while this page still
  // shows it.
  counterGuarantees.delete(stored.all[1]!.counterId)
  await entry(page, '抵押物1').getByRole('textbox', { name: '名称', exact: true }).fill('冷库')
  await entry(page, '抵押物1').getByRole('button', { name: '删除' }).click()
  // The platform answers that the record does not exist. For the user the goal is reached, so the
  // entry must disappear without an error.
  await press(page, '确定')
  await entry(page, '抵押物1').waitFor({ state: 'hidden' })
  await text(page, '确认删除？').waitFor({ state: 'hidden' })
  // Neither text has been saved. Reloading the whole form after the deletion would lose them.
  expect([await field(page, '工作单位').inputValue(), await field(page, '企业名称').inputValue()]).toEqual(['镇卫生院', '青禾公司'])

  await entry(page, '法人1').getByRole('button', { name: '删除' }).click()
  await entry(page, '法人1').waitFor({ state: 'hidden' })
  await save(page)
  // The save must send neither the removed company nor the collateral, which would otherwise be
  // stored again.
  expect(stored.all).toMatchObject([{ counterWorkplace: '镇卫生院' }])
})

it('keeps a car that is still being saved when the user opens the form again', async ({ page }) => {
  const { item, phone } = seeded('draft')
  const cars = assets.where({ subjectId: subjectOf(item).subjectId })
  await signIn(page, phone, `${loanPages}/application/addCredit`)
  // The first round starts with no stored car, the second with one, so the late car arrives once
  // in an empty form and once beside an existing car.
  for (const [index, number] of ['A0001', 'A0002'].entries()) {
    // Delays just the first save of the round. The one at its end passes.
    const deliver = await holdBack(page, 'saveSubjectAsset')
    await tapRow(page, '车辆信息')
    await entry(page, '车辆1').waitFor()
    if (index)
      await press(page, '添加更多车辆')
    for (const [name, value] of Object.entries({ 车型: '货车', 车牌号: number, 市场估价: '12' }))
      await entry(page, `车辆${index + 1}`).getByRole('textbox', { name }).fill(value)
    await press(page, '提交')
    // Leaves the form while its save is still on the way, so the form opened next cannot know of
    // the new car yet.
    await press(page, '返回')
    await tapRow(page, '车辆信息')
    await entry(page, '车辆1').waitFor()
    // Keep the element itself: the new car may be listed before the first one.
    const value = (await entry(page, '车辆1').getByRole('textbox', { name: '市场估价' }).elementHandle())!
    await value.focus()
    deliver()
    // Sorted, because the position of the late car is not fixed. Expects A0001 in the first round
    // and both in the second.
    await expect.poll(() => top(page).getByRole('textbox', { name: '车牌号' }).evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value).sort())).toEqual(['A0001', 'A0002'].slice(0, index + 1))
    // The field must keep the focus: otherwise the phone's keyboard would close.
    expect(await value.evaluate(field => field === document.activeElement)).toBe(true)
    // Types 5 in the first round and 6 in the second, both times into A0001. A0002 keeps its 12.
    await value.fill(`${index + 5}`)
    await save(page)
  }
  // Hence 6 万 = 60000 for A0001 and 120000 for A0002. `Number` makes the check independent of how
  // the platform writes decimals.
  expect(cars.all.map(car => `${car.carIdNo} ${Number(car.marketVal!.value)}`)).toEqual(['A0001 60000', 'A0002 120000'])
})

it('masks identity numbers for reviewers from the village, but not for the bank', async ({ page }) => {
  const { item, phone } = seeded('infoAudit')
  const { peopleIdNo } = subjectOf(item)
  platform.answer(xyloanService, {
    // A company, a person with an 18-digit number, and a person with a short number of eight
    // characters.
    findXySubjectCounterGuaranteeList: () => ({ resultsList: [{ counterType: '法人', counterIdCard: '91990121MA0001234X' }, { counterType: '自然人', counterIdCard: '990121197906124316' }, { counterType: '自然人', counterIdCard: 'C1234567' }] }),
  })
  await signIn(page, phone, `${loanPages}/application/application?status=查看&taskType=userTask_InfoAudit`)
  await sees(page, `9901****${peopleIdNo.slice(-4)}`)
  await page.goto(`/#${loanPages}/application/counterGuarantee?status=查看&taskType=userTask_villageApproval`)
  // Masking keeps the first and last four characters of the long number. For `C1234567` that would
  // reveal everything, so its last four are hidden too. The number of the company stays readable.
  await sees(page, '9901****4316', '91990121MA0001234X', 'C123****')
  expect(await top(page).textContent()).not.toContain('4567')
  // The same page with another `taskType` shows the bank the full number.
  await page.goto(`/#${loanPages}/application/application?status=查看&taskType=userTask_bankFirst`)
  await sees(page, peopleIdNo)
})
