/*
 * Drives the posting forms for jobs, used goods and offers to work in a browser against a
 * simulated platform. The tests fill in a form, let chosen calls fail through `platform.trouble`
 * or replace replies through `platform.answer`, and then compare the message on the page with the
 * records in `jobs`, `goods` and `idlePeople`. Those stores are shared mutable state, so the tests
 * that publish take the length first and check only what was added after it. A trouble or an
 * answer has to be set before the press that triggers the call. Two tables hand the common cases
 * to `testForms` and `testStored`.
 */
import type { Page } from 'playwright-core'
import { goods } from '@platform/bmfw/goods'
import { idlePeople } from '@platform/bmfw/idle-people'
import { jobs } from '@platform/bmfw/jobs'
import { bmfwService } from '@proto/bmfw/service'
import { zaraService } from '@proto/zara/service'
import { choose, expect, field, fill, it, platform, press, sees, signIn, text } from '../app'
import { acknowledge, pickPlace } from '../boards'
import { testForms } from '../form-troubles'
import { id, long, testStored } from '../stored-values'
import { fillGoods, fillJob, fillPerson, phone, root } from './postings'

const published = { as: 'test4', done: '发布成功' }

testForms({
  'a job': { ...published, route: `${root}/parttimeJob/parttimeForm`, fill: fillJob, send: '确认', method: 'saveServiceWork' },
  'used goods': { ...published, route: `${root}/secondHand/releaseForm`, fill: fillGoods, send: '发布', method: 'addServiceGoodsSupply' },
  'an offer to work': { ...published, route: `${root}/IdleRental/idelForm`, fill: fillPerson, send: '确认', method: 'saveServicePerson' },
  'the deletion of an offer to work': {
    as: 'test4',
    // A function, so that the id is read when the route is needed and not while this module loads.
    route: () => `${root}/IdleRental/detail?id=${idlePeople.all[0]!.personId}`,
    // The detail page has no input, so this step only makes sure that the content has appeared
    // before the test presses 删除 and then 确定.
    fill: page => sees(page, '技能特长'),
    send: ['删除', '确定'],
    method: 'deleteServicePerson',
    done: '删除成功',
  },
})

// A row holds the route, the tab that leads to a new form, the send button, the function that
// fills in the form, the methods that save and look up a post, and the store that receives it.
it.for([
  ['parttimeJob/parttimeForm', '招零工', '确认', fillJob, ['saveServiceWork', 'findServiceWorkPage'], jobs],
  ['secondHand/releaseForm', '发闲置', '发布', fillGoods, ['addServiceGoodsSupply', 'findServiceGoodsSupplyPage'], goods],
  ['IdleRental/idelForm', '我是闲人', '确认', fillPerson, ['saveServicePerson', 'findServicePersonPage'], idlePeople],
] as const)('after a lost reply, the form %s lets the user publish the edited post as a new one, and then another post', async ([form, tab, send, fillForm, [method, look], { all }], { page, allowedErrors }) => {
  allowedErrors.push(/504|UNAVAILABLE|暂时无法连接/)
  // The check at the end slices this same array, so it relies on new posts being appended to it in
  // place.
  const count = all.length
  await signIn(page, 'test4', `${root}/${form}`)
  await fillForm(page)
  platform.trouble(method, 'lost')
  // The lookup fails with status 14 (UNAVAILABLE) as well. Otherwise the app could find the stored
  // post by itself and would not have to ask the user.
  platform.trouble(look, 14, 2)
  await press(page, send)
  await press(page, '我知道了')
  // The changed number makes this post differ from the one already stored, and lets the final
  // check tell the two apart.
  await fill(page, { 联系电话: '13800005678' })
  await press(page, send)
  await press(page, '另外新增')
  await acknowledge(page)
  // The second half shows that nothing of the lost reply clings to the next post: it is sent like
  // a first one, without a question to the user.
  await press(page, tab, 'tab')
  await fillForm(page)
  await press(page, send)
  await sees(page, '发布成功')
  // In order of storage: the post whose reply was lost, the edited one that was added, and the
  // later one. The first is there because only its reply was lost, not the request.
  expect(all.slice(count).map(({ issuePhone }) => issuePhone)).toEqual([phone, '13800005678', phone])
})

/** Publishes a job and ends it, then fills in the form for an equal job. When the test sends this form, the reply will be lost. */
async function enterEqualJob(page: Page) {
  await signIn(page, 'test4', `${root}/parttimeJob/parttimeForm`)
  await fillJob(page)
  await press(page, '确认')
  await acknowledge(page)
  // Ends the job directly in the store, without the user interface. The lookup after a lost reply
  // then meets two equal jobs, of which only the newer one is open.
  jobs.all.at(-1)!.workState = '1'
  await press(page, '招零工', 'tab')
  await fillJob(page)
  // Set only after the first job is published, so that the loss hits the second one.
  platform.trouble('saveServiceWork', 'lost')
}

it('stores a job only once although the reply is lost and an equal job has already ended', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  const count = jobs.all.length
  await enterEqualJob(page)
  await press(page, '确认')
  await sees(page, '发布成功')
  // One job comes from the helper and one from the send whose reply was lost. If the app had sent
  // the second job again, there would be three.
  expect(jobs.all.length).toBe(count + 2)
})

it('finds a job whose reply was lost, although the clock of the phone is eight hours fast', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  const count = jobs.all.length
  // Must come before the sign-in, so that the app runs with the wrong clock from its start. By
  // this clock, a job stored a second ago looks eight hours old, so a search for recent jobs that
  // trusts the phone would miss it.
  await page.clock.install({ time: Date.now() + 8 * 3600_000 })
  await signIn(page, 'test4', `${root}/parttimeJob/parttimeForm`)
  await fillJob(page)
  platform.trouble('saveServiceWork', 'lost')
  await press(page, '确认')
  await sees(page, '发布成功')
  expect(jobs.all.length).toBe(count + 1)
})

it('after a lost reply, lets the user correct the stored job, and does not change an equal job that has ended', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|UNAVAILABLE|暂时无法连接/)
  const count = jobs.all.length
  await enterEqualJob(page)
  // Keeps the app from recognising the stored job by itself, so that the user is asked whether to
  // change it or to add another.
  platform.trouble('findServiceWorkPage', 14, 2)
  await press(page, '确认')
  await press(page, '我知道了')
  await fill(page, { 联系电话: '13800005678' })
  await press(page, '确认')
  await press(page, '修改已保存的内容')
  await sees(page, '发布成功')
  // The ended job keeps state '1' and the old number, and the correction reaches only the open
  // one. That there are just two entries also proves that the correction added no third job.
  expect(jobs.all.slice(count).map(({ workState, issuePhone }) => [workState, issuePhone])).toEqual([['1', phone], ['0', '13800005678']])
})

it('marks wrong input in the form for used goods, and reports a failure if the reply has no `code`', async ({ page }) => {
  await signIn(page, 'test4', `${root}/secondHand/releaseForm`)
  await fill(page, { 价格: '面议', 联系电话: '12345' })
  await press(page, '发布')
  // The anchors make the pattern match the error message alone. The placeholder of the same field
  // has the same words, but ends in three dots.
  await sees(page, /^请输入您闲置物品的信息及转手原因$/, '请输入数字格式', '请输入正确的手机号')
  // Wrong input must stop the form before anything is sent.
  expect(platform.lastRequest(bmfwService, 'addServiceGoodsSupply')).toBeUndefined()

  platform.answer(bmfwService, { addServiceGoodsSupply: () => ({}) })
  // Overwrites both wrong values and adds the missing description, so that the outcome now depends
  // on the reply alone.
  await fillGoods(page)
  await press(page, '发布')
  await sees(page, '发布失败，请重试')
})

it('keeps the type of used goods when the user edits them, even if the list of types no longer contains it', async ({ page }) => {
  await signIn(page, 'test4')
  await sees(page, '智慧便民')
  // The goods hold their type as a number, but the list has strings, one with a leading zero: type
  // 7 has to find '07' (书报). Type 3 has no entry, and must not be taken for '30'.
  const dictResList = [{ dictCode: '30', dictName: '农资' }, { dictCode: '07', dictName: '书报' }, { dictCode: '2', dictName: '电器' }]
  platform.answer(zaraService, { findDictionary: () => ({ dictResList }) })
  const [known, , lost] = goods.all
  known!.goodsType = 7

  await page.goto(`/#${root}/secondHand/releaseForm?id=${lost!.goodsSupplyId}`)
  await press(page, '发布')
  // This offer is closed (已关闭) in the sample data, and saving does not reopen it. So the message says that others cannot see it yet.
  await sees(page, '已保存，重新发布后他人可见')
  // The form could not show a name for type 3, yet saving must not clear or replace it.
  expect(lost!.goodsType).toBe(3)

  await page.goto(`/#${root}/secondHand/releaseForm?id=${known!.goodsSupplyId}`)
  await sees(page, '书报')
  await fill(page, { 联系人: '老张' })
  await press(page, '发布')
  await sees(page, '发布成功')
  expect(known).toMatchObject({ goodsType: 7, issueName: '老张', goodsStatus: '0' })
})

it('names the changes to used goods that the service has not stored: a price of 0 and a removed picture', async ({ page }) => {
  const [thing] = goods.all
  await signIn(page, 'test4', `${root}/secondHand/releaseForm?id=${thing!.goodsSupplyId}`)
  await fill(page, { 价格: '0', 联系人: '老张' })
  await press(page, '删除图片')
  await press(page, '发布')
  await sees(page, '图片、价格未能更改，其余内容已保存')
  // The contact name was changed in the same save, which proves that the message about picture and
  // price does not mean that the whole save failed.
  expect(thing!.issueName).toBe('老张')

  platform.answer(bmfwService, {
    // From here on the service stores the whole change, including the price of 0. The form is sent
    // again without new input, so it must still hold the changes that were not stored the first
    // time.
    updateServiceGoodsSupply(change) {
      Object.assign(thing!, change, { goodsStatus: '0' })
      return { code: '200' }
    },
  })
  await press(page, '发布')
  await sees(page, '发布成功')
  expect(thing).toMatchObject({ goodsPrice: 0, serviceImage: '' })
})

it('after a lost reply, says that the service has not stored a price of 0', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  const closed = goods.all.find(({ goodsStatus }) => goodsStatus === '2')!
  await signIn(page, 'test4', `${root}/secondHand/releaseForm?id=${closed.goodsSupplyId}`)
  await fill(page, { 价格: '0' })
  // The change reaches the service, but the app gets no reply to judge by, and must still name the
  // price as not stored.
  platform.trouble('updateServiceGoodsSupply', 'lost')
  await press(page, '发布')
  await sees(page, '价格未能更改，其余内容已保存')
})

it('says that the lists of types and villages failed to load, and keeps the form\'s input after a retry', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接/)
  platform.trouble('findDictionary', 14, Infinity)
  await signIn(page, 'test4', `${root}/secondHand/releaseForm`)
  await fill(page, { 价格: '30' })
  // The lists of types and villages each show a retry button. Either button loads both lists.
  await expect.poll(() => page.locator('.van-form .retry').count()).toBe(2)
  // A count of 0 ends the failures that `Infinity` made permanent, so the next retry succeeds.
  platform.trouble('findDictionary', 14, 0)
  await press(page, '加载失败，点击重试')
  await choose(page, '类型', '家具')
  await choose(page, '所属村', '柳湾村')
  // The price was typed while the lists were missing, so loading them must not reset the form.
  expect(await field(page, '价格').inputValue()).toBe('30')
})

it('lets a user whose real name is not verified enter their personal data in an offer to work', async ({ page }) => {
  await signIn(page, '村民（未实名认证）', `${root}/IdleRental/idelForm`)
  // The ID number has the right length, but ends in 1 where its check character would be X, as in
  // the valid number below. The age is written in words, and gender and position are left empty,
  // which gives four messages.
  await fill(page, { 身份证: '110105194912310021', 年龄: '四十' })
  await press(page, '确认')
  await sees(page, '请输入正确的身份证号码', '请选择性别', '请输入大于0的整数', '请选择当前位置')

  await fill(page, { 身份证: '11010519491231002X', 年龄: '40' })
  await press(page, '男', 'radio')
  await pickPlace(page, '当前位置')
  await press(page, '确认')
  await sees(page, '发布成功')
  // The form turns its text into numbers: the typed '40' is stored as 40, and the choice 男 as 1.
  expect(idlePeople.all.at(-1)).toMatchObject({ idCard: '11010519491231002X', gender: 1, age: 40, village: '990121100201', personState: '0' })
})

it('does not offer the current position as an address if the map service finds no address there', async ({ page }) => {
  // The request succeeds, but the address is an empty array and not a string. An array counts as
  // true in JavaScript, so a plain check for a value would take it for an address.
  await page.route('**/geocode/regeo?*', route => route.fulfill({ json: { status: '1', regeocode: { formatted_address: [], addressComponent: {} } } }))
  await signIn(page, 'test4', `${root}/parttimeJob/parttimeForm`)
  await press(page, '工作地点 请选择位置')
  // Waits until the places are listed. `count()` does not wait, so without this line the next
  // check could pass before anything has loaded.
  await sees(page, '沙河村')
  expect(await text(page, '当前位置').count()).toBe(0)
})

const services = '/pages/servicePage'
const contact = { issueName: '王 小明', issuePhone: '13800001234' }

// The records hold values that do not fit the forms neatly: a range as the number of workers, a
// negative price with three decimals, ten pictures, an unknown type, an age of -1, and skills with
// three different separators. `read` names the method and its reply, `save` the button and the
// method. The `id` in the route has to equal the one in the record.
testStored({
  'a job': {
    as: 'test4',
    route: `${services}/parttimeJob/parttimeForm?id=${id}`,
    service: bmfwService,
    read: ['findServiceWorkById', { workId: id, workTitle: '摘苹果', workDays: '三到五天，看天气，最多不过半个月', workerNum: '3-5', workPay: '面议', payType: '季结', workAddress: '村口', village: '外村', workRequire: long, ...contact }],
    save: ['确认', 'saveServiceWork'],
  },
  'used goods': {
    as: 'test4',
    route: `${services}/secondHand/releaseForm?id=${id}`,
    service: bmfwService,
    read: ['findServiceGoodsSupplyById', { goodsSupplyId: id, discriptiom: long, serviceImage: 'a,b,c,d,e,f,g,h,i,j', address: '村口', goodsType: 99, goodsPrice: -0.125, pickUpWay: '快递', village: '外村', ...contact }],
    save: ['发布', 'updateServiceGoodsSupply'],
  },
  'an offer to work': {
    as: 'test4',
    route: `${services}/IdleRental/idelForm?id=${id}`,
    service: bmfwService,
    read: ['findServicePersonById', { personId: id, ...contact, idCard: '旧证12', gender: 1, age: -1, village: '000', address: '村口', skill: '焊接、驾驶，,养蜂', comment: long }],
    save: ['确认', 'saveServicePerson'],
    optional: ['自我评价'],
  },
})
