/*
 * Follows users of the market through search, browsing history, fans, followed and blocked
 * sellers, and reports. The tests work on the pages and then compare the stored marks, relations
 * and reports. In relations, `actionType` "1" stands for following and "2" for blocking. Several
 * tests change the records or replace a reply while a page is open, to see how the app deals with
 * an outdated list or an unusual service.
 */
import { accountOf } from '@platform/users'
import { marks, relations, reports } from '@platform/xccs/records'
import { xccsService } from '@proto/xccs/service'
import { expect, fill, it, platform, press, sees, signIn, text, top } from '../app'
import { detailOf, goodsNamed, market, pressIn, rowOf } from './market'

it('shows a visitor no functions for sellers', async ({ page }) => {
  await signIn(page, 'test5', `${market}/center/center`)
  await sees(page, '未认证', '信誉等级: 暂无评级', '买家订单管理', '我的举报')
  expect(await text(page, /商品发布|卖家|溯源管理/).count()).toBe(0)
})

it('keeps a history of searches, and filters the search results by price and village', async ({ page }) => {
  await signIn(page, 'test4', `${market}/goodList/historyList`)
  platform.answer(xccsService, {
    // Returns the goods only if no `type` is given. A search with a type adds nothing, so no
    // article is counted twice.
    getProductInfoByKeyword: ({ type }) => ({
      productInfoResList: type ? [] : [['小果', '10', '青禾镇柳湾村'], ['中果', '12', '青禾镇东坡村'], ['大果', '15', '青禾镇柳湾村'], ['远果', '16', '白石镇柳湾村']].map(([productName, salePrice, address]) => ({ productId: productName, productName, salePrice, address })),
    }),
  })
  await top(page).getByRole('searchbox').fill('果')
  await page.keyboard.press('Enter')
  await sees(page, '小果')
  // The search word must still be in the history after a reload, so it cannot live in memory only.
  await page.reload()
  await press(page, '果')
  await press(page, '筛选')
  await page.getByPlaceholder('最低价').fill('12')
  // A lowest price without a highest one is refused.
  await press(page, '确定')
  await sees(page, '请填写最高价')
  await page.getByPlaceholder('最低价').fill('')
  await page.getByPlaceholder('最高价').fill('12')
  await press(page, '确定')
  // 小果 for 10 and 中果 for 12 remain, so the highest price is included in the range.
  await expect.poll(() => top(page).locator('article').count()).toBe(2)
  await press(page, '筛选')
  await press(page, '10-50')
  await press(page, '所在区域 全部区域')
  // The town has to be chosen first, because its villages depend on it. Two towns here have a
  // village of the same name.
  for (const name of ['青禾镇', '柳湾村'])
    await page.getByRole('option', { name }).click()
  await page.getByRole('option', { name: '柳湾村', selected: true }).waitFor()
  await press(page, '确认')
  await press(page, '确定')
  // 小果 for 10 and 大果 for 15 come from the chosen village, but only 大果 may remain, so the range
  // 10-50 leaves out its lower end. 远果 is in the village of the same name in the other town and
  // must not match.
  await expect.poll(() => top(page).locator('article').count()).toBe(1)
  await sees(page, '大果')
  // The button 取消 clears the filters. The panel must also show none when the user opens it again.
  await press(page, '筛选')
  await press(page, '取消')
  await expect.poll(() => top(page).locator('article').count()).toBe(4)
  await press(page, '筛选')
  await press(page, '所在区域 全部区域')
  await page.getByRole('button', { name: '全部区域', exact: true, pressed: true }).waitFor()
  await press(page, '确认')
  await press(page, '取消')
  await press(page, '清空历史记录')
  // Clearing the history stores an empty list under the key instead of removing it.
  expect(await page.evaluate(() => localStorage.getItem('app:selectHistoryList'))).toBe('[]')
})

it('lets the user delete from the browsing history all goods that are no longer sold, and all entries of one day', async ({ page }) => {
  const { userId } = accountOf('test2')
  // Two goods share 5 March, because months count from 0. One of them is opened later, which
  // separates them again.
  for (const [word, day] of [['西红柿', 5], ['小米', 5], ['青皮核桃', 4], ['葡萄', 3]] as const)
    marks.add({ userId, productId: goodsNamed(word).productId, actionType: '3', createTime: { seconds: new Date(2024, 2, day, 9).getTime(), nanos: 0 } })
  await signIn(page, 'test2', `${market}/center/myFootprint`)
  // Shows that these goods are no longer sold, which the removal below relies on.
  await rowOf(page, '青皮核桃').getByText('已失效').waitFor()
  await press(page, '批量管理')
  await press(page, '清除失效')
  await rowOf(page, '青皮核桃').waitFor({ state: 'hidden' })
  await press(page, '2024-03-05', 'checkbox')
  // Opening 小米 moves its entry from this day to today. Because the list has changed, the app clears the selection.
  await rowOf(page, '小米').click()
  await sees(page, '商品详情', '我想要')
  await press(page, '返回')
  await page.getByRole('checkbox', { name: '2024-03-05', checked: false }).waitFor()
  // With the selection cleared, deleting must ask for a choice and remove nothing.
  await press(page, '删除')
  await sees(page, '请选择要删除的内容')
  await press(page, '2024-03-05', 'checkbox')
  await press(page, '删除')
  await sees(page, '删除成功！')
  // 青皮核桃 went with the expired goods and 西红柿 with its day. 小米 survives because its entry had moved
  // to today, and 葡萄 because its day was never selected.
  expect(marks.where({ userId }).all.map(row => row.productId).sort()).toEqual([goodsNamed('葡萄').productId, goodsNamed('小米').productId].sort())
})

it('lets the user follow one of their fans', async ({ page }) => {
  await signIn(page, 'test4', `${market}/center/myFans`)
  // The exact name picks a fan who is not followed back yet. The search runs again at each use, so
  // the name is read before the button changes.
  const fan = top(page).locator('article').filter({ has: page.getByRole('button', { name: '关注', exact: true }) }).first()
  const name = await fan.getByRole('heading').textContent()
  await fan.getByRole('button').click()
  await sees(page, `${name} 是否关注TA?`)
  await press(page, '确定')
  await sees(page, '关注成功')
  await expect.poll(() => text(page, '互相关注').count()).toBe(2)
})

it('does not follow a seller again whom the user has unfollowed on another phone', async ({ page }) => {
  const { productUserId, productUserName } = goodsNamed('西红柿')
  const { relationshipId } = relations.add({ userId: accountOf('test5').userId, productUserId, productUserName, actionType: '1' })
  await signIn(page, 'test5', `${market}/center/myFollow`)
  await sees(page, productUserName)
  // Removes the relation behind the open page, which still shows the seller as followed.
  relations.delete(relationshipId)
  await press(page, '已关注')
  await sees(page, '内容有更新，请核对后再操作', '暂无数据')
  // If the button simply switched the state, the tap would create a new relation here.
  expect(relations.where({ userId: accountOf('test5').userId }).all).toEqual([])
})

it('blocks a seller, and keeps them on the list of blocked sellers if the service refuses to unblock them', async ({ page }) => {
  const { productUserId, productUserName } = goodsNamed('西红柿')
  const { userId } = accountOf('test5')
  // The user also follows the seller, and this service returns both relations in the blacklist.
  relations.add({ userId, productUserId, productUserName, actionType: '1' })
  // The reply ignores which kind of relation was asked for, so the app itself has to pick out the
  // blocked sellers.
  platform.answer(xccsService, { findXccsPeopleRelationshipList: () => ({ resultsList: relations.where({ userId }).all }) })
  await signIn(page, 'test5', detailOf('西红柿'))
  await press(page, '更多')
  await text(page, '加入黑名单').click()
  await sees(page, /已加入黑名单|操作成功/)
  // This service unblocks a seller who is blocked a second time.
  platform.answer(xccsService, {
    addXccsPeopleRelationship() {
      // This replacement only deletes. The seller can be found on the blacklist below only if the
      // app does not send the second blocking at all.
      relations.delete(relations.where({ productUserId, actionType: '2' }).all.map(row => row.relationshipId))
      return { code: '200' }
    },
  })
  await press(page, '更多')
  await text(page, /^加入黑名单$/).click()
  await sees(page, '操作成功')
  await page.goto(`/#${market}/center/myBlackList`)
  // Used up in this order: an error that must keep the seller on the list, then an empty reply and
  // code "0", which both count as success.
  const replies = [{ code: 'error', message: '系统繁忙' }, {}, { code: '0' }]
  platform.answer(xccsService, { deleteXccsPeopleRelationship: () => replies.shift()! })
  await pressIn(page, productUserName, '撤销黑名单')
  await sees(page, '系统繁忙')
  await pressIn(page, productUserName, '删除')
  await sees(page, '暂无数据')
  // None of the replaced replies deletes anything, so the seller is back after the reload and the
  // third reply can be tried.
  await page.reload()
  await pressIn(page, productUserName, '删除')
  await sees(page, '暂无数据')
  const { value } = platform.lastRequest(xccsService, 'deleteXccsPeopleRelationship')!
  // The id sent must be that of the blocking. Sending the other relation would end the following
  // instead.
  expect(relations.get(value)).toMatchObject({ productUserId, actionType: '2' })
})

it('follows and unfollows a seller, and sends and withdraws a report about them', async ({ page }) => {
  await signIn(page, 'test5', detailOf('西红柿'))
  await press(page, '商家主页')
  // Gives `NaN` while the number is not on the page, so the text has to be awaited before the
  // first reading.
  const fans = async () => Number(/粉丝数量：(\d+)/.exec(await top(page).textContent() ?? '')?.[1])
  await sees(page, '粉丝数量')
  const before = await fans()
  await press(page, '关注')
  await sees(page, '关注成功', '已关注')
  expect(await fans()).toBe(before + 1)
  await press(page, '已关注')
  await sees(page, '取消关注成功')
  await expect.poll(fans).toBe(before)
  await press(page, '更多')
  // The anchors restrict the match to the menu entry itself and exclude longer texts that contain
  // the same word.
  await text(page, /^举报$/).click()
  await fill(page, { 请填写举报原因: '缺斤少两' })
  await press(page, '举报')
  await sees(page, '操作成功')
  expect(reports.all.at(-1)).toMatchObject({ reason: '缺斤少两', userId: accountOf('test5').userId, productUserId: accountOf('test3').userId })
  await page.goto(`/#${market}/center/myReport`)
  await press(page, '撤销举报')
  await sees(page, '撤销举报成功', '暂无数据')
})

it.for([401, 500])('renews a token that the market refuses with the HTTP status %d, and sends the report once more', async (status, { page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource/)
  await signIn(page, 'test5', `${market}/storeHome/storeHome?id=${accountOf('test3').userId}`)
  // The browser hides a reply from another origin without this header, and the app could then see
  // neither the status nor the message.
  const refusal = { status, headers: { 'access-control-allow-origin': '*' }, json: { message: 'Token失效，请重新登录' } }
  // `times: 1` refuses only the first attempt. The repeated one reaches the platform and is
  // stored.
  await page.route('**/api/reportInfo', route => route.fulfill(refusal), { times: 1 })
  await press(page, '更多')
  await text(page, /^举报$/).click()
  await fill(page, { 请填写举报原因: '缺斤少两' })
  await press(page, '举报')
  await sees(page, '操作成功')
  // One report proves both that the app tried again and that it did so only once.
  expect(reports.all.filter(({ reason }) => reason === '缺斤少两').length).toBe(1)
})
