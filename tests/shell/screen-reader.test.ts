/*
 * Checks what a screen reader would announce and where the focus goes: the alert of an incomplete
 * form, the name of a dialog and the focus after closing it, and the focus within two area pickers
 * that share one test.
 */
import { seeded } from '@platform/xyloan/seeds'
import { expect, it, press, signIn, top } from '../app'

it('announces the first error of a form', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease')
  await press(page, '确认')
  // The list must have exactly one entry, so a second alert would fail the test.
  await expect.poll(() => page.getByRole('alert').allTextContents()).toEqual(['收件人 请选择收件人'])
})

it('names a dialog after its question, and gives the focus back to the tapped button', async ({ page }) => {
  await signIn(page, 'test3', '/pages/user/user')
  await press(page, '退出登录')
  await page.getByRole('dialog', { name: '确定退出当前账户么?' }).waitFor()
  await press(page, '取消')
  await expect.poll(() => page.locator(':focus').textContent()).toContain('退出登录')
})

it.for([
  { picker: 'subsidies', as: '农补：负责人', route: '/packages/tavlo-nb-app/pages/cockpit/cockpit', open: /省/, areas: ['Mirran市', 'Wenlo县'] },
  { picker: 'loans', as: seeded('sentBack').phone, route: '/packages/tavlo-xyloan-app/pages/application/house?status=编辑', open: /^地址/, back: true, areas: ['Harlu省', 'Mirran市'] },
])('after each choice in the area picker of $picker, focuses the name of the chosen area above the list', async ({ as, route, open, back, areas }, { page }) => {
  await signIn(page, as, route)
  await top(page).getByRole('button', { name: open }).click()
  // This picker opens at a lower level; the tab leads back to the list of provinces, where the
  // choices begin.
  if (back)
    await press(page, 'Harlu省', 'tab')
  for (const name of areas) {
    // The entries may have either role, depending on the picker.
    await page.getByRole('option', { name }).or(page.getByRole('menuitemradio', { name })).click()
    await expect.poll(() => page.locator('button:focus, [role=tab]:focus').textContent()).toContain(name)
  }
})
