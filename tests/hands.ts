import type { CDPSession, Locator, Page } from 'playwright-core'

/*
 * With `HANDS=1`, the tests type and tap as users do. Otherwise `fill` enters the whole text at once, and `click` uses a mouse on a screen that
 * never changes. That hides faults such as these: a typed "2.5" becomes "25", the keyboard's key 完成 deletes the last word, or the keyboard moves
 * a button away from the finger.
 *
 * - `fill` taps the field, deletes its text with ⌫ and types key by key. Words come from an input method: Chinese ones replace some Latin letters.
 *   Other words stay composed until the next tap or key.
 * - `click` is a tap.
 * - The keyboard covers the lower half of the screen while a text field has the focus.
 */

/** Replaces `fill` and `click` of the page's locators. */
export function useHands(page: Page) {
  Object.assign(Object.getPrototypeOf(page.locator('body')), { fill: type, click: tap })
}

/** What the keyboard leaves of the screen's height, in px. Below 360, the app would take the phone for one that is held sideways. */
const heightAboveKeyboard = 380

/** The pages on which the keyboard is open, with the size of the whole screen. */
const keyboards = new WeakMap<Page, { input: CDPSession, screen: { width: number, height: number } }>()

async function openKeyboard(page: Page) {
  const keyboard = keyboards.get(page) ?? { input: await page.context().newCDPSession(page), screen: page.viewportSize()! }
  if (!keyboards.has(page))
    await page.setViewportSize({ ...keyboard.screen, height: heightAboveKeyboard })
  keyboards.set(page, keyboard)
  return keyboard.input
}

async function closeKeyboardAfterTyping(page: Page) {
  const keyboard = keyboards.get(page)
  if (!keyboard || await page.locator('input:read-write:focus, textarea:read-write:focus').count())
    return
  keyboards.delete(page)
  await page.setViewportSize(keyboard.screen)
}

async function tap(this: Locator, options?: object) {
  // After a popup has closed, the app ignores taps for a moment. Playwright would meanwhile scroll back and forth, until its target is half
  // behind a sticky bar.
  await this.page().locator('body[style*=pointer-events]').waitFor({ state: 'detached' })
  await this.tap(options)
  await closeKeyboardAfterTyping(this.page())
}

function hasCaret(field: Element) {
  const { anchorNode, anchorOffset } = getSelection()!
  return field === document.activeElement && field === anchorNode?.childNodes[anchorOffset]
}

async function type(this: Locator, text: string, options?: object) {
  const page = this.page()
  const { keyboard } = page
  // In an empty field, the second tap of a double tap sets no caret, and the browser ignores all keys: tap again.
  do
    await this.tap(options)
  while (!await this.evaluate(hasCaret))
  const input = await openKeyboard(page)
  await keyboard.press('Control+End')
  for (const _ of await this.inputValue())
    await keyboard.press('Backspace')

  // Keyboards for numbers and passwords have no input method.
  const composes = await this.evaluate((field: HTMLInputElement) => !/tel|numeric|decimal/.test(field.inputMode) && !/tel|number|password/.test(field.type))
  const words = composes ? text.match(/\p{Script=Han}+|\w+|./gsu) ?? [] : [text]
  for (const [index, word] of words.entries()) {
    if (!composes || !/^[\p{Script=Han}\w]/u.test(word)) {
      await keyboard.type(word)
      continue
    }
    const isChinese = !/^\w/.test(word)
    const letters = isChinese ? 'ci' : word
    for (let length = 1; length <= letters.length; length++)
      await input.send('Input.imeSetComposition', { text: letters.slice(0, length), selectionStart: length, selectionEnd: length })
    if (isChinese || index < words.length - 1)
      await input.send('Input.insertText', { text: word })
  }

  // The key 完成. In a field outside of `MyInput`, it may do more than end the typing.
  if (await this.evaluate(field => field.matches('.my-input input[enterkeyhint=done]'))) {
    await keyboard.press('Enter')
    await closeKeyboardAfterTyping(page)
  }
}
