import type { Locator } from 'playwright-core'
import { cmsService } from '@proto/cms/service'
import { actAfterNavigation, elapse, expect, it, newPhone, platform, press, sees, signIn, text, top } from '../app'
import { detailOf } from '../market/market'

/** Opens the home screen on a computer without a touch screen. */
async function openOnComputer() {
  const computer = await newPhone({ viewport: { width: 1366, height: 768 }, isMobile: false, hasTouch: false })
  const page = await computer.newPage()
  await actAfterNavigation(page)
  await signIn(page, 'test3')
  return page
}

/** Drags from the middle of `target`. */
async function drag(target: Locator, { x = 0, y = 0 }) {
  const { mouse } = target.page()
  await target.hover()
  const box = (await target.boundingBox())!
  await mouse.down()
  await mouse.move(box.x + box.width / 2 + x, box.y + box.height / 2 + y, { steps: 5 })
  // Hold the mouse still for a moment: otherwise a picker would keep spinning.
  await elapse(target.page(), 400)
  await mouse.up()
}

it('lets a mouse swipe the home menu and the pictures of a product, and turn a date picker', async () => {
  const page = await openOnComputer()
  // The drags begin on buttons, but must not press them.
  await drag(page.getByRole('button', { name: '乡村治理' }), { x: -300 })
  await press(page, '疫情防控')
  await sees(page, '防疫资讯')

  await page.goto(`/#${detailOf('西红柿')}`)
  await drag(page.getByRole('button', { name: '查看第1张图片' }), { x: -300 })
  await sees(page, '2/3')

  await page.goto('/#/pages/epidemic/organCenter/keyPeople/addPeople')
  await page.getByRole('button', { name: '开始时间' }).click()
  const year = new Date().getFullYear()
  // An option is 48 px high.
  await drag(text(page, `${year}年`), { y: 96 })
  await press(page, '确定')
  await expect.poll(() => top(page).getByRole('button', { name: '开始时间' }).textContent()).toContain(`${year - 2}-`)
})

it('clears a text field by a mouse click, and shows a phone number on a computer, which may be unable to dial it', async () => {
  const page = await openOnComputer()
  await page.goto('/#/pages/government/villageManage/notice/notice')
  const search = top(page).getByRole('searchbox')
  await search.fill('停水')
  // `click()` would fail: the icon disappears as soon as the mouse button is pressed.
  await top(page).locator('.van-field__clear').hover()
  await page.mouse.down()
  await page.mouse.up()
  await expect.poll(() => search.inputValue()).toBe('')

  await page.goto('/#/pages/epidemic/organCenter/currentPeople/villagePeople')
  await page.getByRole('button', { name: /^拨打/ }).first().click()
  await sees(page, /^电话：\d{11}$/)
})

it('opens what a picture or link leads to, although the mouse moves a little during the click', async () => {
  const page = await openOnComputer()
  platform.answer(cmsService, { getArticleDetail: () => ({ title: '村歌', articleDetail: '<a href="#/pages/user/about">词作者</a>' }) })
  await page.goto('/#/pages/government/villageManage/villageNews/villageNews')
  await drag(top(page).locator('.list-row img').first(), { x: 6 })
  await Promise.all([page.context().waitForEvent('page'), drag(text(page, '词作者'), { x: 6 })])
})
