/*
 * Tests the three notice boards for jobs, used goods and people looking for work. Most flows use
 * two phones: the owner publishes, edits and closes a post, while a neighbour finds it and calls.
 * The paging tests number the posts in the sample data and compare the complete list, so that
 * gaps, repeats and a wrong order all fail. Before checking that something is absent, the tests
 * mostly wait for something else to appear, because an unfinished list would pass too.
 */
import { goods } from '@platform/bmfw/goods'
import { idlePeople } from '@platform/bmfw/idle-people'
import { jobs } from '@platform/bmfw/jobs'
import { refusalText } from '@platform/grpc'
import { bmfwService } from '@proto/bmfw/service'
import { expect, field, fill, hold, it, platform, press, sees, signIn, text, top } from '../app'
import { acknowledge, addPicture, pressIn, readToEnd, rowOf, watchDialler } from '../boards'
import { fillGoods, fillJob, fillPerson, phone, root } from './postings'

const neighbour = '村民（二）'

it('publishes a job, lets a neighbour call, and lets the owner edit and end it', async ({ page, phoneOf }) => {
  await signIn(page, 'test4')
  await press(page, '智慧便民')
  await press(page, '零工兼职')
  await press(page, '招零工', 'tab')
  await fillJob(page)
  await press(page, '确认')
  await acknowledge(page)
  // Records the numbers the page tries to dial. The list is checked at the end, after the owner
  // has tapped the call button of his own job.
  const ownCalls = await watchDialler(page)
  await pressIn(page, '收花椒【柳湾村】', '立即联系')
  await sees(page, '这是自己的招聘哦...')

  const other = await phoneOf(neighbour, `${root}/parttimeJob/index`)
  const calls = await watchDialler(other)
  await press(other, '收花椒【柳湾村】')
  await sees(other, '不怕扎手', /^预计5天$/, '招3人')
  await press(other, '联系他')
  await expect.poll(() => calls).toEqual([phone])

  await press(page, '我的', 'tab')
  // The owner edits only the wage; the other fields keep what was published.
  await pressIn(page, '收花椒', '编辑')
  await fill(page, { 薪资水平: '190' })
  await press(page, '确认')
  await acknowledge(page)
  expect(await rowOf(page, '收花椒').textContent()).toContain('190元/天')
  await press(page, '我的', 'tab')
  await pressIn(page, '收花椒', '招聘结束')
  await rowOf(page, '收花椒').getByText('已完成').waitFor()
  // An ended job cannot be edited or ended again, so no button is left in its row.
  expect(await rowOf(page, '收花椒').locator('.van-button').count()).toBe(0)
  expect(ownCalls).toEqual([])

  // A fresh phone loads the list anew instead of showing what the neighbour saw before.
  const later = await phoneOf(neighbour, `${root}/parttimeJob/index`)
  // Waits until other jobs are listed, or the count of zero below would prove nothing.
  await sees(later, '立即联系')
  expect(await rowOf(later, '收花椒').count()).toBe(0)
  await press(later, '我的', 'tab')
  await press(later, '我联系过的', 'tab')
  await sees(later, '已结束')
  // The neighbour may have been hired.
  await press(later, '收花椒【柳湾村】')
  await sees(later, phone)
  await press(later, '返回')
  // Hides this owner's posts from the neighbour, so the row must vanish from the list of contacted
  // jobs too.
  await press(later, '不看他')
  await rowOf(later, '收花椒').waitFor({ state: 'detached' })
})

it('publishes an offer of used goods, lists it under its type, and lets the seller close it, publish it again and mark it as sold', async ({ page, phoneOf }) => {
  await signIn(page, 'test4', `${root}/secondHand/index`)
  await press(page, '发闲置', 'tab')
  await fillGoods(page)
  await addPicture(page)
  await press(page, '发布')
  await acknowledge(page)

  const other = await phoneOf(neighbour, `${root}/secondHand/index`)
  const calls = await watchDialler(other)
  await press(other, '家具', 'tab')
  // The fridge is of another type. Once it has gone, the filter has taken effect, and the wardrobe
  // is found in the filtered list.
  await rowOf(other, '冰箱').first().waitFor({ state: 'detached' })
  await rowOf(other, '榆木衣柜').locator('.cover.picture-loaded').waitFor()
  await press(other, '榆木衣柜')
  await sees(other, '￥12.5', '联系他')
  // Only the seller may mark the goods as sold.
  expect(await text(other, '已经卖出去了').count()).toBe(0)
  await press(other, '联系他')
  await expect.poll(() => calls).toEqual([phone])

  await press(page, '家具', 'tab')
  await rowOf(page, '冰箱').first().waitFor({ state: 'detached' })
  await press(page, '榆木衣柜')
  await press(page, '关闭')
  await sees(page, '确定要关闭此宝贝么？')
  await press(page, '确定')
  // The goods are closed now, so they can no longer be marked as sold from this page.
  await text(page, '已经卖出去了').waitFor({ state: 'hidden' })
  await page.goBack()
  await sees(page, '冰箱')
  expect(await rowOf(page, '榆木衣柜').count()).toBe(0)

  await press(page, '我的', 'tab')
  // The order matters: closed goods must be published again before they can be marked as sold.
  // Both steps ask for confirmation.
  for (const name of ['重新发布', '已经卖出去了']) {
    await pressIn(page, '榆木衣柜', name)
    await press(page, '确定')
  }
  await rowOf(page, '榆木衣柜').waitFor({ state: 'detached' })
  await press(page, '我卖出的', 'tab')
  await rowOf(page, '榆木衣柜...').getByText('已完成').waitFor()
})

it('publishes a villager\'s offer to work, finds it by the filters, and lets the villager edit and close it', async ({ page, phoneOf }) => {
  await signIn(page, 'test4', `${root}/IdleRental/index`)
  await press(page, '我是闲人', 'tab')
  await fillPerson(page)
  // The identity number comes from the verified user and must not be changed here.
  expect(await field(page, '身份证').isEditable()).toBe(false)
  // The empty text in the middle closes the dialog without adding a skill, so 木工,养蜂 is stored with
  // no gap between the two.
  for (const skill of ['木工', '', '养蜂']) {
    await press(page, '添加')
    await fill(page, { 请填写技能: skill })
    await press(page, '确定')
    await text(page, '添加技能').waitFor({ state: 'hidden' })
  }
  await press(page, '确认')
  await acknowledge(page)
  expect(idlePeople.all.at(-1)).toMatchObject({ skill: '木工,养蜂', gender: 1, village: '990121100201' })

  const other = await phoneOf(neighbour, `${root}/IdleRental/index`)
  const calls = await watchDialler(other)
  // Depending on the menu, an option has the role menuitem or menuitemradio, so either is
  // accepted.
  async function narrow(title: string, option: string) {
    await press(other, title)
    await top(other).getByRole('menuitem', { name: option }).or(top(other).getByRole('menuitemradio', { name: option })).click()
  }
  await narrow('所属村', '柳湾村')
  await narrow('年龄', '41-50岁')
  await narrow('性别', '女')
  // The villager is a man, so the filter for women must remove him before the next step brings him
  // back.
  await rowOf(other, '会编筐').waitFor({ state: 'detached' })
  // The menu now bears the name of the chosen option, so it is opened by 女 rather than 性别.
  await narrow('女', '男')
  await pressIn(other, '会编筐', '立即联系')
  await expect.poll(() => calls).toEqual([phone])
  await text(other, '会编筐').click()
  await sees(other, '联系他')
  // The choices are sent as filters: the age group 41-50岁 becomes "41,50". A changed filter also
  // starts again at page 1.
  expect(platform.lastRequest(bmfwService, 'findServicePersonPage')).toMatchObject({ curPage: 1, village: '990121100201', brithSection: '41,50', gender: 1 })

  await text(page, '会编筐').click()
  await press(page, '编辑')
  await press(page, '删除木工')
  await press(page, '确认')
  await acknowledge(page)
  expect(idlePeople.all.at(-1)!.skill).toBe('养蜂')

  await press(page, '我的', 'tab')
  // Only the first attempt is refused. The loop repeats the same taps, expecting the refusal and
  // then success, so the button must still work after a failure.
  platform.trouble('updateServicePerson', 'refuse')
  for (const told of [refusalText, '操作成功']) {
    await pressIn(page, '会编筐', '关闭')
    await press(page, '确定')
    await sees(page, told)
  }
  await rowOf(page, '会编筐').getByText('重新发布').waitFor()
  await press(page, '首页', 'tab')
  // Other people's cards must be there before the absence of the closed one means anything.
  await sees(page, '立即联系')
  expect(await rowOf(page, '会编筐').count()).toBe(0)
})

/**
 * Each function numbers the open posts of its board and returns the new texts, because an
 * assignment yields the value assigned. They change the sample data, so they have to run before
 * the page loads the list.
 */
const boards = {
  parttimeJob: () => jobs.where({ workState: '0' }).all.map((job, index) => job.workTitle = `第${index}条`),
  secondHand: () => goods.where({ goodsStatus: '0' }).all.map((thing, index) => thing.discriptiom = `第${index}条`),
  IdleRental: () => idlePeople.where({ personState: '0' }).all.map((person, index) => person.comment = `第${index}条`),
}

for (const [folder, numberRows] of Object.entries(boards)) {
  it(`lists every post of ${folder} exactly once when the user scrolls to the end`, async ({ page }) => {
    // The data is in order of creation and the board shows the newest first, so the expected list
    // is reversed.
    const newestFirst = numberRows().reverse()
    await signIn(page, 'test4', `${root}/${folder}/index`)
    // Comparing the whole array finds a post that is missing, repeated or out of place at the
    // border between two pages.
    expect((await readToEnd(page)).map(row => /第\d+条/.exec(row)?.[0])).toEqual(newestFirst)
  })
}

/**
 * The constant types keep each folder name literal, so that it can serve as a key of the boards
 * above.
 */
const forms = [['parttimeJob', '招零工', fillJob, '确认'], ['secondHand', '发闲置', fillGoods, '发布']] as const

for (const [folder, tab, fillForm, send] of forms) {
  it(`the back key on the success popup leads to the list of ${folder}, which shows every post exactly once`, async ({ page }) => {
    // The posts are numbered before the form is sent, so the one published below has no number and
    // is listed as 'new'.
    const newestFirst = boards[folder]().reverse()
    await signIn(page, 'test4', `${root}/${folder}/index`)
    // Loads the list before publishing, so that the test also covers a list that was on display
    // earlier and is now out of date.
    await sees(page, newestFirst[0]!)
    await press(page, tab, 'tab')
    await fillForm(page)
    await press(page, send)
    await sees(page, '发布成功')
    await page.goBack()
    // During the change of pages two lists can exist at once. Reading must wait until a single one
    // is left.
    await expect.poll(() => page.locator('.paged-list').count()).toBe(1)
    expect((await readToEnd(page)).map(row => /第\d+条/.exec(row)?.[0] ?? 'new')).toEqual(['new', ...newestFirst])
  })
}

it('names the goods in the question whether they are sold, because the user may have tapped others before it appears', async ({ page }) => {
  const own = goods.all.slice(0, 3)
  // All three must be on offer, or their buttons to close or sell them would not be there.
  own.forEach(thing => thing.goodsStatus = '0')
  const [closed, first, second] = own.map(({ discriptiom }) => discriptiom) as [string, string, string]
  await signIn(page, 'test4', `${root}/secondHand/userCenter/index`)
  // Holds the update of the first post, so that the user can tap two others while it is pending.
  const release = await hold(page, 'updateServiceGoodsSupply')
  await pressIn(page, closed, '关闭')
  await press(page, '确定')
  await pressIn(page, first, '已经卖出去了')
  await pressIn(page, second, '已经卖出去了')
  release()
  // The questions appear one after the other in the order of the taps. Each must be dismissed
  // before the next can be seen.
  for (const name of [first, second]) {
    await page.getByRole('dialog', { name: `${name} 确定此宝贝已经卖出去了嘛？` }).waitFor()
    await press(page, '取消')
  }
})

it('offers no call without a phone number, and leaves out an unknown age', async ({ page }) => {
  // The last entry is the newest and so stands at the top of the board, where no scrolling is
  // needed to find it.
  Object.assign(idlePeople.all.at(-1)!, { issuePhone: '', age: 0, comment: '没有号码' })
  Object.assign(jobs.all.at(-1)!, { issuePhone: '', workTitle: '没有号码' })
  for (const folder of ['IdleRental', 'parttimeJob']) {
    await signIn(page, neighbour, `${root}/${folder}/index`)
    await sees(page, '没有号码', '立即联系')
    // The lookbehind rejects an age of exactly 0 but lets 50岁 pass, whose 0 follows another digit.
    expect(await rowOf(page, '没有号码').textContent()).not.toMatch(/立即联系|(?<!\d)0岁/)
  }
})

it('makes the cards of job seekers accessible: no button is inside another, and the Enter key opens the details', async ({ page }) => {
  await signIn(page, 'test4', `${root}/IdleRental/center`)
  await sees(page, '编辑')
  // Looks for a button at any depth within another, whether it is a real button element or only
  // has the role.
  expect(await top(page).locator(':is(button, [role=button]) :is(button, [role=button])').count()).toBe(0)
  await top(page).getByRole('button', { name: idlePeople.all[0]!.issueName }).first().press('Enter')
  await sees(page, '详情')
})

it('hides the buttons to close, edit and delete a post after it was closed on its own page', async ({ page }) => {
  await signIn(page, 'test4', `${root}/IdleRental/detail?id=${idlePeople.all[0]!.personId}`)
  await press(page, '关闭')
  await press(page, '确定')
  await sees(page, '操作成功')
  // The pattern covers the whole text, so the message 操作成功 or a longer label does not count.
  await expect.poll(() => text(page, /^(?:关闭|编辑|删除)$/).count()).toBe(0)
})

it('says that a post is missing if the reply is empty, and shows neither a call button nor a form', async ({ page }) => {
  // Replaces the lookups of all three boards, so that each route in the loop below meets an empty
  // reply.
  platform.answer(bmfwService, { findServiceWorkById: () => ({}), findServiceGoodsSupplyById: () => ({}), findServicePersonById: () => ({}) })
  // Opens the home page first, which gives each step back in the loop a page to return to.
  await signIn(page, 'test4')
  await sees(page, '智慧便民')
  for (const route of ['parttimeJob/detailPage', 'parttimeJob/parttimeForm', 'secondHand/detail', 'secondHand/releaseForm', 'IdleRental/detail', 'IdleRental/idelForm']) {
    await page.goto(`/#${root}/${route}?id=1`)
    await sees(page, '该信息不存在或已删除')
    expect(await top(page).locator('.page-footer').count()).toBe(0)
    // Returning to the home page and waiting for it removes the message of this route, which could
    // otherwise satisfy the check for the next one.
    await page.goBack()
    await sees(page, '智慧便民')
  }
})
