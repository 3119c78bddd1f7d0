/*
 * Checks that a chart already on screen stays there when a later reload of its data fails and the
 * page offers a retry.
 */
import { comeBackLater, it, platform, sees, signIn } from '../app'

it('keeps a chart of the cockpit when its reload fails', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  await signIn(page, 'test1', '/pages/cockpit/cockpit')
  const chart = page.getByRole('img', { name: '成交额趋势：' })
  await chart.waitFor()
  platform.trouble('findCockpitNumTrend', 14)
  await comeBackLater(page)
  await sees(page, '加载失败，点击重试')
  await chart.waitFor()
})
