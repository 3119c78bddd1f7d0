/*
 * Drives the shop's pages as sellers and buyers do, and checks both what the pages show and what
 * the platform has stored or was asked to store. The first test follows one product from a new
 * shop to its review, so its steps depend on each other and must keep their order. The others sign
 * in and set up one situation: a lost or late reply, a record changed meanwhile, or an odd answer
 * from a service. Replaced answers, held calls and troubles are set up before the step that
 * triggers the call. At the end, `testForms` receives the forms for new records with a function
 * that fills in each.
 */
import type { Page } from 'playwright-core'
import { shelves, stores } from '@platform/jyxc/records'
import { accountOf } from '@platform/users'
import { addresses, appraisals, goods } from '@platform/xccs/records'
import { xccsService } from '@proto/xccs/service'
import { choose, expect, field, fill, givePicture, hold, it, platform, press, sees, signIn, text, top } from '../app'
import { testForms } from '../form-troubles'
import { basketOf, goodsNamed, linesOf, shop } from './shop'

const back = (page: Page) => press(page, '返回')

/**
 * Fills in those fields of new goods that are not text fields: category, unit, picking time, shelf and picture. `shelf` is a shelf of the
 * seller's shop.
 */
async function completeGoods(page: Page, shelf: string) {
  // The order matters where buttons share a label: 确定 closes the time picker here and confirms the
  // picture further down, so each must be finished before the next begins.
  await choose(page, '商品类别', '家有鲜菜')
  await choose(page, '单位', '斤')
  await choose(page, '采摘时间')
  await press(page, '确定')
  await press(page, shelf)
  // Takes the last of the buttons with this name, because the page may have several places for
  // pictures.
  await givePicture(page, () => top(page).getByRole('button', { name: '添加图片' }).last().click())
  await sees(page, '拖动或双指缩放图片')
  // Combines two locators, so the click waits until 确定 exists without the loading class. A click
  // while the picture is still loading would have no use.
  await page.locator('button:not(.van-button--loading)').and(page.getByRole('button', { name: '确定' })).click()
  // The picture editor must be gone before the caller goes on, since its texts and buttons would
  // otherwise still be on the page.
  await text(page, '拖动或双指缩放图片').waitFor({ state: 'hidden' })
}

/**
 * Looks up the store by name, then takes the first shelf with its `storeId`. The store and at
 * least one shelf must exist, otherwise reading the missing record throws.
 */
const shelfOf = (storeName: string) => shelves.where({ storeId: stores.where({ storeName }).all[0]!.storeId }).all[0]!.goodsAreaName
/**
 * The first test's sums rest on these numbers: three pieces at the reduced price of 2.5 cost 7.50,
 * and leave 7 of the 10 in stock.
 */
const goodsTexts = { 标题: '秋黄瓜', 商品价格: '5', 库存: '10', 打折价格: '2.5', 商品详情: '今早现摘' }
const fillStore = (page: Page) => fill(page, { '店铺名:': '石桥菜园', '配送时间:': '上午' })

/** Presses a button whose call succeeds, but whose reply is lost. The app has to find out that the call has succeeded. */
async function loseReply(page: Page, button: string, method: string) {
  // Set before the press, so that the call made by the press is the one affected. Callers then
  // count the stored records: a second one would mean that the app had sent the content again.
  platform.trouble(method, 'lost')
  await press(page, button)
}

it('creates a shop and sells goods, from the basket to the review, although replies are lost', { timeout: 180_000 }, async ({ page, phoneOf, allowedErrors }) => {
  // Losing replies on purpose makes the browser and the app report errors, which this test has to
  // accept.
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, 'test3', `${shop}/userCenter/userCenter`)
  await press(page, '发布', 'tab')
  // These texts are typed before the seller has a shop, and are not typed again. The record found
  // later under the name 秋黄瓜 therefore shows that the form kept them throughout the visit to the
  // shop pages.
  await fill(page, goodsTexts)
  await sees(page, '请先在“我的店铺”中设置店铺和货架')
  await press(page, '我的', 'tab')
  await press(page, '我的店铺')
  await press(page, '新增店铺')
  await fillStore(page)
  await press(page, '常买')
  await press(page, '推荐')
  // Waits for the contact's name, which the test does not enter, so that the form is not sent
  // before the contact has loaded.
  await sees(page, accountOf('test3').realName)
  await loseReply(page, '确定', 'addXccsStore')
  await sees(page, '店铺货架:', '必点爆款')
  // The call had already stored the shop when its reply was lost, so a blind repetition would make
  // this 2.
  expect(stores.where({ storeName: '石桥菜园' }).all.length).toBe(1)
  // Going back must skip the form that was sent.
  await back(page)
  await sees(page, '我的店铺')
  await back(page)
  await text(page, '请先在“我的店铺”中设置店铺和货架').waitFor({ state: 'hidden' })
  // Sent while the shelf and the picture are still missing, to see both messages before
  // `completeGoods` supplies them.
  await press(page, '完成')
  await sees(page, '请选择货架', '请选择轮播图')
  await completeGoods(page, '新品尝鲜')
  await text(page, '请选择轮播图').waitFor({ state: 'hidden' })
  await loseReply(page, '完成', 'addProductInfo')
  await sees(page, '发布成功', '近日爆款')
  expect(goods.where({ productName: '秋黄瓜' }).all.length).toBe(1)
  // The goods form was never given an address. The stored goods are expected to carry the seller's
  // own one, joined from `area` and `address`.
  const home = addresses.where({ createUserId: accountOf('test3').userId }).all[0]!
  // `goodsArea` is the shelf that was pressed. With a single picture, the cover and the slide show
  // must be the same. The label 新鲜绿色 was not chosen in this test, so it has to come from the form
  // itself.
  expect(goodsNamed('秋黄瓜')).toMatchObject({ address: home.area + home.address, storeName: '石桥菜园', goodsArea: '新品尝鲜', productLable: '新鲜绿色', coverPicture: goodsNamed('秋黄瓜').slideShowImage })
  await back(page)
  // No title field may be left after going back, which shows that the sent form was not returned
  // to.
  await expect.poll(() => field(page, '标题').count()).toBe(0)

  // The buyer uses a phone of his own, while the seller's `page` stays open where it is and is
  // used again after the purchase.
  const buyer = await phoneOf('村民（二）', `${shop}/index`)
  await press(buyer, '特价超值', 'tab')
  await top(buyer).locator('.waterfall').getByRole('button', { name: '秋黄瓜' }).click()
  await press(buyer, '加入菜篮子')
  // The badge shows that the first piece has arrived in the basket before the buyer leaves the
  // page.
  await top(buyer).locator('.van-badge', { hasText: '1' }).waitFor()
  await back(buyer)
  await press(buyer, '家有鲜菜')
  await press(buyer, '添加秋黄瓜')
  await press(buyer, '秋黄瓜')
  // One piece was added on the product page and one in the list: 2 × 2.50 = 5.00. This also shows
  // that the buyer's basket was empty at the start.
  await sees(buyer, '合计 ￥5.00')
  await press(buyer, '添加秋黄瓜')
  await press(buyer, '添加秋黄瓜')
  // Two more pieces make 4 × 2.50 = 10.00.
  await sees(buyer, '合计 ￥10.00')
  await press(buyer, '菜篮子')
  await press(buyer, '减少秋黄瓜')
  await press(buyer, '管理')
  await press(buyer, '全选', 'checkbox')
  // One piece was taken away, which leaves 3 × 2.50 = 7.50. The basket, the list page and the
  // checkout must agree on this sum.
  await sees(buyer, '合计 ￥7.50')
  await back(buyer)
  await sees(buyer, '全部商品', '合计 ￥7.50')
  await press(buyer, '结算')
  await sees(buyer, '小计：￥7.50', '合计 ￥7.50', accountOf('村民（二）').realName)
  await fill(buyer, { 订单备注: '要嫩的' })
  await press(buyer, '支付')
  await sees(buyer, '购买成功', '合计 ￥0.00')
  // Paying must empty the basket and take the three pieces from the stock: 10 − 3 = 7, which the
  // platform keeps as text.
  expect([basketOf('村民（二）'), goodsNamed('秋黄瓜').stock]).toEqual([[], '7'])

  await press(page, '我的', 'tab')
  await press(page, '订单管理')
  // The order was placed without choosing an address, so the seller should see the one that is
  // marked as the buyer's default.
  const { area, address } = addresses.where({ createUserId: accountOf('村民（二）').userId, defalutValue: '1' }).all[0]!
  // The same three details are expected before the confirmation, in the open orders, and after it,
  // in the sales record.
  const delivery = ['秋黄瓜：要嫩的', accountOf('村民（二）').mobilePhone, area + address]
  await sees(page, ...delivery)
  await press(page, '确认')
  // Confirming takes the order off this list. It must then turn up under 销售记录 with its three
  // pieces.
  await sees(page, '暂无数据')
  await press(page, '销售记录', 'tab')
  await sees(page, '共3件', ...delivery)
  await back(page)
  await press(page, '卖家统计')
  await sees(page, '总成交量 3')
  await press(page, '秋黄瓜')
  await sees(page, '今早现摘')

  await buyer.goto(`/#${shop}/userCenter/orderCenter/orderToEvaluation`)
  await press(buyer, '评价')
  await press(buyer, '提交')
  // An empty review is refused with both messages at once, so nothing has been sent before the
  // lost reply below.
  await sees(buyer, '请评分', '请输入详细评价内容')
  // The anchors keep the pattern from matching the message 请评分, which is on the page at this
  // moment.
  await text(buyer, /^评分$/).click()
  await text(buyer, '一般').click()
  await buyer.getByRole('textbox').fill('有点老')
  await loseReply(buyer, '提交', 'addXccsAppraise')
  // The empty list shows that the order no longer waits for a review, although the reply to the
  // review was lost.
  await sees(buyer, '评价成功', '暂无数据')
  await page.goto(`/#${shop}/productDetail/productEvaluation?id=${goodsNamed('秋黄瓜').productId}`)
  // The middle rating 一般 counts among the medium and poor reviews, hence the 1.
  await press(page, '中/差评 (1)')
  await sees(page, '有点老')
})

it('shows the seller the address of each buyer, even if the service returns all purchases without the basket as one order', async ({ page }) => {
  const line = { productName: '酥梨', price: 4, tradeNum: 1, totalPrice: 3.5, orderType: '1' }
  // Both lines share one group with `togetherOrderId` '0'. The first has no `createTime` of its
  // own and must take the group's 08:00, while the second keeps its own 09:00.
  platform.answer(xccsService, {
    getOrderInfoJyxc: () => ({
      resultsList: [{
        togetherOrderId: '0',
        createTime: '2024-03-01 08:00:00',
        resultsList: [
          { ...line, orderId: '1', linkName: '张三', receiveAddress: '柳湾村1号' },
          { ...line, orderId: '2', linkName: '李四', receiveAddress: '东坡村9号', createTime: '2024-03-02 09:00:00' },
        ],
      }],
    }),
  })
  await signIn(page, 'test4', `${shop}/userCenter/buyOrderCenter/buyOrderCenter`)
  await sees(page, '柳湾村1号', '东坡村9号')
  const orders = await top(page).locator('.card').allInnerTexts()
  // Picks the first time and the buyer's name from each card. The later order must come first, and
  // each time must stand with its own buyer: a single card for the whole group would give one pair
  // instead of two.
  expect(orders.map(order => [/\d\d:\d\d/.exec(order)![0], /张三|李四/.exec(order)![0]])).toEqual([['09:00', '李四'], ['08:00', '张三']])

  await page.goto(`/#${shop}/userCenter/orderCenter/totalOrder`)
  // 3.50 is the `totalPrice` of one line. Neither the `price` of 4 nor the sum of both lines,
  // 7.00, would match.
  await sees(page, '合计: ￥3.50')
})

it('stores a review on a retry although an earlier order has a review with the same text', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const { productId, orderId, createUserId } = linesOf('test4')[0]!
  // This review has the same product, user and text as the one sent below, but no `orderId`. An
  // app that compared just those fields would take it for its own.
  appraisals.add({ productId, userId: createUserId, content: '不错', appraiseStar: 3 })
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/evaluationDetail?id=${productId}&orderId=${orderId}`)
  await text(page, /^评分$/).click()
  await text(page, '一般').click()
  await page.getByRole('textbox').fill('不错')
  // After a 504 the app cannot know whether the service has stored the review.
  platform.trouble('addXccsAppraise', { http: 504 })
  await press(page, '提交')
  await press(page, '我知道了')
  await press(page, '提交')
  // The app has to ask here. Reporting success because of the older review would lose the new one.
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  await press(page, '确定')
  await sees(page, '评价成功')
  // Counts by order, so the review added at the start is left out.
  expect(appraisals.where({ orderId }).all.length).toBe(1)
})

it('shows goods on the checkout page that were added to the basket just before', async ({ page }) => {
  await signIn(page, 'test3', `${shop}/storeHome/storeHome?id=${goodsNamed('沙瓤西红柿').storeId}`)
  await press(page, '添加沙瓤西红柿')
  // Follows the press that adds the tomatoes without waiting for any sign that the basket has
  // changed, so checkout has to cope with an addition that may still be under way.
  await press(page, '结算')
  await sees(page, '小计：￥2.50')
})

it('keeps all other fields when the user edits the stock of goods that are not on sale', async ({ page }) => {
  // Copies the record, because the platform changes its own object when it saves. Without the
  // copy, the comparison below would compare the record with itself.
  const before = { ...goodsNamed('螺丝辣椒') }
  await signIn(page, 'test4', `${shop}/userCenter/releaseCenter/releaseCenter`)
  await press(page, '已下架', 'tab')
  await sees(page, '螺丝辣椒')
  await press(page, '编辑')
  await field(page, '库存').fill('9')
  // Chooses the contact that the goods already have. This must not replace the stored address or
  // phone number.
  await choose(page, '联系人', before.linkName)
  await press(page, '完成')
  await sees(page, '编辑成功', '在售中')
  // Lists what the edit must leave alone. `stock` is missing here because it is expected to become
  // '9'.
  const { sellStatus, address, addressId, linkName, phone, goodsArea, productLable, images, slideShowImage, pickDate, storeId } = before
  expect(goodsNamed('螺丝辣椒')).toMatchObject({ sellStatus, address, addressId, linkName, phone, goodsArea, productLable, images, slideShowImage, pickDate, storeId, stock: '9' })

  // The page shows the goods on sale after saving, while these goods keep their `sellStatus`, so
  // the test has to return to the other tab.
  await press(page, '已下架', 'tab')
  await sees(page, '螺丝辣椒')
  await press(page, '删除')
  await sees(page, '操作成功', '暂无数据')
  await press(page, '已删除', 'tab')
  await sees(page, '螺丝辣椒', '撤销删除')
})

it('stores the corrected phone number of a product\'s contact with the next change of the product', async ({ page }) => {
  // This is the platform's own object and not a copy, so the phone number read from it later is
  // the saved one. The name hides the imported table `goods` within this test.
  const goods = goodsNamed('螺丝辣椒')
  // The seller has another address record with the same name and the old number.
  addresses.get(goods.addressId).phone = '13812340000'
  await signIn(page, 'test4', `${shop}/jyxcRelease/jyxcRelease?id=${goods.productId}`)
  // Saves without touching the form: the new number must come from the address record that
  // `addressId` points to.
  await press(page, '完成')
  await sees(page, '编辑成功', '在售中')
  expect(goods.phone).toBe('13812340000')

  // The number is corrected again. Then another phone chooses another contact, who is not among the seller's address records.
  addresses.get(goods.addressId).phone = '13812350000'
  await page.goto(`/#${shop}/jyxcRelease/jyxcRelease?id=${goods.productId}`)
  // The form must have loaded the old contact before the record changes below. Otherwise it would
  // open with the new one, and there would be no conflict to report.
  await sees(page, goods.linkName)
  Object.assign(goods, { linkName: '赵六', phone: '13900009999' })
  await press(page, '完成')
  // The first press is answered with a request to check the content, and the second one saves.
  await sees(page, '内容有更新，请核对后再操作')
  await press(page, '完成')
  await sees(page, '编辑成功', '在售中')
  // The other phone's contact must win. The corrected number 13812350000 belongs to the earlier
  // contact and may not be put beside the name 赵六.
  expect(goods.phone).toBe('13900009999')
})

it('saves an address if the map service is down, but not if the map service does not know the address', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|网络/)
  await signIn(page, 'test5', `${shop}/userCenter/addressCenter/addAddress/addAddress`)
  await fill(page, { '联系人:': '李大妈', '联系电话': '13812345678', '详细地址': '无此地' })
  // The map service answers properly here, but with an empty list: it works and does not know the
  // place.
  await page.route('**/geocode/geo?*', route => route.fulfill({ json: { status: '1', geocodes: [] } }))
  await press(page, '完成')
  await sees(page, '该地址无效，请重新编辑地址')
  // The refusal has to come before any call to the shop's service.
  expect(platform.lastRequest(xccsService, 'addXccsAddress')).toBeUndefined()

  // Playwright asks the route added last first, so this one replaces the empty answer with a
  // failed connection.
  await page.route('**/geocode/geo?*', route => route.abort())
  await press(page, '完成')
  await sees(page, /成功/)
  // Without a position the longitude is sent as 0. `lable` and `defalutValue` were not filled in
  // by the test, so these are the form's own values.
  expect(platform.lastRequest(xccsService, 'addXccsAddress')).toMatchObject({ address: '无此地', lable: '家', defalutValue: '1', longitude: 0 })

  // The user must be able to correct the phone number of a stored address, even if the map service does not know the address.
  const { addressId } = addresses.where({ address: '无此地' }).all[0]!
  // Waits until the old form has closed. Otherwise the next `fill` could reach it instead of the
  // form for the stored address.
  await expect.poll(() => field(page, '详细地址').count()).toBe(0)
  await page.route('**/geocode/geo?*', route => route.fulfill({ json: { status: '1', geocodes: [] } }))
  await page.goto(`/#${shop}/userCenter/addressCenter/addAddress/addAddress?id=${addressId}`)
  await fill(page, { 联系电话: '13812340000' })
  await press(page, '完成')
  await sees(page, '修改成功')
})

it('stores the position of the typed address, not that of another place chosen before', async ({ page }) => {
  await signIn(page, 'test5', `${shop}/userCenter/addressCenter/addAddress/addAddress`)
  await press(page, '选择位置')
  // Gives the form a position first, which the address typed next must make obsolete.
  await page.locator('.place-chooser').getByText('沙河村', { exact: true }).click()
  await fill(page, { '联系人:': '李大妈', '联系电话': '13812345678', '详细地址': 'Wenlo县青禾镇柳湾村6组' })
  await press(page, '完成')
  await sees(page, '添加成功')
  expect(platform.lastRequest(xccsService, 'addXccsAddress')).toMatchObject({ longitude: 110.44, latitude: 35.45 })
})

it('asks for the detailed address when a contact without one is edited', async ({ page }) => {
  platform.answer(xccsService, {
    // The record has an `area` but no `address`, the state in which the form has to ask.
    findXccsAddressById: () => ({ addressId: '1', linkName: '张三', phone: '13800000000', area: '青山县 柳湾村 ' }),
    updateXccsAddress: () => ({ code: '200' }),
  })
  await signIn(page, 'test4', `${shop}/userCenter/addressCenter/addAddress/addAddress?id=1`)
  await press(page, '完成')
  await sees(page, '请填写详细地址')
  await fill(page, { 详细地址: '青山县 柳湾村 5号' })
  await press(page, '完成')
  // The typed text starts with the stored area, which must be cut off again: '青山县 柳湾村 5号' becomes
  // the area '青山县 柳湾村 ' and the address '5号'.
  await expect.poll(() => platform.lastRequest(xccsService, 'updateXccsAddress')).toMatchObject({ area: '青山县 柳湾村 ', address: '5号' })
})

it('saves an address without losing the fields that the form does not show', async ({ page }) => {
  const record = addresses.where({ createUserId: accountOf('test4').userId }).all[0]!
  // `Object.assign` changes the platform's record and returns it, so the form loads the added
  // `wechat`, and the two constants hold what must come back.
  const { area, wechat } = Object.assign(record, { wechat: 'zhang' })
  const form = `${shop}/userCenter/addressCenter/addAddress/addAddress?id=${record.addressId}`
  await signIn(page, 'test4', form)
  await fill(page, { '联系人:': '李大妈' })
  await press(page, '完成')
  await sees(page, '修改成功')
  expect(platform.lastRequest(xccsService, 'updateXccsAddress')).toMatchObject({ area, wechat, linkName: '李大妈' })

  // When the user picks another village, the stored area must change too, although the form has no separate field for it.
  await expect.poll(() => field(page, '详细地址').count()).toBe(0)
  await page.goto(`/#${form}`)
  await press(page, '选择位置')
  await page.getByRole('searchbox').fill('东坡村')
  await page.keyboard.press('Enter')
  // The exact match avoids places whose names merely contain 东坡村.
  await page.locator('.place-chooser').getByText('东坡村', { exact: true }).click()
  await press(page, '完成')
  await sees(page, '修改成功')
  await page.goto(`/#${shop}/userCenter/addressCenter/addressCenter`)
  // The anchors require the whole text to match, so no remainder of the former area or address may
  // stand beside the new one.
  await sees(page, /^Harlu省Mirran市Wenlo县东坡村$/)
})

it('keeps an unfinished form for new goods when the list of shops loads late, and when the user visits another tab', async ({ page }) => {
  // The hold has to be in place before the page opens and asks for the shops.
  const release = await hold(page, 'findXccsStoreList')
  await signIn(page, 'test4', `${shop}/jyxcRelease/jyxcRelease`)
  await fill(page, { 标题: '秋黄瓜' })
  const { area, address } = addresses.where({ createUserId: accountOf('test4').userId, lable: '' }).all[0]!
  // The stored parts may contain spaces, while the page is expected to show the address without
  // them.
  const chosen = (area + address).replace(/\s/g, '')
  await choose(page, '商品地址', chosen)
  release()
  await sees(page, '柳湾鲜菜店', chosen)
  await press(page, '必点爆款')
  // Chooses the shop again after the shelf. The shelf must stay pressed, as the next line checks.
  await choose(page, '所属店铺', '柳湾鲜菜店')
  await top(page).getByRole('button', { name: '必点爆款', pressed: true }).waitFor()

  await press(page, '我的', 'tab')
  await press(page, '我的店铺')
  await press(page, '编辑')
  // Pressing a shelf that the shop already has takes it away, which makes the choice in the
  // unfinished form invalid.
  await press(page, '必点爆款')
  await press(page, '确定')
  await sees(page, '修改成功', '店铺管理')
  await back(page)
  await press(page, '发布', 'tab')
  await sees(page, chosen)
  expect(await field(page, '标题').inputValue()).toBe('秋黄瓜')
  // The shop no longer has the chosen shelf.
  await text(page, '必点爆款').waitFor({ state: 'hidden' })
  await press(page, '完成')
  await sees(page, '请选择货架')
})

it('shows the address with which a shop will be stored, even if its contact person belongs to another address than the chosen one', async ({ page }) => {
  // This service offers all of the user's contacts for every address.
  const resultsList = [['1', '张三', '柳湾村1号'], ['2', '李四', '东坡村9号'], ['3', '王五', '']].map(([addressId, linkName, address]) => ({ addressId, linkName, phone: '13800000000', address }))
  // The replies ignore the request, so the contacts offered do not depend on the chosen address.
  platform.answer(xccsService, { findXccsAddressList: () => ({ resultsList }), addXccsStore: () => ({ code: '200' }) })
  await signIn(page, 'test3', `${shop}/userCenter/storeHomeCenter/addStore/addStore`)
  await fillStore(page)
  await sees(page, '柳湾村1号')
  // 王五 has an empty address, so the shop must not be sent with him. 李四 has one, and his
  // `addressId` '2' is what the request must contain.
  await choose(page, '联系人:', '王五')
  await press(page, '确定')
  await sees(page, '该联系人没有详细地址，请选择其他联系人')
  await choose(page, '联系人:', '李四')
  await sees(page, '东坡村9号')
  await press(page, '确定')
  await expect.poll(() => platform.lastRequest(xccsService, 'addXccsStore')).toMatchObject({ addressId: '2' })
})

it('keeps the address of new goods when their contact, who belongs to another address, gets a new name', async ({ page }) => {
  const contacts = [{ addressId: '1', linkName: '张三', phone: '13800000001', address: '柳湾村1号' }, { addressId: '2', linkName: '李四', phone: '13800000002', address: '东坡村9号' }]
  // The reply refers to the array `contacts` itself. Renaming an entry later therefore changes
  // what the next call returns.
  platform.answer(xccsService, { findXccsAddressList: () => ({ resultsList: contacts }) })
  await signIn(page, 'test4', `${shop}/jyxcRelease/jyxcRelease`)
  await choose(page, '商品地址', '柳湾村1号')
  await choose(page, '联系人', '李四')
  await press(page, '我的', 'tab')
  await sees(page, '我的服务')
  // Renamed while another tab is open, so the form learns of it on the return. It has to find 李四
  // by something other than his name and still keep the address of the first entry.
  contacts[1]!.linkName = '李师傅'
  await press(page, '发布', 'tab')
  await sees(page, '李师傅', '柳湾村1号')
})

it('shows an empty form after the goods were published', async ({ page }) => {
  await signIn(page, 'test4', `${shop}/jyxcRelease/jyxcRelease`)
  await sees(page, '柳湾鲜菜店')
  await fill(page, goodsTexts)
  await completeGoods(page, shelfOf('柳湾鲜菜店'))
  // Holds the reply so that the user can leave the form while it is being sent.
  const release = await hold(page, 'addProductInfo')
  await press(page, '完成')
  await press(page, '我的', 'tab')
  await sees(page, '我的店铺')
  release()
  await sees(page, '发布成功')
  await press(page, '发布', 'tab')
  // The success arrived while another tab was open. The form must be emptied all the same, or the
  // same goods could be published twice.
  await expect.poll(() => field(page, '标题').inputValue()).toBe('')
})

testForms({
  'new goods of the shop': {
    as: 'test4',
    route: `${shop}/jyxcRelease/jyxcRelease`,
    // Waits for the shop's name before filling in the form, since the shelf buttons depend on the
    // shop.
    async fill(page) {
      await sees(page, '柳湾鲜菜店')
      await fill(page, goodsTexts)
      await completeGoods(page, shelfOf('柳湾鲜菜店'))
    },
    send: '完成',
    method: 'addProductInfo',
    done: '发布成功',
  },
  'a review of an order': {
    as: 'test4',
    // A function puts off the lookup until the route is needed, instead of reading the orders
    // while the cases are being registered.
    route: () => `${shop}/userCenter/orderCenter/evaluationDetail?id=${linesOf('test4')[0]!.productId}&orderId=${linesOf('test4')[0]!.orderId}`,
    async fill(page) {
      await text(page, /^评分$/).click()
      await text(page, '一般').click()
      await page.getByRole('textbox').fill('不错')
    },
    send: '提交',
    method: 'addXccsAppraise',
    done: /(?:添加|修改|评价|操作|提交)成功/,
    isFinal: true,
  },
  'a new shop': {
    as: 'test3',
    route: `${shop}/userCenter/storeHomeCenter/addStore/addStore`,
    async fill(page) {
      await fillStore(page)
      await sees(page, accountOf('test3').realName)
    },
    send: '确定',
    method: 'addXccsStore',
    done: /(?:添加|修改|评价|操作|提交)成功/,
  },
  'a delivery address': {
    as: 'test5',
    route: `${shop}/userCenter/addressCenter/addAddress/addAddress`,
    fill: page => fill(page, { '联系人:': '李大妈', '联系电话': '13812345678', '详细地址': '石桥村12号' }),
    send: '完成',
    method: 'addXccsAddress',
    done: /(?:添加|修改|评价|操作|提交)成功/,
  },
  'an order from the basket': {
    as: 'test4',
    // Checks out the last line of the basket alone. The line is looked up when the function is
    // called, because a paid line leaves the basket.
    route: () => `${shop}/orderSettlement/orderSettlement?ids=${basketOf('test4').at(-1)!.orderId}`,
    async fill(page) {
      await fill(page, { 订单备注: '放门口' })
      await sees(page, accountOf('test4').realName)
    },
    send: '支付',
    method: 'updateXccsOrderRelation',
    done: /(?:购买|操作|提交)成功|订单可能已提交/,
    isFinal: true,
  },
})
