/*
 * Tests the catalogue of subsidy standards, which can be browsed by first letter or by department
 * and searched by text. The main concern is order: replies are held back until the user has chosen
 * or typed something else, and only the latest choice may be shown. The search is also driven
 * through an input method, because unfinished pinyin must not start a request.
 */
import { yktAppService } from '@proto/yktapp/service'
import { expect, it, platform, press, sees, signIn, text, top } from '../app'
import { holdNext, ykt } from './parts'

const catalogue = `${ykt}/index/subsidyStandard/subsidyStandard`

it('scrolls to the tapped letter or to the next one that has subsidies, and lists the subsidies of the department that was chosen last', async ({ page }) => {
  await signIn(page, 'test4', `${ykt}/index`)
  await press(page, '补贴标准')
  // Each pair is the tapped letter and the one reached: "ZZ" stays at Z, while "AG" taps A, which
  // has no subsidies, and ends at G.
  for (const [tapped, reached] of ['ZZ', 'AG', 'XX', 'JJ', 'OS', 'NN', 'TT']) {
    await press(page, tapped!)
    await expect.poll(async () => (await top(page).locator('[aria-current=true]').textContent())!.trim()).toBe(reached)
  }
  // The keyboard leaves no room for the alphabet.
  await page.setViewportSize({ width: 360, height: 340 })
  await top(page).getByRole('navigation').waitFor({ state: 'hidden' })
  await page.setViewportSize({ width: 360, height: 640 })
  await text(page, '退耕还林补助').click()
  await text(page, '生态林补助').click()
  await sees(page, '符合性要求：', '示例页面')
  await page.goBack()

  await press(page, '按主管单位排序', 'tab')
  await sees(page, '林业局')
  // Opening the tab loads only the departments. The subsidies of one are requested when it is
  // tapped.
  expect(platform.lastRequest(yktAppService, 'getRebatesInfoByOrgan')).toBeUndefined()
  // Catches the call for 林业局; the one for 民政局 passes and is answered first.
  const slow = await holdNext(page, 'getRebatesInfoByOrgan')
  await text(page, '林业局').click()
  await text(page, '民政局').click()
  await slow.arrive()
  await sees(page, '高龄津贴')
  expect(await text(page, '退耕还林补助').count()).toBe(0)
})

it('does not search for unfinished pinyin such as "yu mi", and shows the results for the last text', async ({ page }) => {
  await signIn(page, 'test4', catalogue)
  const box = page.getByPlaceholder('输入搜索条件')
  const slow = await holdNext(page, 'getSearchRebates')
  await box.fill('补')
  // The search must have been sent before the box is cleared, or there would be no late reply to
  // test.
  await slow.sent
  await box.fill('')
  await sees(page, '按首字母排序')

  // Playwright's own typing does not compose text, so the browser's debugging protocol plays the
  // input method.
  const keyboard = await page.context().newCDPSession(page)
  for (const typed of ['y', 'yu', 'yu mi'])
    await keyboard.send('Input.imeSetComposition', { text: typed, selectionStart: typed.length, selectionEnd: typed.length })
  await slow.arrive()
  // The unfinished text is in the box, yet the last search is still the one for 补.
  expect([await box.inputValue(), platform.lastRequest(yktAppService, 'getSearchRebates')!.keyWord]).toEqual(['yu mi', '补'])

  const earlier = await holdNext(page, 'getSearchRebates')
  await keyboard.send('Input.insertText', { text: '林' })
  await earlier.sent
  // Adds to the text that is there, so the second search is for 林管护. The hold has already caught
  // the search for 林.
  await keyboard.send('Input.insertText', { text: '管护' })
  await sees(page, '公益林管护补助')
  await earlier.arrive()
  expect(await top(page).locator('mark').count()).toBe(1)
})
