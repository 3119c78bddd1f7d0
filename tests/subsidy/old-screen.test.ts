/*
 * Follows a farmer who corrects a record, saves it and submits it while the record fails to
 * reload. Each tap on 上报 meets another state: figures missing, figures just loaded, figures shown.
 */
import { nbAppService } from '@proto/nbapp/service'
import { expect, fill, it, platform, press, sees, signIn, text } from '../app'
import { farmer, nb, ownRecord } from './parts'

it('submits a corrected record only after its new figures were loaded and shown to the user', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接|Failed to load resource/)
  await signIn(page, farmer, `${nb}/pages/cockpit/farmerDetails?farmerid=${ownRecord(farmer).detailId}&state=0&year=2020`)
  await press(page, '修改')
  await fill(page, { '其他不补贴面积（亩）': '0.5' })
  // The reload after saving uses up the first failure and the first tap on 上报 the second, so the
  // second tap loads the figures.
  platform.trouble('getPeopleDetail', 14, 2)
  await press(page, '保存')
  await sees(page, '补贴详情', '加载失败，点击重试')

  await press(page, '上报')
  await sees(page, '未能加载最新内容，请稍后重试')
  await press(page, '上报')
  await sees(page, '内容有更新，请核对后再操作')
  expect(await text(page, '加载失败，点击重试').count()).toBe(0)
  // The two taps so far may only have loaded the record, not submitted it.
  expect(platform.lastRequest(nbAppService, 'reportBonus')).toBeUndefined()
  platform.trouble('reportBonus', 'lost')
  await press(page, '上报')
  await sees(page, '上报成功')
})
