import type { Page } from 'playwright-core'
import { expect, givePicture, press, sees, text, top } from './app'

/** The list row or card that contains this text, on the page that the user sees. */
export const rowOf = (page: Page, words: string) => top(page).locator('.list-row, .card.tappable').filter({ hasText: words, visible: true })

export const pressIn = (page: Page, words: string, name: string) => rowOf(page, words).getByRole('button', { name, exact: true }).click()

/** Opens the field with this label and selects the phone's current position. */
export async function pickPlace(page: Page, label: string) {
  await top(page).getByRole('button', { name: new RegExp(`^${label} `) }).click()
  await page.locator('.place-chooser').getByText('当前位置').click()
  await page.locator('.place-chooser').waitFor({ state: 'hidden' })
}

export async function addPicture(page: Page) {
  await givePicture(page)
  await page.locator('button:not(.van-button--loading)').filter({ hasText: /^\s*确定\s*$/ }).click()
  await top(page).getByRole('button', { name: '删除图片' }).waitFor()
}

/** Returns a list that receives each phone number that the app dials from now on. */
export async function watchDialler(page: Page) {
  const dialled: string[] = []
  const session = await page.context().newCDPSession(page)
  await session.send('Page.enable')
  session.on('Page.frameRequestedNavigation', ({ url }) => url.startsWith('tel:') && dialled.push(url.slice(4)))
  return dialled
}

/** Scrolls the visible list to its end, and returns the texts of its rows. */
export async function readToEnd(page: Page) {
  await expect.poll(async () => {
    await top(page).locator('.page-body').evaluate(body => body.scrollTo(0, body.scrollHeight))
    return text(page, '没有更多了').count()
  }, { timeout: 20_000 }).toBe(1)
  const rows = await top(page).locator('.paged-list').filter({ visible: true }).locator('.list-row, .card').all()
  return Promise.all(rows.map(async row => await row.textContent() ?? ''))
}

/** Closes the success popup of a form, and waits for the list of posts. */
export async function acknowledge(page: Page) {
  await sees(page, '发布成功')
  await press(page, '我知道了')
  await top(page).locator('.paged-list').first().waitFor()
}
