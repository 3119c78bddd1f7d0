/*
 * Checks that type of twice the size leaves the buttons reachable: the loop signs in, opens a
 * route and polls until missedButtons finds nothing, and a menu is checked the same way at the
 * end.
 */
import { enlargeType } from '../../scripts/browser'
import { expect, it, press, sees, signIn, top } from '../app'

/** Runs in the page. Returns the names of the buttons in `part` that a tap on their middle would miss. */
function missedButtons(part: Element) {
  return [...part.querySelectorAll('button, [role=menuitem]')].filter((button) => {
    // elementFromPoint works in viewport coordinates and returns null outside them, so the button
    // must be scrolled into view before it is measured.
    button.scrollIntoView({ block: 'center' })
    const { left, top, width, height } = button.getBoundingClientRect()
    // A hit on an icon or a text inside the button counts too, since `contains` covers
    // descendants.
    return !button.contains(document.elementFromPoint(left + width / 2, top + height / 2))
  }).map(button => button.getAttribute('aria-label') ?? button.textContent)
}

it('with type of twice the size, a tap on the middle of any button hits that button', async ({ page }) => {
  await enlargeType(page, 200)
  for (const [user, route, button] of [
    ['test4', '/packages/tavlo-ykt-app/pages/user/user', '退出登录'],
    ['test4', '/packages/tavlo-xccs-app/pages/ruralMarket/release/release', '立即发布'],
    ['test3', '/pages/government/villageManage/personManage/groupMange/groupMange', '编辑'],
  ] as const) {
    await signIn(page, user, route)
    await sees(page, button)
    await expect.poll(() => top(page).evaluate(missedButtons), { message: route }).toEqual([])
  }
  await press(page, '更多')
  await expect.poll(() => page.getByRole('menu').evaluate(missedButtons)).toEqual([])
})
