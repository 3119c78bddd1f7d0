/*
 * Drives the pages for village notices in a browser against a simulated platform, and checks both
 * what the user sees and what the platform has stored. A test signs in, taps through the page, and
 * often disturbs the service with `platform.trouble`, `platform.answer` or `hold` before the tap
 * that matters. Records found in `leaves`, `notices` and `receipts` are the stored objects
 * themselves, so a test can change them as a colleague would, or read the result from them later.
 * Errors that a test provokes must be listed in `allowedErrors` beforehand.
 */
import type { Page } from 'playwright-core'
import { leaveState } from '@codes/message'
import { files } from '@platform/files'
import { leaves } from '@platform/message/leave'
import { notices, receipts } from '@platform/message/notices'
import { accountOf, accounts } from '@platform/users'
import { villagers } from '@platform/zara/villagers'
import { cmsService } from '@proto/cms/service'
import { messageService } from '@proto/message/service'
import { zaraService } from '@proto/zara/service'
import { choose, chooseDate, elapse, expect, field, fill, hold, it, onTop, platform, press, sees, signIn, text, top } from '../app'

const NOTICES = '/pages/government/villageManage/noticeGid'
const HUB = `${NOTICES}/noticeGid`

/** Draws a stroke on the signature pad. Calls `halfway` in its middle. */
async function sign(page: Page, from = { x: 120, y: 100 }, to = { x: 60, y: 300 }, halfway = async () => {}) {
  // The points are relative to the pad, while the mouse needs positions in the window, so the
  // corner of the pad is added to them.
  const { x, y } = (await page.locator('canvas').boundingBox())!
  await page.mouse.move(x + from.x, y + from.y)
  await page.mouse.down()
  // Stops at the midpoint of the stroke. With the default points, (120, 100) and (60, 300), that
  // is (90, 200).
  await page.mouse.move(x + (from.x + to.x) / 2, y + (from.y + to.y) / 2, { steps: 10 })
  // The pad draws only every 16 ms.
  await elapse(page, 50)
  await halfway()
  await page.mouse.move(x + to.x, y + to.y, { steps: 10 })
  await page.mouse.up()
}

/**
 * Finds a notice in a list by any text within its row, so the title must not occur in another row
 * that the test could confuse with it.
 */
const rowOf = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })

it('sends a notice to a group and a villager, and shows the sender how many have confirmed it and who asks to be excused', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout|503/)
  const villager = accounts.all.find(account => account.userName === 'test4')!
  // This member is never selected by name below, so the notice reaches them through the group
  // 种植能手.
  const member = accounts.all.find(account => account.realName === '梁春才')!

  await signIn(page, 'test3', HUB)
  await press(page, '写通知')
  // Sends the empty form first, to see that it asks for recipients. Saving an empty selection
  // below is refused in the same way.
  await press(page, '确认')
  await sees(page, '请选择收件人')
  await choose(page, '收件人')
  await press(page, '保存')
  await page.getByText('请至少选择一条').waitFor()
  await page.getByRole('checkbox', { name: '种植能手' }).click()
  await page.getByPlaceholder('请输入关键词').last().fill(villager.realName)
  await press(page, '搜索')
  await page.getByRole('checkbox', { name: villager.realName }).waitFor()
  // This selects only the villager that the search has found, because the groups are collapsed.
  await page.getByRole('checkbox', { name: '全选' }).click()
  await press(page, '保存')
  await choose(page, '通知类型', '会议通知')
  await choose(page, '会议类型', '村民代表大会')
  await field(page, '会议名称').fill('讨论修路方案')
  await field(page, '内容').fill('请每户来一人。')
  await field(page, '地点').fill('村委会二楼')
  await choose(page, '确认方式', '签字确认')
  await press(page, '确认')
  // The form begins with the present time, which the user has not changed.
  await sees(page, /^会议时间.*已经过去，仍要提交吗？/)
  // Declining must leave the form open with its contents, since only the date is changed before
  // the next attempt.
  await press(page, '取消')
  await chooseDate(page, '会议时间', '2050')
  await press(page, '确认')
  await page.getByText('发送通知成功').waitFor()

  await signIn(page, 'test4', HUB)
  await page.getByText('讨论修路方案').click()
  await page.getByText('村委会二楼').waitFor()
  // Tap 收藏 while the notice cannot be reloaded: it becomes a favourite, but the button looks unchanged. The next tap must not remove it
  // from the favourites.
  platform.options.isDown = path => path.endsWith('/findWorkMsgNoticeByMessageId')
  await press(page, '收藏')
  await sees(page, '加载失败，点击重试')
  await elapse(page)
  platform.options.isDown = () => false
  // The first tap after the outage must leave the notice a favourite, the second removes it, and
  // the third adds it again. It has to end as a favourite, because the tab 已收藏 is checked below.
  for (const pressed of [true, false, true]) {
    await press(page, '收藏')
    await page.getByRole('button', { name: '收藏', pressed }).waitFor()
  }
  await press(page, '签字确认')
  await press(page, '点击此处签字')
  // The pad is still empty, so the app must ask for a signature instead of accepting a blank
  // picture.
  await press(page, '确定')
  await page.getByText('请先签字').waitFor()
  await sign(page)
  await press(page, '确定')
  await page.getByAltText('我的签名').waitFor()
  await press(page, '确认')
  await page.getByText('确认成功').waitFor()
  // The list must hold exactly one file, so the attempt with the empty pad has stored nothing.
  expect(files.all.map(file => file.fileName)).toEqual([expect.stringMatching(/^签字-.+\.png$/)])
  await press(page, '返回')
  await press(page, '已收藏', 'tab')
  await rowOf(page, '讨论修路方案').waitFor()

  await signIn(page, member.userName, HUB)
  await rowOf(page, '讨论修路方案').getByRole('button', { name: '请假' }).click()
  await press(page, '确认')
  await sees(page, '请选择开始时间')
  await sees(page, '请选择结束时间')
  await choose(page, '请假类型', '事假')
  await chooseDate(page, '开始时间', '2020')
  await chooseDate(page, '结束时间', '2021')
  await press(page, '确认')
  // The question names the start of the absence, 2020, and not its end, 2021.
  await sees(page, /^2020-.*已经过去，仍要提交吗？/)
  await press(page, '取消')
  await chooseDate(page, '开始时间', '2049')
  await chooseDate(page, '结束时间', '2050')
  await field(page, '请假事由').fill('带孩子看病')
  // The reply to the request gets lost, yet the page must still report success and not leave the
  // user in doubt.
  platform.trouble('addWorkMsgLeave', 'lost')
  await press(page, '确认')
  await sees(page, '提交请假成功')

  await signIn(page, 'test3', HUB)
  await press(page, '已发通知', 'tab')
  // The notice has 7 recipients. Only `test4` has signed, which leaves 6, and the member who asks
  // to be excused still counts among those 6.
  await rowOf(page, '讨论修路方案').getByText('共7人（1人已确认、6人未确认）').click()
  await page.getByText('1人待审批').click()
  await press(page, '通过')
  await page.getByText(`确定要通过${member.realName}的请假吗？`).waitFor()
  await press(page, '确定')
  await page.getByText('审批成功').waitFor()

  // Back as the member who asked, to see that the approval reaches them.
  await signIn(page, member.userName, HUB)
  await rowOf(page, '讨论修路方案').getByRole('button', { name: '请假' }).click()
  await page.getByText('申请通过').waitFor()
})

it.for([
  ['test3', 'approval', '暂无'],
  ['test4', 'leave', '该信息不存在或已删除'],
] as const)('shows %s no request to be excused from another notice if the address of the page "%s" names no notice', async ([who, name, words], { page }) => {
  // The address has no `id`. The list for the approver is then empty, while the villager's page
  // says that the notice does not exist.
  await signIn(page, who, `${NOTICES}/leave/${name}`)
  await sees(page, words)
})

it('after a lost reply, closes the rejection form when the app finds that the request to be excused was rejected', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  // This is the stored object, so its `status` at the end of the test shows what the service has
  // recorded.
  const leave = leaves.all.find(({ status }) => status === leaveState.pending)!
  await signIn(page, 'test3', `${NOTICES}/leave/approval?id=${leave.messageId!.value}`)
  await press(page, '驳回')
  platform.trouble('updateWorkMsgLeave', 'lost')
  // Set after the list has loaded, so that it hits the app's attempts to find out what became of
  // the rejection. Two of them fail, and the app has to tell the user that it does not know yet.
  platform.trouble('findWorkMsgLeavePage', 'lost', 2)
  await press(page, '提 交')
  await press(page, '我知道了')
  // Nobody taps 提 交 again: the form has to close by itself once the app learns that the rejection
  // was stored.
  await page.getByRole('button', { name: '提 交' }).waitFor({ state: 'hidden' })
  expect(leave.status).toBe(leaveState.rejected)
})

it('if the rejection of a request to be excused fails, does not mistake a colleague\'s rejection for the user\'s own', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  const leave = leaves.all.find(({ status }) => status === leaveState.pending)!
  await signIn(page, 'test3', `${NOTICES}/leave/approval?id=${leave.messageId!.value}`)
  await press(page, '驳回')
  platform.trouble('updateWorkMsgLeave', { http: 504 })
  await press(page, '提 交')
  // Stores a rejection by `test2` while the user's own has failed. The status alone would look
  // like the user's success; only `approvalUserId` tells the two apart.
  Object.assign(leave, { status: leaveState.rejected, approvalUserId: { value: accountOf('test2').userId } })
  // The app must say that the rejection may have succeeded, and not claim that it has.
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await page.getByRole('button', { name: '提 交' }).waitFor({ state: 'hidden' })
})

it('removes a request to be excused from the list when its approval is refused because it was withdrawn', async ({ page, allowedErrors }) => {
  allowedErrors.push(/该请假已处理/)
  const leave = leaves.all.find(({ status }) => status === leaveState.pending)!
  await signIn(page, 'test3', `${NOTICES}/leave/approval?id=${leave.messageId!.value}`)
  const request = top(page).locator('section', { hasText: `${leave.createRealName}提交的请假` })
  // The request must be on the screen before it is withdrawn in the store. Otherwise the list
  // could load without it, and there would be nothing to approve.
  await request.waitFor()
  leave.status = leaveState.revoked
  await request.getByRole('button', { name: '通过' }).click()
  await press(page, '确定')
  await sees(page, '该请假已处理')
  await request.waitFor({ state: 'detached' })
})

// Runs the same test for both dialogs: each row gives the button that opens the dialog, the button
// that confirms it, and what must then be stored.
for (const [decision, confirm, decided] of [
  ['通过', '确定', { status: leaveState.approved }],
  ['驳回', '提 交', { status: leaveState.rejected, returnReason: '人手不够' }],
] as const) {
  it(`keeps the dialog "${decision}" open when the decision on another request to be excused has been stored`, async ({ page }) => {
    const leave = leaves.all.find(({ status }) => status === leaveState.pending)!
    // A second pending request for the same notice. `leaveId` is cleared so that the copy does not
    // share the id of the original, and the new name tells the two sections apart.
    const next = leaves.add({ ...leave, leaveId: undefined, createRealName: '欧阳新' })
    await signIn(page, 'test3', `${NOTICES}/leave/approval?id=${leave.messageId!.value}`)
    const buttonOf = (name: string, text: string) => top(page).locator('section', { hasText: `${name}提交的请假` }).getByRole('button', { name: text })
    // Holds back the reply to the first decision, so that it arrives while the dialog for the
    // second request is open.
    const release = await hold(page, 'updateWorkMsgLeave')
    await buttonOf(leave.createRealName, '通过').click()
    await press(page, '确定')
    await buttonOf('欧阳新', decision).click()
    if (decision === '驳回')
      await page.getByPlaceholder('请输入驳回原因！').fill('人手不够')
    release()
    // Once the first request has left the list, the app has dealt with the late reply. Only then
    // does the next tap prove that the second dialog is still open and still belongs to 欧阳新.
    await buttonOf(leave.createRealName, '通过').waitFor({ state: 'detached' })
    await press(page, confirm)
    // The decision is stored some time after the tap, so the record is polled.
    await expect.poll(() => next).toMatchObject(decided)
  })
}

it('does not carry a reason typed for the request of one person over to that of another', async ({ page }) => {
  const leave = leaves.all.find(({ status }) => status === leaveState.pending)!
  leaves.add({ ...leave, leaveId: undefined, createRealName: '欧阳新' })
  await signIn(page, 'test3', `${NOTICES}/leave/approval?id=${leave.messageId!.value}`)
  const reason = page.getByPlaceholder('请输入驳回原因！')
  // Each round gives the person and the text expected when the form opens. The first round finds
  // it empty, the second finds the reason typed in the first, because it is the same person, and
  // the third finds it empty again for 欧阳新.
  for (const [name, shown] of [[leave.createRealName, ''], [leave.createRealName, '人手不够'], ['欧阳新', '']] as const) {
    await top(page).locator('section', { hasText: `${name}提交的请假` }).getByRole('button', { name: '驳回' }).click()
    expect(await reason.inputValue()).toBe(shown)
    await reason.fill('人手不够')
    await press(page, '取消')
    // Without this wait, the next round could read the field of the dialog that is still closing.
    await reason.waitFor({ state: 'hidden' })
  }
})

/**
 * Fills in a meeting notice to one group but does not send it, so that the caller can disturb the
 * service first. Must start where the button 写通知 is shown. The date in 2050 keeps the question
 * about a past meeting away, and the fixed title is the one that `sent` counts.
 */
async function write(page: Page, group: string) {
  await press(page, '写通知')
  await choose(page, '收件人')
  await page.getByRole('checkbox', { name: group }).click()
  await press(page, '保存')
  await choose(page, '通知类型', '会议通知')
  await choose(page, '会议类型', '村民代表大会')
  await chooseDate(page, '会议时间', '2050-12-30 08:30')
  await fill(page, { 会议名称: '讨论修路方案', 内容: '请每户来一人。', 地点: '村委会二楼' })
}

/**
 * Counts the stored notices with the title that `write` gives, so a notice that was sent twice
 * counts as 2.
 */
const sent = () => notices.all.filter(({ messageTitle }) => messageTitle === '讨论修路方案').length

it('sends a notice only once although the reply is lost, and asks before it resends a notice that may have arrived', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  await signIn(page, 'test3', HUB)
  await write(page, '种植能手')
  platform.trouble('addWorkMsgNotice', 'lost')
  await press(page, '确认')
  // The button 写通知 is on top again when the form has closed, which must happen without a question,
  // because the app can find out that the notice arrived.
  await onTop(page, '写通知').waitFor()

  // This notice differs from the first only in its group, so the app must not take the one already
  // stored for it.
  await write(page, '秧歌队')
  // This time the service answers with an error and stores nothing, so the count stays at 1.
  platform.trouble('addWorkMsgNotice', { http: 504 })
  await press(page, '确认')
  await press(page, '我知道了')
  // The app cannot find out whether the notice has arrived, so it asks before it sends the notice again, even if the user has left the form
  // and written it anew.
  async function answer(text: string) {
    await press(page, '确认')
    await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
    expect(sent()).toBe(1)
    await press(page, text)
  }
  // Cancelling leaves the count at 1. Leaving the form and writing the same notice again must not
  // silence the question, and only 确定 raises the count to 2.
  await answer('取消')
  await press(page, '返回')
  await write(page, '秧歌队')
  await answer('确定')
  await onTop(page, '写通知').waitFor()
  expect(sent()).toBe(2)
})

it('keeps the recipients of a notice when the user adds one, even if the groups fail to load, and asks before it invites them to a past meeting', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  // Villagers without a `userId` are left out, because the request at the end is checked by user
  // ids.
  const [first, second] = villagers.all.filter(({ userId, area }) => userId && area === accountOf('test3').areaCode)
  async function add(name: string) {
    await choose(page, '收件人')
    await page.getByPlaceholder('请输入关键词').last().fill(name)
    await press(page, '搜索')
    await page.getByRole('checkbox', { name }).click()
    await press(page, '保存')
  }
  await signIn(page, 'test3', HUB)
  await write(page, '种植能手')
  await add(first!.realName)
  // From here on the groups cannot be loaded. Adding the second person opens the selection again,
  // and must not drop the group that was chosen while they could be.
  platform.trouble('findCountryPersonGroupPage', 14, Infinity)
  await add(second!.realName)
  await sees(page, `1个群组、2人：种植能手,${first!.realName},${second!.realName}`)

  await chooseDate(page, '会议时间', '2021-01-01 08:30')
  await press(page, '确认')
  await sees(page, '2021-01-01 08:30已经过去，仍要提交吗？')
  // Nothing may be stored before the user has answered the question.
  expect(sent()).toBe(0)
  await press(page, '确定')
  await sees(page, '发送通知成功')
  // `[{}]` accepts any group but requires exactly one. The people must appear in the order in
  // which they were added.
  expect(platform.lastRequest(messageService, 'addWorkMsgNotice')).toMatchObject({ groupsList: [{}], usersList: [{ value: first!.userId }, { value: second!.userId }] })

  // The next notice starts without recipients.
  await press(page, '写通知')
  await choose(page, '收件人')
  await press(page, '保存')
  await sees(page, '请至少选择一条')
})

it('tells the user that "select all" selects only the people listed so far, and tells two people with the same name apart', async ({ page }) => {
  // `index % 29` is 0 for 0 and 29, so the first and the last person are both called 张玉勇. Their
  // numbers end in 10 and 39, which gives the endings 0010 and 0039 expected below.
  const people = Array.from({ length: 30 }, (_, index) => ({ userId: `${index}`, realName: index % 29 ? `村民${index}` : '张玉勇', mobilePhone: `138000000${index + 10}` }))
  // Serves pages of 20: page 1 holds indices 0 to 19, and page 2 the remaining 20 to 29.
  platform.answer(zaraService, { findCountryFarmerUserIdPage: ({ curPage }) => ({ resultsList: people.slice((curPage - 1) * 20, curPage * 20), recordCount: 30 }) })
  await signIn(page, 'test3', `${NOTICES}/modules/addresser`)
  // Nobody is selected yet, hence the 0. The tap selects the 20 people of the first page.
  await press(page, '全选已列出的(0)', 'checkbox')
  // 村民19 is the last of the first page, so scrolling to it makes the list load the second.
  await onTop(page, '村民19').scrollIntoViewIfNeeded()
  await onTop(page, '张玉勇（尾号0039）').waitFor()
  await onTop(page, '张玉勇（尾号0010）').waitFor()
  // With all 30 people listed, the label no longer speaks of those listed so far. The box must be
  // unchecked, because the 10 new people are not selected.
  await onTop(page, '全选(').waitFor()
  expect(await page.getByRole('checkbox', { name: '全选' }).getAttribute('aria-checked')).toBe('false')
})

it('sends a notice only once although the user leaves before the reply and writes the same notice again', async ({ page }) => {
  // The clock has to be installed before the app loads, so that the app's timers run on it and can
  // be moved forward below.
  await page.clock.install()
  await signIn(page, 'test3', HUB)
  await write(page, '种植能手')
  const release = await hold(page, 'addWorkMsgNotice')
  await press(page, '确认')
  // The notice is already stored, although its reply is held back.
  await expect.poll(sent).toBe(1)
  await page.clock.fastForward(11_000)
  await press(page, '返回')
  await write(page, '种植能手')
  // The first request is still without a reply. The app must recognise the same notice and report
  // success instead of storing another.
  await press(page, '确认')
  await sees(page, '发送通知成功')
  await onTop(page, '写通知').waitFor()
  release()
  await elapse(page)
  // Counted only after the late reply has come in, so that a second notice caused by it would show
  // up too.
  expect(sent()).toBe(1)
})

it('shows a county leader the figures of the whole county, and those of a village after they select it', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  await signIn(page, 'test1')
  // Holds back the county's name, so that the pages open without it.
  const release = await hold(page, 'getAreaName')
  await press(page, '乡村治理')
  // The notices can be opened before the county's name is loaded.
  await press(page, '通知')
  await press(page, '返回')
  await press(page, '村情概况')
  // Until the name arrives, the page has to do with the general words 所在区域. The heading with the
  // county follows after `release()`.
  await sees(page, '所在区域')
  release()
  await page.getByRole('heading', { name: 'Wenlo县-村情概况' }).waitFor()
  await page.goBack()
  await press(page, '返回')
  // The failure lasts until the count is set to 0 below, so the message to retry stays until then.
  platform.trouble('findDictionary', 14, Infinity)
  await press(page, '乡村治理')
  await press(page, 'Wenlo县')
  await sees(page, '加载失败，点击重试')
  platform.trouble('findDictionary', 14, 0)
  await press(page, '加载失败，点击重试')
  await press(page, '石桥村')
  await press(page, '补贴查询')
  await page.getByText('功能开发中').waitFor()
  await press(page, '村情概况')
  await page.getByRole('heading', { name: '石桥村' }).waitFor()
})

it('shows the place and type of a notice whatever the service sends as its area and type name, and shows that the reader has confirmed it, also after a reload and on another phone', async ({ page, phoneOf }) => {
  const { userId } = accounts.all.find(account => account.userName === 'test4')!
  const receipt = receipts.all.find(receipt => receipt.userId === userId && notices.get(receipt.messageId).activeType)!
  const notice = notices.get(receipt.messageId)
  // Kept before the next statement empties it, because the page must still show this name.
  const { activeName } = notice
  // Puts a code where the name of the area would be and removes the name of the type. The page
  // then has to show the address and find the name of the type in another way.
  Object.assign(notice, { messageArea: '990121100201', activeName: '', acticeAddress: '小学操场', confirmType: '1' })
  platform.trouble('updateWorkMsgDetail', 'hang')
  await signIn(page, 'test4', `${NOTICES}/collectNoticedetail/collectNoticedetail?id=${notice.messageId!.value}`)
  await page.getByText('小学操场').waitFor()
  await page.getByText(activeName, { exact: true }).waitFor()
  const address = page.url()
  // Slows the replies down only now that the page is open, so that the user can leave before the
  // confirmation is answered.
  platform.options.latency = 500
  await press(page, '确认收到')
  // The user goes back before the service has replied.
  await press(page, '返回')
  await page.getByText('确认成功').waitFor()
  await page.goto(address)
  await page.getByRole('button', { name: '已确认' }).waitFor()
  await page.reload()
  await page.getByRole('button', { name: '已确认' }).waitFor()
  // Opens the same page, named by the part of the address after `#`, on another phone. Nothing
  // kept on the first phone can help there, so the confirmation must come from the service.
  await sees(await phoneOf('test4', address.split('#')[1]), '已确认')
  // Only the sender may load the names and phone numbers of the recipients.
  expect(platform.lastRequest(messageService, 'findWorkMsgDetailList')).toBeUndefined()
})

it('lets the user sign on a phone that rotates the screen, with a thumb and the palm resting on the pad, and clears what was written before', async ({ page }) => {
  const { userId } = accounts.all.find(account => account.userName === 'test4')!
  const notice = notices.get(receipts.all.find(receipt => receipt.userId === userId)!.messageId)
  // This value makes the page ask for a signature, unlike the `1` in the test above, which gives a
  // plain button.
  notice.confirmType = '2'
  await signIn(page, 'test4', `${NOTICES}/collectNoticedetail/collectNoticedetail?id=${notice.messageId!.value}`)
  await press(page, '签字确认')
  await press(page, '点击此处签字')
  await sign(page)
  const { width, height } = page.viewportSize()!
  // Swapping width and height stands for the rotation. It must clear the pad, so 确定 is refused
  // although a stroke was drawn before.
  await page.setViewportSize({ width: height, height: width })
  await press(page, '确定')
  await page.getByText('请先签字').waitFor()
  // Playwright's own touchscreen can only tap. Resting fingers need raw touch events, sent over
  // the DevTools protocol.
  const screen = await page.context().newCDPSession(page)
  const touch = async (type: 'touchStart' | 'touchEnd', ...touchPoints: { x: number, y: number, id: number }[]) => void await screen.send('Input.dispatchTouchEvent', { type, touchPoints })
  const thumb = { x: 100, y: 250, id: 0 }
  await touch('touchStart', thumb)
  // The thumb lies on the screen before the stroke begins, and the palm joins it halfway. The
  // event lists both points because the thumb is still down. Neither may interrupt the stroke or
  // leave a mark, which would make the picture larger than expected.
  await sign(page, { x: 40, y: 80 }, { x: 340, y: 100 }, () => touch('touchStart', thumb, { x: 300, y: 250, id: 1 }))
  await touch('touchEnd')
  await press(page, '确定')
  const signature = page.getByAltText('我的签名')
  await signature.waitFor()
  // The stroke is 300 px wide and 20 px high, and the picture has a margin of 12 px.
  expect(await signature.evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])).toEqual([324, 44])
})

it('marks a notice as unread only if neither its own status nor that of the reader\'s receipt says that it was read', async ({ page }) => {
  // Three notices cover the cases: no status at all, read by its own `status`, and read by
  // `readStatus`. Only the first may be marked.
  platform.answer(messageService, {
    findWorkMsgNoticeReceivePage: () => ({ resultsList: [{ messageTitle: '未读' }, { messageTitle: '停水', status: true }, { messageTitle: '停电', readStatus: true }] }),
  })
  await signIn(page, 'test4', HUB)
  // `count()` does not wait, so the list must be on the screen before the marks are counted.
  await rowOf(page, '停电').waitFor()
  expect(await page.getByLabel('未读').count()).toBe(1)
})

it('requires the type of a meeting, and lets the user reload the list of types if it could not be loaded', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  await signIn(page, 'test3', HUB)
  await press(page, '写通知')
  await page.getByRole('button', { name: '通知类型 ' }).click()
  await page.getByRole('option', { name: '工作通知' }).waitFor()
  // Set after the types of notice have been listed, so that it hits the list of meeting types,
  // which is loaded once 会议通知 is chosen.
  platform.trouble('findDictionary', 14)
  await page.getByRole('option', { name: '会议通知' }).click()
  await press(page, '确认')
  await sees(page, '请选择类型')
  await press(page, '加载失败，点击重试')
  await choose(page, '会议类型', '党课')
  await page.getByRole('button', { name: '会议类型 党课' }).waitFor()
})

it('sends no answer without words', async ({ page }) => {
  // The service would accept any answer, so only the form itself can stop an empty one.
  platform.answer(messageService, { addWorkMsgAnswer: () => ({}) })
  const { messageId } = receipts.all.find(({ userId }) => userId === accountOf('test4').userId)!
  await signIn(page, 'test4', `${NOTICES}/collectNoticedetail/collectNoticedetail?id=${messageId!.value}`)
  await press(page, '回复')
  for (const words of ['', ' \n']) {
    await fill(page, { '请输入您的意见！': words })
    await press(page, '提 交')
    await sees(page, '请输入回复内容')
    // The message of the first round must be gone, or the second round would take it for its own.
    await text(page, '请输入回复内容').waitFor({ state: 'hidden' })
  }
  expect(platform.lastRequest(messageService, 'addWorkMsgAnswer')).toBeUndefined()
})

it('sends no request to be excused that does not end after it begins, and begins the choice of the end at the start', async ({ page }) => {
  // No request exists yet for this notice, and the service would accept one, so a refusal can only
  // come from the form.
  platform.answer(messageService, { addWorkMsgLeave: () => ({}), findWorkMsgLeaveList: () => ({}) })
  await signIn(page, 'test4', `${NOTICES}/leave/leave?id=1`)
  await chooseDate(page, '开始时间', '2050-03-01 08:30')
  // Accepts the end that the picker proposes. It equals the start, 08:30, and an absence without
  // duration must be refused.
  await chooseDate(page, '结束时间')
  await press(page, '确认')
  await sees(page, '结束时间要晚于开始时间')
  expect(platform.lastRequest(messageService, 'addWorkMsgLeave')).toBeUndefined()
  await chooseDate(page, '结束时间', '2050-03-01 10')
  await press(page, '确认')
  await sees(page, '提交请假成功')
  // Only the hour 10 was chosen, so the minutes 30 come from the start: the end is 10:30 on 1
  // March, as months count from 0. The field `seconds` holds milliseconds here, as `getTime()`
  // returns them.
  expect(platform.lastRequest(messageService, 'addWorkMsgLeave')).toMatchObject({ endDate: { seconds: new Date(2050, 2, 1, 10, 30).getTime() } })
})

it('says that a public notice has no content if the reply is empty', async ({ page }) => {
  platform.answer(cmsService, { getArticleDetail: () => ({}) })
  await signIn(page, 'test4', '/pages/government/villageManage/notice/detail?id=1')
  await page.getByText('暂无内容').waitFor()
})
