/*
 * Tests the pages of the village party branch in a browser: its members, its figures and its
 * meetings. The tests act through the page and then compare the result with `committeeMembers`,
 * the platform's stored records, which they also change directly to play a colleague or to prepare
 * a case. Several make the service lose or fake a reply, to see that the app neither stores a
 * member twice nor reports more than was saved.
 */
import type { Page } from 'playwright-core'
import { identityNumber } from '@platform/identity-number'
import { notices } from '@platform/message/notices'
import { committeeMembers } from '@platform/zara/party'
import { zaraService } from '@proto/zara/service'
import { choose, chooseDate, expect, field, fill, it, loseConnection, onTop, platform, press, sees, signIn, top } from '../app'

/** Opens the profile of the party branch, and checks the number of members in it. */
async function expectMembers(page: Page, count: number) {
  // Must start on the page that offers 支部概况, and goes back to it at the end. Both figures of the
  // profile have to agree with `count`.
  await press(page, '支部概况')
  await onTop(page, `支部干部：${count}人`).waitFor()
  await onTop(page, `支部成员${count}人`).waitFor()
  await page.goBack()
}

it('adds, edits and deletes a party member, and updates the number of members in the branch', async ({ page, allowedErrors }) => {
  allowedErrors.push(/该成员已登记/)
  // A valid number for the new member. The one typed first below has the same length, region and
  // date of birth but is refused as incorrect.
  const number = identityNumber('990121', '19900307', 1)
  await signIn(page, 'test3')
  await press(page, '乡村治理')
  await expectMembers(page, 7)

  await press(page, '支部成员')
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增' }).click()
  await press(page, '保存')
  await onTop(page, '请输入姓名').waitFor()
  await field(page, '姓名').fill('欧阳新')
  await field(page, '身份证号').fill('990121199003070011')
  await choose(page, '职务', '宣传委员')
  await choose(page, '所在支部', '柳湾村党支部')
  // Opens the picker and accepts the date that it proposes.
  await page.getByRole('button', { name: '入党时间' }).click()
  await press(page, '确定')
  await press(page, '保存')
  await onTop(page, '请填写正确的身份证号码').waitFor()
  // This number is valid but belongs to a stored member, so the refusal comes from the service.
  // That is why its error is allowed above.
  await field(page, '身份证号').fill(committeeMembers.all[0]!.idCard)
  await press(page, '保存')
  await page.getByText('该成员已登记').waitFor()
  await field(page, '身份证号').fill(number)
  await press(page, '保存')
  await page.getByText('保存成功').waitFor()
  await onTop(page, '欧阳新').waitFor()

  await page.goBack()
  await expectMembers(page, 8)
  await press(page, '支部成员')
  await onTop(page, '欧阳新').click()
  // Until the user taps 编辑, the page shows only the first six and the last four digits. The value
  // is polled because the member may still be loading.
  await expect.poll(() => field(page, '身份证号').inputValue()).toBe(`990121****${number.slice(-4)}`)
  await press(page, '编辑')
  expect(await field(page, '身份证号').inputValue()).toBe(number)
  await choose(page, '职务', '副书记')
  // Meanwhile, a colleague adds the phone number.
  const member = committeeMembers.all.find(({ realName }) => realName === '欧阳新')!
  // Changes the store behind the open form. The first tap on 保存 then only reports the news, and
  // the second saves. It must store the new post without overwriting the phone number.
  member.mobilePhone = '13711112222'
  await press(page, '保存')
  await sees(page, '内容有更新')
  await press(page, '保存')
  await top(page).locator('section', { has: page.getByRole('heading', { name: '副书记' }) }).getByText('欧阳新').waitFor()
  expect(member.mobilePhone).toBe('13711112222')

  await press(page, '更多')
  await page.getByRole('menuitem', { name: '删除' }).click()
  await page.getByRole('checkbox', { name: '欧阳新' }).click()
  // The count shows that just the new member is selected before anything is deleted.
  await onTop(page, '全选(1)').waitFor()
  await press(page, '删除')
  await press(page, '确定')
  await page.getByText('删除成功').waitFor()
  await onTop(page, '欧阳新').waitFor({ state: 'detached' })
  await page.goBack()
  await expectMembers(page, 7)
})

it('after a lost reply, updates the stored party member instead of creating a second one when the user adds a phone number and saves again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  await signIn(page, 'test3', '/pages/government/villageManage/partyMember/partyDetail?areaId=990121100201')
  await fill(page, { 姓名: '欧阳新', 身份证号: identityNumber('990121', '19900307', 1) })
  await choose(page, '职务', '宣传委员')
  await choose(page, '所在支部', '柳湾村党支部')
  platform.trouble('saveCountryPartyCommittee', 'lost')
  // The app cannot look up whether the member was stored either, so it has to leave the question
  // open.
  platform.trouble('findCountryParty', 'lost', 2)
  await press(page, '保存')
  await press(page, '我知道了')
  await fill(page, { 联系方式: '13711112222' })
  await press(page, '保存')
  // The app has found the stored member by now, and offers to change it instead of adding another.
  await press(page, '修改已保存的内容')
  await page.getByText('保存成功').waitFor()
  // The array must match in length too, so a second member of this name would fail the test.
  expect(committeeMembers.all.filter(({ realName }) => realName === '欧阳新')).toMatchObject([{ mobilePhone: '13711112222' }])
})

it('lets a county leader select the village of a new party member, and does not require the date of joining', async ({ page }) => {
  await signIn(page, 'test1')
  await press(page, '乡村治理')
  await press(page, '支部成员')
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增' }).click()
  await choose(page, '所属村 请先选择村', '东坡村')
  await field(page, '姓名').fill('欧阳新')
  await field(page, '身份证号').fill(identityNumber('990121', '19900307', 1))
  await choose(page, '职务', '宣传委员')
  await choose(page, '所在支部', '东坡村党支部')
  await press(page, '保存')
  await page.getByText('保存成功').waitFor()
  // The area follows from the village chosen in the form, since a county leader has no village of
  // their own. The date of joining was left empty.
  expect(committeeMembers.all.find(({ realName }) => realName === '欧阳新')).toMatchObject({ area: '990121100202' })
})

it('saves the corrected date of a party member at the next tap after a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(/50[34]|UNAVAILABLE|网络/)
  await signIn(page, 'test3', '/pages/government/partryManage/member/member?areaid=990121100201&name=柳湾村&branchId=1')
  await onTop(page, committeeMembers.all[0]!.realName).click()
  await press(page, '编辑')
  await chooseDate(page, '入党时间', '2001-05-06')
  const reconnect = loseConnection('saveCountryPartyCommittee')
  await press(page, '保存')
  await press(page, '我知道了')
  // The connection returns only after the user has read the message, so the first attempt is sure
  // to fail.
  reconnect()
  // Nothing has been changed since, yet this tap must send the corrected date again.
  await press(page, '保存')
  await sees(page, '保存成功')
})

it('shows no party dues and years of a village committee member who is not in the party', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/partryManage/member/member?areaid=990121100201&name=柳湾村&branchId=2')
  const figures = (post: string) => top(page).locator('section').filter({ has: page.getByRole('heading', { name: post }) }).getByRole('definition')
  // Polls until the figures have loaded. The next check can then read the same page at once.
  await expect.poll(() => figures('村委会主任').allInnerTexts()).toEqual(['村委会主任', expect.stringMatching(/^\d{4}-07-01$/), expect.stringMatching(/^\d+年$/), expect.stringMatching(/^\d+$/)])
  expect(await figures('村委会副主任').allInnerTexts()).toEqual(['村委会副主任', '-', '-', '-'])
})

it('filters the party meetings of one type by state and title', async ({ page }) => {
  // Renames one meeting, so that it can be told from the others by its title. It is an unfinished
  // one, as the tabs below show.
  const [next] = notices.all.filter(({ activeType, messageTitle }) => activeType === '102' && messageTitle.startsWith('柳湾村'))
  next!.messageTitle = '春季支部委员会'
  await signIn(page, 'test3')
  await press(page, '乡村治理')
  await press(page, '支部活动')
  await top(page).getByRole('button', { name: /^支部委员会/ }).click()
  await onTop(page, '柳湾村支部委员会').first().waitFor()
  await press(page, '未完成', 'tab')
  await onTop(page, '柳湾村支部委员会').first().waitFor({ state: 'detached' })
  await onTop(page, '春季支部委员会').waitFor()
  await press(page, '已完成', 'tab')
  await onTop(page, '柳湾村支部委员会').first().waitFor()
  // The search applies within the tab 已完成. The renamed meeting is unfinished, so nothing is found.
  await page.getByPlaceholder('请输入关键词').fill('春季')
  await page.keyboard.press('Enter')
  await onTop(page, '暂无数据').waitFor()
  // Drops the search but keeps the tab, so the finished meetings return.
  await press(page, '显示全部')
  await onTop(page, '柳湾村支部委员会').first().waitFor()
  await press(page, '全部', 'tab')
  await onTop(page, '柳湾村支部委员会').first().waitFor()
  await onTop(page, '春季支部委员会').click()
  await page.getByRole('heading', { name: '通知详情' }).waitFor()
})

it('names the emptied fields of a party member that the service has kept', async ({ page }) => {
  const member = committeeMembers.all[0]!
  Object.assign(member, { partyMoney: '20', mobilePhone: '13711112222' })
  // The service reports success but stores nothing, so the member keeps the old values. The app
  // must notice this and name both fields that the user emptied.
  platform.answer(zaraService, { saveCountryPartyCommittee: () => ({ code: '200' }) })
  await signIn(page, 'test3', `/pages/government/villageManage/partyMember/partyDetail?committeeId=${member.committeeId!.value}&areaId=${member.area}`)
  await press(page, '编辑')
  await fill(page, { 党费标准: '', 联系方式: '' })
  await press(page, '保存')
  await sees(page, '党费标准、联系方式未能更改，其余内容已保存')
})
