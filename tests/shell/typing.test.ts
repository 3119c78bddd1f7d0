/*
 * Types into form fields the way a phone keyboard does and checks both the text that stays in the
 * field and the message that the page shows. Plain typing goes through `page.keyboard`; a word
 * that is still being composed is simulated over a Chrome DevTools session, because only there can
 * text be left uncommitted. The later tests cover pasted text that exceeds a limit and the scroll
 * position of a long text.
 */
import { seeded } from '@platform/xyloan/seeds'
import { expect, field, it, press, sees, signIn, top } from '../app'
import { loanPages } from '../loan/applicant'
import { detailOf } from '../market/market'
import { goodsNamed, shop } from '../shop/shop'

const market = { route: detailOf('西红柿'), open: '我想要', label: '数量' }
const basket = { route: `${shop}/productDetail/productDetail?id=${goodsNamed('沙瓤西红柿').productId}`, open: '立即购买', label: '数量' }

/**
 * `typed` replaces the last character of the field, `kept` is the raw value after the field loses
 * focus, and `answer` is a text on the page, either an error or a total. `open` names a button to
 * press first if the field is not on the page yet.
 */
interface Typing { as?: string, route: string, open?: string, label: string, typed: string, kept: string, answer: string }

it.for<Typing>([
  { ...market, typed: '2.5', kept: '2', answer: '请输入整数' },
  { ...basket, typed: '2,5', kept: '2', answer: '请输入整数' },
  { ...basket, typed: '5', kept: '5', answer: '12.50' },
  { route: `${shop}/jyxcRelease/jyxcRelease`, label: '库存', typed: '50.5', kept: '50.5', answer: '请正确填写商品库存' },
  { route: '/packages/tavlo-tddp-app/pages/villager/rentForm', label: '需求面积', typed: '4,5', kept: '4,5', answer: '请输入数字' },
  { as: seeded('pay').phone, route: `${loanPages}/myloan/pay`, label: '支用金额', typed: '2,5', kept: '2,5', answer: '格式错误' },
])('keeps "$kept" and shows "$answer" when the user types "$typed" into $label on $route', async ({ as = 'test4', route, open, label, typed, kept, answer }, { page }) => {
  await signIn(page, as, route)
  if (open)
    await press(page, open)
  // A quantity is a spin button and the other fields are text boxes, so the locator accepts
  // either.
  const field = page.getByRole('spinbutton', { name: label }).or(top(page).getByRole('textbox', { name: label, exact: true }))
  await field.tap()
  await page.keyboard.press('End')
  // Removes one character at most, which is enough for a field that starts empty or with a single
  // digit.
  await page.keyboard.press('Backspace')
  await page.keyboard.type(typed)
  await field.blur()
  await sees(page, answer)
  expect(await field.inputValue()).toBe(kept)
})

it('keeps a word in a loan form that the keyboard is still composing when the user taps its key 完成', async ({ page }) => {
  await signIn(page, seeded('draft').phone, `${loanPages}/application/car`)
  const plate = top(page).getByRole('textbox', { name: '车牌号' })
  await plate.fill('晋')
  await plate.press('End')
  const keyboard = await page.context().newCDPSession(page)
  // The six letters stay uncommitted, with the cursor behind the last one. Leaving the field on
  // Enter must still add them to 晋.
  await keyboard.send('Input.imeSetComposition', { text: 'M12345', selectionStart: 6, selectionEnd: 6 })
  await page.keyboard.press('Enter')
  await expect.poll(() => plate.evaluate(plate => plate.matches(':focus'))).toBe(false)
  expect(await plate.inputValue()).toBe('晋M12345')
})

it('empties a search box, although the keyboard is still composing a word when the user taps ✕', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/villageManage/notice/notice')
  const box = top(page).getByRole('searchbox')
  await box.fill('张')
  const keyboard = await page.context().newCDPSession(page)
  // The word is still open when ✕ is tapped. If it were committed after the clearing, the box
  // would end up with "san".
  await keyboard.send('Input.imeSetComposition', { text: 'san', selectionStart: 3, selectionEnd: 3 })
  await top(page).locator('.search-box .van-icon-clear').tap()
  await expect.poll(() => box.evaluate(box => box.matches(':focus'))).toBe(false)
  expect(await box.inputValue()).toBe('')
})

it('tells the user how much of a pasted text is too long, and removes it where it was pasted', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease')
  const content = field(page, '内容')
  await content.fill('通知：。')
  await content.press('ArrowLeft')
  // Four characters are there already, so 500 − 4 = 496 of the 600 fit and 104 are dropped. The
  // cursor stands before 。, which therefore has to stay at the end.
  await page.keyboard.insertText('雨'.repeat(600))
  await sees(page, '最多500个字，超出的104个字未填入')
  expect(await content.inputValue()).toBe(`通知：${'雨'.repeat(496)}。`)

  await content.press('ControlOrMeta+a')
  // The selection is replaced as a whole, so the full 500 are free and just one character is too
  // many.
  await page.keyboard.insertText('旱'.repeat(501))
  await sees(page, '最多500个字，超出的1个字未填入')
  expect(await content.inputValue()).toBe('旱'.repeat(500))
})

it('keeps the line in place in which the user corrects a word of a long text', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease')
  const content = field(page, '内容')
  await content.fill('雨水\n'.repeat(20))
  await content.evaluate(text => text.closest('.page-body')!.scrollTo(0, 1000))
  // The top edge changes if the page scrolls, the height if the text box is resized. The test
  // needs both to stay equal while a word is corrected.
  const place = () => content.evaluate(({ parentElement }) => [parentElement!.getBoundingClientRect().top, parentElement!.offsetHeight])
  const [top, height] = await place()
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text: 'han', selectionStart: 3, selectionEnd: 3 })
  await keyboard.send('Input.insertText', { text: '旱' })
  expect(await place()).toEqual([top, height])

  await content.press('Enter')
  // Makes sure that the height does follow the text, so that the equality above is not merely the
  // result of a box with a fixed size.
  await expect.poll(async () => (await place())[1]).toBeGreaterThan(height!)
  await content.fill('旱')
  await expect.poll(async () => (await place())[1]).toBeLessThan(height!)
})
