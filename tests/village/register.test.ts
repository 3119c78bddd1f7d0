/*
 * Drives the app in a browser through the register of a village: its people, their households and
 * their groups. The tests compare what the page shows with the records in `villagers` and
 * `groups`, which stand behind the simulated platform and can be read or changed directly.
 * `platform.trouble` makes calls fail, `platform.answer` replaces replies and `hold` delays them,
 * so each must be set up before the tap that causes the call. Many checks read the page without
 * waiting, and therefore follow a step that waits for the new content.
 */
import type { Page } from 'playwright-core'
import { identityNumber } from '@platform/identity-number'
import { accountOf } from '@platform/users'
import { groups } from '@platform/zara/person-groups'
import { villagers } from '@platform/zara/villagers'
import { zaraService } from '@proto/zara/service'
import { choose, elapse, expect, hold, it, platform, press, sees, signIn, text, top } from '../app'

const VILLAGE = '990121100201'

async function openRegister(page: Page) {
  await signIn(page, 'test3')
  await press(page, '乡村治理')
  await press(page, '人员管理')
}

/**
 * Labels must match exactly, since a label is otherwise found by any part of its text. The fields
 * are filled one after another, in the order of the object's keys.
 */
async function fill(page: Page, fields: Record<string, string>) {
  for (const [label, text] of Object.entries(fields))
    await page.getByLabel(label, { exact: true }).fill(text)
}

/** Searches for a person by name in the filter sheet. */
async function find(page: Page, name: string) {
  await press(page, '筛选')
  // Without `exact`, this would also match the text 没有更多了 at the end of the list.
  await page.getByText('更多', { exact: true }).click()
  await fill(page, { 姓名: name })
  await press(page, '确定')
}

/**
 * Reads the rows that are there at this moment and does not wait, so a caller must first wait for
 * the list, or poll.
 */
const shownNames = async (page: Page) => (await page.locator('.person-name').allTextContents()).map(name => name.trim())

/** Scrolls to the end of the list, and taps the retry button if a page of the list has failed to load. */
async function scrollToEnd(page: Page) {
  // The wheel scrolls whatever is under the pointer, so the pointer has to be over the list first.
  await page.mouse.move(180, 400)
  // The loop has no limit of its own: if the end mark never appears, only the time limit of the
  // test stops it.
  while (!await page.getByText('没有更多了').isVisible()) {
    await page.mouse.wheel(0, 1500)
    await elapse(page, 50)
    // `isVisible` answers at once. A failure that shows up a moment later is handled in the next
    // round.
    if (await page.getByRole('button', { name: '加载失败，点击重试' }).isVisible())
      await press(page, '加载失败，点击重试')
  }
}

it('adds a villager, moves them to another household and deletes them, and updates the numbers of people and households', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const [head] = villagers.all
  await openRegister(page)
  await page.getByText('196人').waitFor()
  await page.getByText('46户').waitFor()
  await press(page, '人员查询')
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增' }).click()
  // The form is sent empty first, to see that the name is asked for.
  await press(page, '确认')
  await sees(page, '请输入姓名')
  // The identity number is wrong on purpose. The weighted sum of its first 17 digits is 298, which
  // leaves 1 when divided by 11, so the last character would have to be 0, not 1.
  await fill(page, { 姓名: '欧阳新', 身份证号: '990121199003070011', 联系方式: '13711112222', 户号: '100201999' })
  await choose(page, '与户主关系', '户主')
  await choose(page, '学历', '高中')
  await choose(page, '婚姻状况', '未婚')
  await press(page, '添加标签')
  await page.getByRole('checkbox', { name: '外出务工' }).click()
  await page.getByRole('checkbox', { name: '党员' }).click()
  // The form behind the dialog has a button of the same name. The tap is therefore limited to the
  // dialog, and the form is sent only after the dialog has gone.
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await press(page, '确认')
  await sees(page, '请填写正确的身份证号码')
  await fill(page, { 身份证号: identityNumber('990121', '19900307', 1) })
  // The reply to the save gets lost, yet the user must still be told that the villager was saved.
  platform.trouble('saveCountryFarmer', 'lost')
  await press(page, '确认')
  await page.getByText('保存成功').waitFor()
  // The list has to be requested again after the save, still for the user's own village.
  await expect.poll(() => platform.lastRequest(zaraService, 'findCountryFarmerPage')).toMatchObject({ areaCode: VILLAGE })

  await find(page, '欧阳')
  await page.getByText('全部人员(1人)').waitFor()
  await page.getByText('外出务工').waitFor()
  await press(page, '欧阳新')
  // Nobody else has the household number 100201999, so the new villager forms a household of one.
  await page.getByRole('tabpanel').getByText('1人', { exact: true }).waitFor()
  await press(page, '编辑')
  // Moves the villager into the household of `head`, and so leaves their former household empty.
  await fill(page, { 户号: head!.familyNo })
  await choose(page, '与户主关系', '兄弟姐妹')
  await press(page, '确认')
  await page.getByText('保存成功').waitFor()
  // The list is reloaded without the filter, and its back button leads to the home screen.
  await page.getByText('全部人员(197人)').waitFor()
  await press(page, '返回')
  await page.getByText('县域概况').waitFor()

  await openRegister(page)
  await page.getByText('197人').waitFor()
  // There is one person more than at the start, but the number of households is the same: the new
  // one lost its only member when they moved.
  await page.getByText('46户').waitFor()
  await press(page, '人员查询')
  await find(page, head!.realName)
  await press(page, head!.realName)
  // The five people are the newcomer and the four who were in the household before.
  await page.getByText('5人', { exact: true }).waitFor()
  await page.getByRole('tab', { name: '家庭成员' }).click()
  await page.getByText('欧阳新').waitFor()
  await page.goBack()

  await find(page, '欧阳新')
  await page.getByText('全部人员(1人)').waitFor()
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '删除' }).click()
  // Selecting everything is right only because the search has narrowed the list to one person.
  // Without the filter, this would delete the whole village.
  await page.getByText('全选(0)').click()
  await press(page, '删除')
  await press(page, '确定')
  await page.getByText('全部人员(196人)').waitFor()
})

it('shows a village head who lives in another village the people and groups of the village they are responsible for', async ({ page }) => {
  const village = '990121100202'
  // The area must change before the user signs in. From then on, every page has to show 东坡村
  // instead of 柳湾村.
  accountOf('test3').areaCode = village
  // Despite the name of the field, the value 1 marks the people whom the register lists and
  // counts.
  const people = villagers.all.filter(({ area, isCancellation }) => area === village && isCancellation === '1')
  await signIn(page, 'test3', '/pages/user/user')
  // Waits until the user's status has arrived before leaving the page.
  await text(page, '已认证').waitFor()
  await press(page, '首页', 'tab')
  await press(page, '乡村治理')
  await press(page, '人员管理')
  await sees(page, '东坡村-人员管理')
  await press(page, '人员查询')
  await sees(page, `全部人员(${people.length}人)`)
  await page.goBack()
  await press(page, '群组管理')
  await sees(page, '东坡村党支部班子')
  await page.goBack()
  await page.goBack()
  await press(page, '通知')
  await press(page, '写通知')
  await choose(page, '收件人')
  // The names are joined into one pattern of alternatives, so it is enough that one person of the
  // village is offered as a recipient.
  await sees(page, '东坡村党支部班子', new RegExp(people.map(({ realName }) => realName).join('|')))
})

// The pattern matches any message that is not empty, because failing calls are the point of this
// test.
it.extend({ allowedErrors: [/./] })('lists each of 45 people exactly once on a slow connection with failing calls', async ({ page }) => {
  const people = villagers.all.filter(({ area, isCancellation }) => area === VILLAGE && isCancellation === '1')
  // Deletes everyone after the first 45, and so leaves a list of known length.
  villagers.delete(people.slice(45).map(({ farmerId }) => farmerId))
  platform.options.latency = 300
  await openRegister(page)
  await press(page, '人员查询')
  await page.getByText('全部人员(45人)').waitFor()
  // Set only after the first rows have arrived, so that the failures hit the loading of further
  // rows.
  platform.trouble('findCountryFarmerPage', 14, 2)
  await scrollToEnd(page)
  const names = await shownNames(page)
  // Sorting ignores the order but keeps duplicates, so a person who is missing and a person who is
  // listed twice both make the test fail. Comparing sets would miss the second case.
  expect(names.toSorted()).toEqual(people.slice(0, 45).map(({ realName }) => realName).toSorted())

  // Going back from a person's page reloads the list, which must still be the same.
  await press(page, names.at(-1)!)
  await page.getByText('基本信息').waitFor()
  await page.goBack()
  await page.getByText('没有更多了').waitFor()
  // This time the order counts too: the reloaded list must equal the first one row by row.
  expect(await shownNames(page)).toEqual(names)
})

it('keeps the place in a long list after a deletion', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/villageManage/personManage/personQuery/personQuery')
  await scrollToEnd(page)
  const count = (await shownNames(page)).length
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '删除' }).click()
  // Counts from the end, to delete somebody far down the list. Near the top, a list that jumps
  // back to its start would be harder to notice.
  await page.getByRole('checkbox').nth(-2).click()
  await press(page, '删除')
  await press(page, '确定')
  // All other rows must still be there: of 196 rows, 195 remain. A list that starts again with its
  // first rows only would be much shorter.
  await expect.poll(async () => (await shownNames(page)).length).toBe(count - 1)
})

it('stops the spinner below a long list until the next rows are loading: out of sight, it would drain the battery', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/villageManage/personManage/personQuery/personQuery')
  // Includes the animations of the elements inside the spinner. A paused animation does not count
  // as turning.
  const isTurning = () => top(page).locator('.van-loading').evaluate(spinner => spinner.getAnimations({ subtree: true }).some(({ playState }) => playState === 'running'))
  await expect.poll(isTurning).toBe(false)
  // Must come before scrolling, which triggers the request. While the reply is held back, the
  // spinner stays long enough to be observed.
  const release = await hold(page, 'findCountryFarmerPage')
  await top(page).locator('.van-loading').scrollIntoViewIfNeeded()
  await expect.poll(isTurning).toBe(true)
  release()
})

it('creates a group only once although the reply is lost, adds only people with an account, and deletes the group', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  await openRegister(page)
  await press(page, '群组管理')
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增群组' }).click()
  await press(page, '确认')
  await sees(page, '请输入群组名称')
  await page.getByPlaceholder('群组名称').fill('护校队')
  // The group is stored although the app gets no reply, so sending it again blindly would create a
  // second one.
  platform.trouble('addCountryPersonGroup', 'lost')
  await press(page, '确认')
  await sees(page, '添加成功')
  await page.getByText('护校队').waitFor()

  await press(page, '编辑护校队')
  await page.getByText('群组成员(0人)').waitFor()
  await press(page, '添加成员')
  const unregistered = page.getByRole('checkbox', { name: '该用户未注册' }).first()
  // The tap must have no effect, since a person without an account cannot become a member.
  await unregistered.click()
  expect(await unregistered.getAttribute('aria-checked')).toBe('false')
  const [first, second] = villagers.all
  await page.getByPlaceholder('请输入姓名').fill(first!.realName)
  await press(page, '搜索')
  await page.getByRole('checkbox', { name: first!.realName }).click()
  await page.getByPlaceholder('请输入姓名').fill(second!.realName)
  await press(page, '搜索')
  // The first person disappears once the second search has taken effect. Only then is the second
  // one ticked.
  await page.getByRole('checkbox', { name: first!.realName }).waitFor({ state: 'hidden' })
  await page.getByRole('checkbox', { name: second!.realName }).click()
  // The search now hides the first person, but they must stay selected.
  await page.getByText(`已选2人 ${first!.realName}、${second!.realName}`).waitFor()
  await press(page, '确认')
  await page.getByText('群组成员(2人)').waitFor()
  await press(page, '移除成员')
  // Takes the last search field and, below, the last search button, in case the page holds more
  // than one of each.
  await page.getByPlaceholder('请输入姓名').last().fill(second!.realName)
  await page.getByRole('button', { name: '搜索' }).last().click()
  // Combines both conditions on one element: a checkbox that itself contains the name. The name
  // elsewhere on the page does not matter.
  await page.getByRole('checkbox').and(page.getByText(first!.realName)).waitFor({ state: 'hidden' })
  await page.getByRole('checkbox', { name: second!.realName }).click()
  // The user can rename the group while the list of its members is still being reloaded.
  const release = await hold(page, 'findCountryPersonsGroupsList')
  await press(page, '确认')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await fill(page, { 群组名称: '护学队' })
  await press(page, '保存')
  await page.getByText('修改成功').waitFor()
  // The delayed list of members arrives only after the new name was saved.
  release()

  await page.getByText('护学队').click()
  // The phone number shows that the first person is still a member after the second was removed
  // and the group renamed.
  await page.getByText(first!.mobilePhone).waitFor()
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '删除群组' }).click()
  await page.getByRole('checkbox', { name: '护学队' }).click()
  await press(page, '删除')
  await page.getByText('删除成功').waitFor()
  await expect.poll(() => page.getByText('护学队').count()).toBe(0)

  // Uses the name of the first attempt again. That group was renamed and deleted, so the app must
  // create a new one and not take the name for something already stored.
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增群组' }).click()
  await page.getByPlaceholder('群组名称').fill('护校队')
  await press(page, '确认')
  await page.getByRole('button', { name: '编辑护校队' }).waitFor()
})

it('lists all groups, even if the service sends short pages and tells their number only with the first one', async ({ page }) => {
  platform.answer(zaraService, {
    // Each reply has at most five groups, whatever size the app asks for. On the first page the
    // condition is false, and spreading `false` adds nothing, so the true total stays. From the
    // second page on, the total is overwritten with 0. An app that trusts the latest total, or
    // stops at a short page, would miss groups.
    findCountryPersonGroupPage: req => ({ ...groups.page({ ...req, pageSize: 5 }, { area: 'prefix' }), ...req.curPage > 1 && { recordCount: 0 } }),
  })
  await openRegister(page)
  await press(page, '群组管理')
  // The expected groups are selected with the same prefix rule as the replies above.
  for (const { groupName } of groups.find({ area: VILLAGE }, { area: 'prefix' }))
    await page.getByRole('button', { name: `编辑${groupName}` }).waitFor()
})

it('stores a group only once although the reply is lost, and shows it, even if the service lists new groups last', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  // Counts in the platform's own records, so that a duplicate is found even if the page does not
  // show it.
  const count = () => groups.all.filter(({ groupName }) => groupName === '护校队').length
  // Passes the request on unchanged, which puts a new group at the end of the list instead of the
  // beginning.
  platform.answer(zaraService, { findCountryPersonGroupPage: req => groups.page(req, { area: 'prefix' }) })
  await openRegister(page)
  await press(page, '群组管理')
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增群组' }).click()
  await page.getByPlaceholder('群组名称').fill('护校队')
  platform.trouble('addCountryPersonGroup', 'lost')
  await press(page, '确认')
  await sees(page, '添加成功')
  await page.getByRole('button', { name: '编辑护校队' }).waitFor()
  expect(count()).toBe(1)

  // The request to store a second group with the same name is lost. The app must not mistake the first group for the second.
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增群组' }).click()
  await page.getByPlaceholder('群组名称').fill('护校队')
  // Unlike a lost reply, this failure comes before anything is stored, and the count below stays
  // at 1.
  platform.trouble('addCountryPersonGroup', { http: 504 })
  await press(page, '确认')
  await press(page, '我知道了')
  expect(count()).toBe(1)
  // The app cannot know whether the last attempt succeeded, so it asks before it sends the same
  // content again.
  await press(page, '确认')
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  await press(page, '确定')
  // After the user has agreed, two groups with the same name are correct.
  await expect.poll(count).toBe(2)
})

it('marks a person as a member of the group if they were added but the reply was lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  await openRegister(page)
  await press(page, '群组管理')
  await press(page, '编辑养老互助组')
  await press(page, '添加成员')
  // The next line reads the boxes without waiting, so at least one must be there first.
  await page.getByRole('checkbox').first().waitFor()
  const listed = (await page.getByRole('checkbox').allTextContents()).join()
  // Takes two people who have an account and are among those on offer. The second one is needed
  // later, when the first is already a member.
  const [member, next] = villagers.all.filter(({ userId, realName }) => userId && listed.includes(realName))
  const box = page.getByRole('checkbox', { name: member!.realName })
  await box.click()
  platform.trouble('addGroupPerson', 'lost')
  // The member list fails as well, so the app cannot find out at once whether the person was
  // added, and has to tell the user.
  platform.trouble('findCountryPersonsGroupsList', 'lost', 2)
  await press(page, '确认')
  await press(page, '我知道了')
  // The person is no longer selected, because they turned out to be a member. Otherwise the next
  // tap would send them again.
  await sees(page, '已选0人')
  await box.getByText('已在群组中').waitFor()

  // While the form is being sent, ticking another person only shows a message.
  await page.getByRole('checkbox', { name: next!.realName }).click()
  // Keeps the form in the state of being sent while another person is ticked.
  const release = await hold(page, 'addGroupPerson')
  await press(page, '确认')
  await page.getByRole('checkbox', { name: /^(?!.*(?:未注册|已在群组中))/ }).last().click()
  // The number must stay at 1: the late tick changes neither the selection nor the request.
  await sees(page, '正在提交，请稍候', '已选1人')
  release()
  await sees(page, '添加人员成功')
  // The array must match in length too, so neither the first person nor the one ticked late may
  // have been sent.
  expect(platform.lastRequest(zaraService, 'addGroupPerson')!.farmerList).toMatchObject([{ realName: next!.realName }])
})

it('removes all selected people from a group, also those that a search has hidden', async ({ page }) => {
  const group = groups.all.find(({ groupName }) => groupName === '养老互助组')!
  const names = group.farmerList.map(({ realName }) => realName)
  // Leave out people with the same name.
  const [first, second] = names.filter(name => names.indexOf(name) === names.lastIndexOf(name))
  await openRegister(page)
  await press(page, '群组管理')
  await press(page, '编辑养老互助组')
  await press(page, '移除成员')
  await page.getByRole('checkbox', { name: first }).click()
  await page.getByPlaceholder('请输入姓名').last().fill(second!)
  await press(page, '搜索')
  await page.getByRole('checkbox', { name: first }).waitFor({ state: 'hidden' })
  await page.getByRole('checkbox', { name: second }).click()
  await sees(page, `已选2人 ${first}、${second}`)
  await press(page, '确认')
  await sees(page, '删除人员成功')
  // Each person has a check of their own. A single negated check for both names would already pass
  // if only one of them were gone.
  expect(group.farmerList.map(({ realName }) => realName)).not.toEqual(expect.arrayContaining([first]))
  expect(group.farmerList.map(({ realName }) => realName)).not.toEqual(expect.arrayContaining([second]))
})

it('shows which of two people with the same name is in a group, also after the other one was removed', async ({ page }) => {
  const group = groups.all.find(({ groupName }) => groupName === '养老互助组')!
  const [first, second] = group.farmerList.map(({ farmerId }) => villagers.get(farmerId))
  // Gives both people the same name before the app loads anything.
  second!.realName = first!.realName
  // The app tells them apart by the last four digits of the phone number: 13711112222 would give
  // 尾号2222.
  const [nameOfFirst, nameOfSecond] = [first, second].map(member => `${member!.realName}（尾号${member!.mobilePhone.slice(-4)}）`)
  await openRegister(page)
  await press(page, '群组管理')
  await press(page, '编辑养老互助组')
  const listed = top(page).getByRole('listitem')
  await listed.getByText(nameOfSecond!).waitFor()
  await press(page, '移除成员')
  await page.getByRole('checkbox', { name: nameOfFirst }).click()
  await press(page, '确认')
  await sees(page, '删除人员成功')
  await listed.getByText(nameOfFirst!).waitFor({ state: 'hidden' })
  // The remaining person keeps the digits after their name, although nobody else in the group has
  // that name any more.
  await listed.getByText(nameOfSecond!).waitFor()
})

it('tells a county leader which village a group belongs to if others have a group with the same name', async ({ page }) => {
  // Without the village in front, the groups of 东坡村 and 柳湾村 are both called 党支部班子.
  groups.all.forEach(group => group.groupName = group.groupName.replace('东坡村', ''))
  await signIn(page, 'test1', '/pages/government/villageManage/personManage/groupMange/groupMange')
  await press(page, '编辑党支部班子（东坡村）')
  // The village in brackets only helps to choose. It is not part of the name, so the group's own
  // page must not show it.
  await page.getByRole('heading', { name: '党支部班子', exact: true }).waitFor()
  await page.goto('/#/pages/government/villageManage/personManage/groupMange/modules/delGroup')
  await sees(page, '党支部班子（东坡村）', '党支部班子（柳湾村）')
  await page.goto('/#/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease')
  await choose(page, '收件人')
  await press(page, '党支部班子（东坡村）', 'checkbox')
  await press(page, '保存')
  await sees(page, '1个群组：党支部班子（东坡村）')
})

it('after a lost reply, reports a new villager as saved at the next tap, without sending them again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout|PERMISSION_DENIED/)
  await signIn(page, 'test3', '/pages/government/villageManage/personManage/personDetail/personEdit')
  await fill(page, { 姓名: '欧阳新', 身份证号: identityNumber('990121', '19900307', 1), 联系方式: '13711112222', 户号: '100201999' })
  await choose(page, '与户主关系', '户主')
  await choose(page, '学历', '高中')
  await choose(page, '婚姻状况', '未婚')
  platform.trouble('saveCountryFarmer', 'lost')
  // The app's attempts to look up the villager fail too, so the first tap ends with a message
  // instead of a result.
  platform.trouble('findCountryFarmerPage', 'lost', 2)
  await press(page, '确认')
  await press(page, '我知道了')
  // Every further save is refused from here on. The success message can therefore only come from
  // finding the villager already stored.
  platform.trouble('saveCountryFarmer', 7, Infinity)
  await press(page, '确认')
  await sees(page, '保存成功')
})

it('applies the filters of a county-wide search to all pages of the result', async ({ page }) => {
  // The codes correspond to the filters chosen below: the village 柳湾村, 01 for 户主 and 1 for 男.
  const matching = villagers.all.filter(({ area, relationShip, gender, isCancellation }) => area === VILLAGE && relationShip === '01' && gender === '1' && isCancellation === '1')
  // Guards the test itself: with a short result, nothing would show whether the filters also apply
  // to later pages.
  expect(matching.length).toBeGreaterThan(20)
  // Education is normally a code, such as 60 for 高中. This record has plain text instead, which the
  // list must show as it is.
  matching[0]!.education = '私塾'
  await signIn(page, 'test1', '/pages/government/totality/countyProfile/countyProfile')
  await page.getByText('按更多条件查询人员').click()
  await page.getByText('全部人员').waitFor()
  await press(page, '查询')
  await choose(page, '行政区划', '柳湾村')
  await page.getByRole('radio', { name: '男' }).click()
  await page.getByText('更多', { exact: true }).click()
  await page.getByRole('checkbox', { name: '户主' }).click()
  await press(page, '确定')
  await page.getByText(`全部人员(${matching.length}人)`).waitFor()
  await scrollToEnd(page)
  await page.getByText('私塾').waitFor()
  // A later page loaded without the filters would add names that are not expected here.
  expect((await shownNames(page)).toSorted()).toEqual(matching.map(({ realName }) => realName).toSorted())
})

it('keeps a villager\'s village and the phone number that a colleague has corrected when a county leader changes their name', async ({ page }) => {
  const villager = villagers.all.find(({ area, mobilePhone }) => area === '990121100202' && mobilePhone)!
  await signIn(page, 'test1')
  await press(page, '乡村治理')
  await page.goto(`/#/pages/government/villageManage/personManage/personDetail/personEdit?id=${villager.farmerId!.value}`)
  await fill(page, { 姓名: '欧阳新' })
  // The colleague's change comes after the form was loaded, so the form still holds the old
  // number.
  villager.mobilePhone = '13711112222'
  await press(page, '确认')
  await sees(page, '内容有更新，请核对后再操作')
  // The first tap only announced the change. The second one saves the typed name together with the
  // colleague's number.
  await press(page, '确认')
  await page.getByText('保存成功').waitFor()
  // The county leader does not belong to this village, so the area must come from the record and
  // not from the user.
  expect(villager).toMatchObject({ realName: '欧阳新', area: '990121100202', mobilePhone: '13711112222' })
})

it('does not report a villager as saved whom a colleague has deleted meanwhile, and keeps what the user has typed', async ({ page }) => {
  const villager = villagers.all.find(({ area, mobilePhone }) => area === VILLAGE && mobilePhone)!
  await signIn(page, 'test3', `/pages/government/villageManage/personManage/personDetail/personEdit?id=${villager.farmerId!.value}`)
  await fill(page, { 姓名: '欧阳新' })
  // Some services reply with an empty record if it was deleted, and with success to a change of it.
  platform.answer(zaraService, { findCountryFarmerById: () => ({}), saveCountryFarmer: () => ({ code: '200' }) })
  await press(page, '确认')
  await sees(page, '该信息不存在或已删除')
  expect(await page.getByLabel('姓名', { exact: true }).inputValue()).toBe('欧阳新')
  // No save may be sent at all, because the service would answer it with success.
  expect(platform.lastRequest(zaraService, 'saveCountryFarmer')).toBeUndefined()
})

it('lets a village head correct a villager without a phone number, a household or an identity number, but not remove a phone number', async ({ page }) => {
  // Finds the first villager without a phone number, then the first one with a number.
  const [child, parent] = [false, true].map(hasPhone => villagers.all.find(({ area, mobilePhone }) => area === VILLAGE && !!mobilePhone === hasPhone)!)
  // This leaves a record that a new villager could not have. The form must accept such old values
  // as long as the user does not touch them.
  Object.assign(child!, { paperNumber: 'E12345678', familyNo: '', relationShip: '' })
  const form = '/pages/government/villageManage/personManage/personDetail/personEdit'
  await signIn(page, 'test3', `${form}?id=${child!.farmerId!.value}`)
  await choose(page, '学历', '高中')
  await press(page, '确认')
  await sees(page, '保存成功')
  expect(child).toMatchObject({ education: '60', paperNumber: 'E12345678', mobilePhone: '', familyNo: '' })

  await page.goto(`/#${form}?id=${parent!.farmerId!.value}`)
  // A missing number is tolerated only if it was missing before. Here the user deletes one, and
  // the form must refuse.
  await fill(page, { 联系方式: '' })
  await press(page, '确认')
  await sees(page, '请填写电话号码')
})

it('shows the age of a baby, but not of an adult without a date of birth', async ({ page }) => {
  const [adult, baby] = villagers.all.filter(({ area }) => area === VILLAGE)
  // Both people get the age 0. Only the date of birth tells a baby from an adult whose age is
  // unknown.
  const household = { area: VILLAGE, familyNo: adult!.familyNo, age: 0 }
  platform.answer(zaraService, {
    findCountryFarmerById: () => ({ ...adult, ...household, birthDate: undefined }),
    findCountryFarmerPage: () => ({ resultsList: [{ ...adult, ...household, birthDate: undefined }, { ...baby, ...household, birthDate: { seconds: Date.now(), nanos: 0 } }], recordCount: 2 }),
  })
  await signIn(page, 'test3', '/pages/government/villageManage/personManage/personQuery/personQuery')
  const agesInList = () => top(page).locator('.person-head').getByText('0岁').count()
  // Counting does not wait, so the rows must be there first.
  await sees(page, baby!.realName)
  // The single match is the baby. A second one would mean that the adult is shown as 0 years old.
  expect(await agesInList()).toBe(1)
  await press(page, adult!.realName)
  await sees(page, '2人')
  expect(await top(page).getByRole('definition').getByText('0岁').count()).toBe(0)
  await press(page, '家庭成员', 'tab')
  await sees(page, baby!.realName)
  expect(await agesInList()).toBe(1)
})

it('lists all members of a large household', async ({ page }) => {
  const members = villagers.all.filter(({ area, isCancellation }) => area === VILLAGE && isCancellation === '1').slice(0, 14)
  // Puts 14 people into one household, and both the number and the list of names must include them
  // all.
  members.forEach(member => member.familyNo = '12')
  await signIn(page, 'test3', `/pages/government/villageManage/personManage/personDetail/personDetail?id=${members[0]!.farmerId!.value}`)
  await sees(page, '14人')
  await press(page, '家庭成员', 'tab')
  await sees(page, members[0]!.realName)
  expect((await shownNames(page)).toSorted()).toEqual(members.map(({ realName }) => realName).toSorted())
})

it('does not count people of another village with the same household number as family', async ({ page }) => {
  // The index picks a different person each time: the first and the second of village 201, and the
  // third of village 202.
  const [person, relative, stranger] = ['990121100201', '990121100201', '990121100202'].map((village, index) => villagers.all.filter(({ area }) => area === village)[index]!)
  for (const one of [person!, relative!, stranger!])
    one.familyNo = '12'
  // The county leader can see both villages, so only the app's own comparison of villages keeps
  // the stranger out.
  await signIn(page, 'test1', `/pages/government/villageManage/personManage/personDetail/personDetail?id=${person!.farmerId!.value}`)
  await sees(page, '2人')
  await press(page, '家庭成员', 'tab')
  await sees(page, relative!.realName)
  // The relative is already visible, so the family has loaded and the absence of the stranger
  // means something.
  expect(await page.getByText(stranger!.realName).count()).toBe(0)
})

it('does not show people as one family who all have "无" as their household number', async ({ page }) => {
  // One person and up to eight others, who share nothing but the entry 无.
  const [person, ...strangers] = villagers.all.filter(({ area }) => area === VILLAGE).slice(0, 9)
  for (const one of [person!, ...strangers])
    one.familyNo = '无'
  await signIn(page, 'test3', `/pages/government/villageManage/personManage/personDetail/personDetail?id=${person!.farmerId!.value}`)
  await sees(page, '1人')
  await press(page, '家庭成员', 'tab')
  await sees(page, person!.realName)
  expect(await shownNames(page)).toEqual([person!.realName])
})

it('says that a villager\'s last identity type is still there if the service has kept it, also after a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  // A value of digits only stands for a single type, so exactly one box is ticked in the dialog
  // below.
  const villager = villagers.all.find(({ area, identityType }) => area === VILLAGE && /^\d+$/.test(identityType))!
  platform.answer(zaraService, {
    // Stores the household number, drops the rest and still reports success. The app can notice
    // this only by comparing the record with what it sent.
    saveCountryFarmer({ familyNo }) {
      villager.familyNo = familyNo
      return { code: '200' }
    },
  })
  await signIn(page, 'test3', `/pages/government/villageManage/personManage/personDetail/personEdit?id=${villager.farmerId!.value}`)
  await press(page, '添加标签')
  // Unticks the only type, which leaves the villager with none.
  await page.getByRole('checkbox', { checked: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  // A second change that the service does store, so that the message has to tell the two apart.
  await fill(page, { 户号: '100201999' })
  platform.trouble('saveCountryFarmer', 'lost')
  await press(page, '确认')
  await sees(page, '身份标签未能更改，其余内容已保存')
  expect(villager.familyNo).toBe('100201999')
})

it('shows a message instead of an empty form for a villager who no longer exists', async ({ page }) => {
  platform.answer(zaraService, { findCountryFarmerById: () => ({}) })
  await signIn(page, 'test3', '/pages/government/villageManage/personManage/personDetail/personEdit?id=gone')
  await page.getByText('该信息不存在或已删除').waitFor()
  // Without the button, nobody can save an empty form over the missing record.
  expect(await page.getByRole('button', { name: '确认' }).count()).toBe(0)
})
