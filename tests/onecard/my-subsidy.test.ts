/*
 * Tests the page on which villagers see their own subsidies and those of their household. The
 * expected members come from the register and the expected totals from the payments, both looked
 * up by identity number. Many tests replace the register's reply with awkward households, such as
 * shared household numbers, a duplicate identity number or no number at all, and check who is
 * taken for family. Others delay or fail replies, to make sure that the page neither mixes up
 * members nor presents a failure as a lack of subsidies.
 */
import type { Page } from 'playwright-core'
import { newcomer } from '@platform/cast'
import { accountOf } from '@platform/users'
import { allPayments, sum } from '@platform/yktapp/payments'
import { villagerOf, villagers } from '@platform/zara/villagers'
import { nbAppService } from '@proto/nbapp/service'
import { yktAppService } from '@proto/yktapp/service'
import { zaraService } from '@proto/zara/service'
import { comeBackLater, expect, it, platform, press, sees, signIn, text, top } from '../app'
import { ownRecord } from '../subsidy/parts'
import { figure, holdNext, ykt } from './parts'

const mine = '/pages/mySubsidy/mySubsidy'
/**
 * Looks up the register at each call. The tests rely on its order: the user first, then the wife,
 * then the children.
 */
const household = () => villagers.all.filter(({ familyNo }) => familyNo === villagerOf(accountOf('test4'))!.familyNo)

async function seesTotalsOf(page: Page, { paperNumber }: { paperNumber: string }) {
  const payments = allPayments().filter(({ payee }) => payee.idCard === paperNumber)
  // A person without payments would make the comparison below one of zeros, which could pass
  // without proving anything.
  expect(payments).not.toEqual([])
  // Reads both figures in one poll, so that they must be right at the same time. While a member's
  // data loads, the poll simply tries again.
  await expect.poll(async () => [await figure(page, '应发总金额'), await figure(page, '实发总金额')], { timeout: 20_000 })
    .toEqual([`${sum(payments, 'due')}.00元`, `${sum(payments, 'paid')}.00元`])
}

it('shows the subsidies of each household member, and ignores a late reply for the member who was chosen before', async ({ page }) => {
  const [own, wife, ...children] = household()
  await signIn(page, 'test4')
  await text(page, '我的补贴').click()
  await seesTotalsOf(page, own!)
  // The card number is masked: 6230, eleven asterisks and four digits, with nothing else in the
  // text.
  await sees(page, '信息收集中', '信息核实', /^\s*6230\*{11}\d{4}\s*$/, /^0\.00元$/)

  // The holds are set after the user's own totals have loaded, so the calls they catch are those
  // for the wife.
  const slow = [await holdNext(page, 'getOwnBonusQuery'), await holdNext(page, 'myBonusDetail')]
  await press(page, wife!.realName)
  // Both calls must be under way before a child is chosen, or a hold would catch the child's call
  // instead.
  await Promise.all(slow.map(({ sent }) => sent))
  // While the wife's data is pending, no card of the previous member may remain under her name.
  expect(await top(page).locator('.card').count()).toBe(0)
  for (const child of children) {
    await press(page, child.realName)
    await seesTotalsOf(page, child)
  }
  // The wife's replies arrive after the children's. Neither her figures nor her name may replace
  // what is shown for the last child.
  for (const reply of slow)
    await reply.arrive()
  await seesTotalsOf(page, children.at(-1)!)
  expect(await top(page).locator('main').textContent()).not.toContain(wife!.realName)

  await text(page, /^\s*详情\s*$/).click()
  await sees(page, '补贴详情', children.at(-1)!.realName)
  // Coming back from the details, the page starts with the user again, not with the child chosen
  // before.
  await page.goBack()
  await seesTotalsOf(page, own!)
})

it('shows all members of a large household, and says that a member\'s identity number is missing, not that they get no subsidies', async ({ page }) => {
  // Six members without identity numbers: enough to test the width of the row, and a case where
  // subsidies cannot be looked up.
  const resultsList = ['张玉勇', '张大宝', '张二宝', '张三宝', '张四宝', '张小宝'].map(realName => ({ realName, familyNo: '1' }))
  platform.answer(zaraService, { findCountryFarmerPage: () => ({ resultsList }) })
  await signIn(page, 'test4', mine)
  await sees(page, '发放明细', '张小宝')
  // The difference between scroll size and client size is what sticks out. Zero in both directions
  // means that no member is cut off.
  expect(await top(page).locator('.members').evaluate(row => [row.scrollWidth - row.clientWidth, row.scrollHeight - row.clientHeight])).toEqual([0, 0])
  await press(page, '张小宝')
  await sees(page, '没有张小宝的身份证号')
  expect(await text(page, '不享受').count()).toBe(0)
})

it('does not take people of another village with the same household number for family, even if the service ignores the village', async ({ page }) => {
  const own = household()
  // The strangers are put before the family and get the same household number, so neither the
  // number nor the position in the list is enough to tell them apart.
  const strangers = villagers.all.filter(({ area }) => area === '990121100202').slice(0, 2)
  const resultsList = [...strangers, ...own].map(person => ({ ...person, familyNo: '12' }))
  // Honours the identity number but not the area, so the app has to filter by village itself.
  platform.answer(zaraService, { findCountryFarmerPage: ({ idCard }) => ({ resultsList: resultsList.filter(({ paperNumber }) => !idCard || paperNumber === idCard) }) })
  await signIn(page, 'test4', mine)
  await sees(page, own.at(-1)!.realName)
  expect(await top(page).locator('.members button').allTextContents()).toEqual(own.map(({ realName }) => realName))
  // The app must still ask for its own village, even though this reply pays no attention to it.
  expect(platform.lastRequest(zaraService, 'findCountryFarmerPage')).toMatchObject({ familyNo: '12', areaCode: own[0]!.area })
})

it('shows the user\'s family, not that of another person who has the same identity number in the register', async ({ page }) => {
  const own = household()
  // Shares the identity number with the user, but has another name and household. As the first row
  // of the reply, this person would be picked by code that compares only the number.
  const neighbour = { ...own[0]!, realName: '李大山', familyNo: '12' }
  platform.answer(zaraService, { findCountryFarmerPage: ({ familyNo }) => ({ resultsList: [neighbour, ...own].filter(person => !familyNo || person.familyNo === familyNo) }) })
  await signIn(page, 'test4', mine)
  await sees(page, own.at(-1)!.realName)
  expect(await top(page).locator('.members button').allTextContents()).toEqual(own.map(({ realName }) => realName))
})

it('does not take people for family who have "无" as their household number, like the user', async ({ page }) => {
  const [own] = household()
  // Nine people of the user's own village, so the village cannot exclude them; only the useless
  // household number can.
  const resultsList = villagers.all.filter(({ area }) => area === own!.area).slice(0, 9).map(person => ({ ...person, familyNo: '无' }))
  // A lookup by identity number finds the user alone, any other search finds all nine.
  platform.answer(zaraService, { findCountryFarmerPage: ({ idCard }) => ({ resultsList: idCard ? [{ ...own!, familyNo: '无' }] : resultsList }) })
  await signIn(page, 'test4', mine)
  // A missing household number affects only the family: the user's own totals still appear.
  await seesTotalsOf(page, own!)
  await sees(page, '没有您的户号')
  expect(await top(page).locator('.members button').count()).toBe(0)
})

it('tells an unverified user why no subsidies are shown, and a user without a household number why no family members are shown', async ({ page, phoneOf }) => {
  const unverified = await phoneOf('村民（未实名认证）', mine)
  await sees(unverified, '请先实名认证', '去认证')
  expect(await text(unverified, '不享受').count()).toBe(0)
  // Without a verified identity there is nobody to ask for, so the app must not send the request
  // at all.
  expect(platform.lastRequest(yktAppService, 'getOwnBonusQuery')).toBeUndefined()
  await text(unverified, '去认证').click()
  await unverified.waitForURL(/user\/auth/)

  await signIn(page, newcomer.mobilePhone, mine)
  await seesTotalsOf(page, newcomer)
  await sees(page, '不享受该项补贴', '没有您的户号')
})

it('lets the user correct and submit a farm subsidy that has no state yet', async ({ page }) => {
  // Uses the user's real farm record, but the reply below leaves out its state.
  const { detailId, area: areaCode } = ownRecord('test4')
  platform.answer(nbAppService, { myBonusDetail: () => ({ resultsList: [{ detailId, areaCode, bonusName: '耕地地力补贴' }] }) })
  await signIn(page, 'test4', mine)
  await text(page, '信息核实').click()
  await sees(page, '修改', '上报')
})

it('says that loading has failed, not that there is no subsidy, and loads again when the user chooses the year again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接/)
  platform.trouble('getOwnBonusQuery', 14)
  await signIn(page, 'test4', mine)
  await sees(page, '加载失败', '信息核实')
  expect(await text(page, '不享受该补贴').count()).toBe(0)

  // The trouble is set again because the second route has to fail by itself. The load after the
  // year is chosen is expected to succeed.
  platform.trouble('getOwnBonusQuery', 14)
  await page.goto(`/#${ykt}/mySubsidy/mySubsidy`)
  await sees(page, '补贴信息', '加载失败')
  // The year on display is 2020 already. Choosing the same value again must still start a new
  // load, as it is the user's way to retry.
  await press(page, '年份 2020年')
  await press(page, '2020')
  await seesTotalsOf(page, household()[0]!)
})

it('asks for the subsidies of a town head, and of a user whose real-name record has no area, in the village where they live', async ({ page, phoneOf }) => {
  await signIn(page, 'test2', mine)
  // The expected area is that of the register entry, which need not be the area an official is in
  // charge of.
  await expect.poll(() => platform.lastRequest(nbAppService, 'myBonusDetail')).toMatchObject({ areaCode: villagerOf(accountOf('test2'))!.area })

  const { realName, paperNumber, area } = household()[0]!
  // This real-name record has a name and a number but no area, so the app has to find the village
  // in the register.
  platform.answer(zaraService, { isPersonMessage: () => ({ isNull: true, realName, idCard: paperNumber }) })
  await phoneOf('test4', mine)
  // Until the new page has asked, the last request is still the one of test2. Polling for the name
  // and the area together waits for the right one.
  await expect.poll(() => platform.lastRequest(nbAppService, 'myBonusDetail')).toMatchObject({ realName, areaCode: area })
})

it('keeps the chosen member highlighted when another one has been registered before them', async ({ page }) => {
  const [own, wife] = household()
  let members = [own!, wife!]
  // The reply reads the variable at each call, so assigning a new list later changes what the next
  // load gets.
  platform.answer(zaraService, { findCountryFarmerPage: ({ idCard }) => ({ resultsList: idCard ? [own!] : members }) })
  await signIn(page, 'test4', mine)
  await press(page, wife!.realName)
  // The new member moves the wife from the second place to the third. A choice remembered by
  // position would now highlight 张小宝.
  members = [own!, { ...own!, realName: '张小宝', paperNumber: '' }, wife!]
  await comeBackLater(page)
  await sees(page, '张小宝')
  expect(await top(page).locator('.members [aria-pressed=true]').allTextContents()).toEqual([wife!.realName])
})
