import type { Page } from 'playwright-core'
import { identityNumber } from '@platform/identity-number'
import { notices } from '@platform/message/notices'
import { committeeMembers } from '@platform/zara/party'
import { choose, expect, field, it, onTop, press, signIn, top } from '../app'

/** The branch's profile, opened from the village's home, shows how many members there are. */
async function expectMembers(page: Page, count: number) {
  await press(page, '支部概况')
  await onTop(page, `支部干部：${count}人`).waitFor()
  await onTop(page, `支部成员${count}人`).waitFor()
  await page.goBack()
}

it('adds a party member, changes his post and removes him, and the branch counts him meanwhile', async ({ page, allowedErrors }) => {
  allowedErrors.push(/该成员已登记/)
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
  await page.getByRole('button', { name: '入党时间' }).click()
  await press(page, '确定')
  await press(page, '保存')
  await onTop(page, '请填写正确的身份证号码').waitFor()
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
  await expect.poll(() => field(page, '身份证号').inputValue()).toBe(`990121****${number.slice(-4)}`)
  await press(page, '编辑')
  expect(await field(page, '身份证号').inputValue()).toBe(number)
  await choose(page, '职务', '副书记')
  await press(page, '保存')
  await top(page).locator('section', { has: page.getByRole('heading', { name: '副书记' }) }).getByText('欧阳新').waitFor()

  await press(page, '更多')
  await page.getByRole('menuitem', { name: '删除' }).click()
  await page.getByRole('checkbox', { name: '欧阳新' }).click()
  await onTop(page, '全选(1)').waitFor()
  await press(page, '删除')
  await press(page, '确定')
  await page.getByText('删除成功').waitFor()
  await onTop(page, '欧阳新').waitFor({ state: 'detached' })
  await page.goBack()
  await expectMembers(page, 7)
})

it('asks a county leader for the village of a new member, whose day of joining may be unknown', async ({ page }) => {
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
  expect(committeeMembers.all.find(({ realName }) => realName === '欧阳新')).toMatchObject({ area: '990121100202' })
})

it('lists the meetings of a kind by state and title', async ({ page }) => {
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
  await page.getByPlaceholder('请输入关键词').fill('春季')
  await page.keyboard.press('Enter')
  await onTop(page, '暂无数据').waitFor()
  // The field is empty again, and so another tab is not filtered.
  await press(page, '全部', 'tab')
  await onTop(page, '柳湾村支部委员会').first().waitFor()
  await onTop(page, '春季支部委员会').click()
  await page.getByRole('heading', { name: '通知详情' }).waitFor()
})
