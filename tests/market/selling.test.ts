/*
 * Drives the seller's side of the market: the form for goods, the contacts, the trace batches and
 * records, and the list of goods on sale. Tests sign in, act through the visible page, and then
 * compare the message with the platform's last request or its stored records. Some change those
 * records directly while a page is open, to play a change made elsewhere. Others replace answers
 * of the service or hold them back to fix the order in which replies arrive. Checks with `count`
 * do not wait, so a test first waits for something that shows the page is ready.
 */
import { issueToken } from '@platform/tokens'
import { accountOf } from '@platform/users'
import { addresses, batches, traces } from '@platform/xccs/records'
import { xccsService } from '@proto/xccs/service'
import { choose, comeBackLater, expect, field, fill, givePicture, hold, it, platform, press, sees, signIn, text, top } from '../app'
import { pickPlace } from '../boards'
import { pickArea } from '../subsidy/pick-area'
import { chooseCategory, fillRelease, goodsNamed, market, pressIn, rowOf } from './market'

/**
 * The goods are looked up at each call, so the route is built from the records as they are at that
 * moment.
 */
const editApples = () => `${market}/release/release?id=${goodsNamed('红富士').productId}`

it('keeps the draft and the input when the form for new goods has an error or is refused', async ({ page }) => {
  await signIn(page, 'test4', `${market}/release/release`)
  await fillRelease(page)
  await press(page, '存草稿')
  await sees(page, '在售中')
  await press(page, '返回')
  // The price 'abc' is refused by the form itself. The second try below has a valid price and is
  // refused by the service, so both kinds of failure are covered.
  await fill(page, { 销售价格: 'abc' })
  await press(page, '立即发布')
  await sees(page, '请正确填写销售价格')

  await fill(page, { 销售价格: '2' })
  platform.answer(xccsService, { addProductInfo: () => ({ code: '' }) })
  await press(page, '立即发布')
  await sees(page, '发布失败')
  expect(await field(page, '商品标题').inputValue()).toBe('霜降雪梨')
  // A refused publication must leave the saved draft in place as well as the visible input.
  expect(await page.evaluate(() => localStorage.getItem('app:zcGoodInfo'))).toContain('霜降雪梨')

  // Change the seller's phone number, and give the draft a trace batch (溯源批次). After a reload, the form must show the new number. Loading
  // the records of the batch must not prevent this.
  addresses.where({ createUserId: accountOf('test4').userId, defalutValue: '1' }).all[0]!.phone = '13899998888'
  // The callback runs in the browser and cannot see variables of the test, so the batch id is
  // passed in as an argument.
  await page.evaluate((categoryBatchId) => {
    const draft = JSON.parse(localStorage.getItem('app:zcGoodInfo')!)
    localStorage.setItem('app:zcGoodInfo', JSON.stringify({ ...draft, hasBatch: '1', categoryBatchId }))
  }, goodsNamed('红富士').categoryBatchId)
  // The reload discards what the page holds in memory, so the form is rebuilt from the draft in
  // `localStorage` and from the service.
  await page.reload()
  await expect.poll(() => field(page, '联系电话').inputValue()).toBe('13899998888')
})

it('returns to the unsent form for new goods from the tab "发布", but shows an empty form after the goods were published', async ({ page }) => {
  await signIn(page, 'test4', `${market}/release/release`)
  await fillRelease(page)
  // `fillRelease` adds just the cover and the slide show. This third group is filled here so that
  // the stored goods can be checked for its picture.
  const pictures = top(page).getByRole('group', { name: '详情图' })
  await givePicture(page, () => pictures.getByRole('button', { name: '添加图片' }).click())
  await pictures.getByRole('button', { name: '查看图片' }).waitFor()
  await press(page, '超市', 'tab')
  await press(page, '发布', 'tab')
  await sees(page, '商品标题')
  expect(await field(page, '商品标题').inputValue()).toBe('霜降雪梨')
  // The reply is held so that the user has already left the form when the goods are published. The
  // form must be emptied all the same.
  const release = await hold(page, 'addProductInfo')
  await press(page, '立即发布')
  await press(page, '超市', 'tab')
  await sees(page, '乡村超市')
  release()
  await sees(page, '发布成功')
  expect(goodsNamed('霜降雪梨').images).not.toBe('')
  await press(page, '发布', 'tab')
  await sees(page, '商品标题')
  expect(await field(page, '商品标题').inputValue()).toBe('')
})

it('keeps the address of goods when they are edited, and accepts a contact whose name contains "&"', async ({ page }) => {
  // `Object.assign` changes the stored goods themselves and returns them, so the page loads the
  // new address and trace type.
  const { address, categoryBatchId } = Object.assign(goodsNamed('红富士'), { address: '果园门口', traceType: '施肥' })
  const { productSourceId } = traces.where({ categoryBatchId, traceType: '施肥' }).all[0]!
  // Both contacts share the name and address and differ in the phone number. The list tells them
  // apart by its last four digits: 13811112222 appears as 尾号2222.
  for (const phone of ['13811112222', '13811113333'])
    addresses.add({ address, linkName: '张&李', phone, createUserId: accountOf('test4').userId })
  await signIn(page, 'test4', editApples())
  await choose(page, '联系人', '张&李（尾号2222）')
  await fill(page, { 销售价格: '12.5' })
  await press(page, '保存')
  await sees(page, '编辑成功', '在售中')
  // The user typed the sale price alone. Stock, status and trace record must be sent along
  // unchanged, with the numbers as numbers.
  expect(platform.lastRequest(xccsService, 'updateProductInfo')).toMatchObject({ salePrice: 12.5, stock: 200, sellStatus: '0', productSourceId })
  expect(goodsNamed('红富士')).toMatchObject({ address, linkName: '张&李', phone: '13811112222', batchNum: '第一批次' })
})

it('offers no draft while the user edits goods: publishing it would sell them twice', async ({ page }) => {
  await signIn(page, 'test4', editApples())
  // The edit form must be visible first, because a page that is still loading has no draft button
  // either.
  await sees(page, '商品编辑', '保存')
  expect(await text(page, '存草稿').count()).toBe(0)
})

it('lets a seller edit traced goods although the service refuses to show the trace records', async ({ page, allowedErrors }) => {
  allowedErrors.push(/平台拒绝了本次操作/)
  // Just the list of trace records is refused. The goods themselves can still be loaded and saved.
  platform.trouble('findXccsProductSourceList', 'refuse', 5)
  await signIn(page, 'test4', editApples())
  await fill(page, { 销售价格: '12.5' })
  await press(page, '保存')
  await sees(page, '编辑成功')
})

it.for([
  ['buyerOrder/buyerOrder', '西红柿'],
  ['release/releaseList', '红富士苹果'],
])('leaves out the goods of a shop that the service lists among those of the market: %s', async ([route, own], { page }) => {
  // The shop's goods carry the `storeId` '1'. The market's own goods have '0' or a blank there,
  // but also a `storeName`, so the name cannot tell the two apart.
  const ofShop = { productName: '家有鲜菜的菠菜', storeId: '1', storeName: '柳湾鲜菜店' }
  platform.answer(xccsService, {
    // Some services also fill in a `storeName` for the market's goods and orders.
    getProductOrderInfo: () => ({ xccsOrderInfoDtoList: [{ ...ofShop, orderId: '1' }, { productName: own, orderId: '2', storeId: '0', storeName: '张玉勇' }] }),
    getProductInfoByKeyword: () => ({ productInfoResList: [{ ...ofShop, productId: '1' }, { productName: own, productId: '2', storeId: ' ', storeName: '张玉勇' }] }),
  })
  await signIn(page, 'test4', `${market}/${route}`)
  // Waiting for the seller's own goods shows that the list has arrived, so the missing shop goods
  // were really left out.
  await sees(page, own!)
  expect(await text(page, ofShop.productName).count()).toBe(0)
})

it('asks for another trace batch (溯源批次) when the category of traced goods is changed', async ({ page }) => {
  await signIn(page, 'test4', editApples())
  // The stored batch must be shown before the category changes. Otherwise the form could simply
  // not have loaded it yet.
  await top(page).getByRole('button', { name: '商品批次 第一批次' }).waitFor()
  await chooseCategory(page, '水果', '梨')
  // A batch belongs to one category, so the old choice is dropped and the seller has to choose
  // again.
  await top(page).getByRole('button', { name: '商品批次 请选择批次' }).waitFor()
})

it('lets a seller without an address add one from the form for new goods', async ({ page }) => {
  await signIn(page, 'test2', `${market}/release/release`)
  // The contact cannot be chosen before the address. The address list then offers the way to the
  // form for a new contact.
  await press(page, '联系人 请选择')
  await sees(page, '请先选择地址')
  await choose(page, '商品地址', '还没有地址，点这里添加')
  await fill(page, { '联系人:': '王镇长', '联系电话': '13811112222' })
  await pickArea(page, '所在区', 'Mirran市', 'Wenlo县')
  await pickPlace(page, '详细地址')
  await press(page, '完成')
  // Saving leads back to the form for goods, which already shows the new contact.
  await sees(page, '商品标题', '王镇长')
  // The test names just the city and the county, yet the stored area starts with the province.
  // Each of the three parts is followed by a blank, the last one included.
  expect(addresses.all.at(-1)!.area).toBe('Harlu省 Mirran市 Wenlo县 ')
})

it('does not publish goods with an old phone number while the corrected one is still loading', async ({ page }) => {
  const { addressId } = addresses.where({ createUserId: accountOf('test4').userId, defalutValue: '1' }).all[0]!
  await signIn(page, 'test4', `${market}/release/release`)
  await fillRelease(page)
  await page.goto(`/#${market}/harvestAddress/editAddress?id=${addressId}`)
  // Wait for the address form. Otherwise `fill` could find the field 联系电话 in the form for new goods.
  await sees(page, '编辑新地址')
  await fill(page, { 联系电话: '13899998888' })
  // Holding the list of contacts keeps the old number in the form for goods after the contact has
  // been saved.
  const release = await hold(page, 'findXccsAddressList')
  await press(page, '完成')
  await sees(page, '商品标题')
  // This tap comes while the list is still held. Once it arrives with another number, the app must
  // stop and let the seller check the form.
  await press(page, '立即发布')
  release()
  await sees(page, '内容有更新，请核对后再操作')
  // The second tap confirms the updated form, and the request carries the new number.
  await press(page, '立即发布')
  await sees(page, '发布成功')
  expect(platform.lastRequest(xccsService, 'addProductInfo')).toMatchObject({ phone: '13899998888' })
})

it('keeps the address of a contact when the user edits other data of the contact', async ({ page }) => {
  const { addressId, address } = addresses.where({ createUserId: accountOf('test4').userId, defalutValue: '1' }).all[0]!
  await signIn(page, 'test4', `${market}/harvestAddress/personPage?id=${addressId}`)
  await fill(page, { 微信号: 'laozhang' })
  await press(page, '完成')
  await sees(page, '添加联系人')
  // One field was typed, but the request must also repeat the stored address and the mark of the
  // default contact.
  expect(platform.lastRequest(xccsService, 'updateXccsAddress')).toMatchObject({ addressId, address, wechat: 'laozhang', defalutValue: '1' })

  // The service keeps the old value of a field that was emptied. The user must not read that the id is removed.
  await pressIn(page, '默认', '编辑')
  await fill(page, { 微信号: '' })
  await press(page, '完成')
  await sees(page, '微信号未能更改，其余内容已保存')
})

it('shows a message instead of an empty form when the service returns an empty record', async ({ page }) => {
  // The replies succeed but hold no record, which differs from a failed request: a form built from
  // them would be empty.
  platform.answer(xccsService, { getProductDetailInfo: () => ({}), findXccsAddressById: () => ({}), findXccsProductSourceById: () => ({}) })
  await signIn(page, 'test4')
  for (const route of ['release/release?id=1', 'harvestAddress/editAddress?id=1', 'tracSource/tracSourceAdd?id=1&type=其他&num=09&edit=true']) {
    // Two routes that differ in the part after # alone do not reload the document. The blank page
    // forces a full load and removes the message of the previous route.
    await page.goto('about:blank')
    await page.goto(`/#${market}/${route}`)
    await sees(page, /已不存在/)
    // Without a record there must be nothing to save, so none of the three buttons may appear.
    expect(await top(page).getByRole('button', { name: /保存|完成|存草稿/ }).count()).toBe(0)
  }
})

it('returns to the list of contacts after saving one, and from there to the user centre', async ({ page }) => {
  await signIn(page, 'test4', `${market}/center/center`)
  await text(page, '联系人管理').click()
  await pressIn(page, '默认', '编辑')
  await fill(page, { '联系人:': '老张' })
  await press(page, '完成')
  await rowOf(page, '老张').waitFor()
  // Going back must skip the form that was just saved and lead to the page from which the list was
  // opened.
  await press(page, '返回')
  await sees(page, '个人中心')
})

it('adds, edits and deletes a specification of a variety, and discards an edit that is cancelled', async ({ page }) => {
  await signIn(page, 'test4', `${market}/release/release`)
  // Varieties belong to a category, so the first tap is refused until one has been chosen.
  await press(page, '新增品种')
  await sees(page, '请先选择商品类别')
  await chooseCategory(page, '水果', '梨')
  await press(page, '新增品种')
  await fill(page, { 品种: '酥梨' })
  await press(page, '确定')
  await press(page, '新增规格')
  await fill(page, { 规格: '大果', 单价: '4', 单位: '斤' })
  await press(page, '确定')
  await sees(page, '4/斤')
  await press(page, '编辑')
  await fill(page, { 单价: '9' })
  // The typed 9 must be gone after cancelling, so the row still shows the price 4 with its unit.
  await press(page, '取消')
  await sees(page, '4/斤')
  await press(page, '编辑')
  await fill(page, { 单价: '5' })
  await press(page, '确定')
  await sees(page, '编辑成功', '5/斤')
  await press(page, '删除')
  await text(page, '大果').waitFor({ state: 'hidden' })
})

it('stores no batch, variety or specification without a name, but lets the user edit a stored one that has none', async ({ page }) => {
  const sent: string[] = []
  // The three methods are answered here and do not reach the platform. `sent` keeps the last part
  // of each address, such as 'ggedit', in the order of the requests.
  await page.route(/\/api\/(?:pzadd|ggadd|ggedit)$/, (route) => {
    sent.push(route.request().url().split('/').at(-1)!)
    return route.fulfill({ json: { success: true } })
  })
  // The first specification has a name and the second has none, so both cases can be edited on the
  // same page.
  await page.route('**/api/gglist', route => route.fulfill({ json: { success: true, result: { records: [{ productSubId: '1', attributeValueName: '大果' }, { productSubId: '2', price: '4' }] } } }))
  platform.answer(xccsService, { addXccsCategoryBatch: () => ({ code: '200' }) })
  // Cancelling closes the dialog again, so the next step can use the page beneath it.
  const refuses = async (reason: string) => {
    await press(page, '确定')
    await sees(page, reason)
    await press(page, '取消')
  }
  await signIn(page, 'test4', `${market}/tracSource/tracSoureList?id=${goodsNamed('红富士').productId}`)
  await sees(page, '第一批次')
  await press(page, '新增批次')
  // A blank counts as a missing name, just like an empty field.
  await fill(page, { 批次: ' ' })
  await refuses('请输入批次')
  expect(platform.lastRequest(xccsService, 'addXccsCategoryBatch')).toBeUndefined()

  await page.goto(`/#${editApples()}`)
  await sees(page, '大果')
  await press(page, '新增品种')
  await refuses('请输入品种名称')
  await press(page, '新增规格')
  await refuses('请输入规格名称')
  const edit = top(page).getByRole('button', { name: '编辑' })
  await edit.first().click()
  // Removing the name of a specification that had one is refused, although the other one was
  // stored without a name.
  await fill(page, { 规格: '' })
  await refuses('请输入规格名称')
  // Checked before the last edit, this proves that none of the refused dialogs sent anything.
  expect(sent).toEqual([])
  // The last row is the one stored without a name. Its price can be changed without first giving
  // it a name.
  await edit.last().click()
  await fill(page, { 单价: '5' })
  await press(page, '确定')
  await sees(page, '编辑成功')
  expect(sent).toEqual(['ggedit'])
})

it('asks before it adds a second trace batch (溯源批次) with the same name', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  const { categoryBatchId, productId } = goodsNamed('红富士')
  const { productCategoryId } = batches.get(categoryBatchId)
  // Counts the batches that share both the category and the name, so equal names in other
  // categories do not matter.
  const stored = () => batches.where({ productCategoryId, batchNum: '第一批次' }).all.length
  await signIn(page, 'test4', `${market}/tracSource/tracSoureList?id=${productId}`)
  await sees(page, '第一批次')
  await press(page, '新增批次')
  await fill(page, { 批次: '第一批次' })
  const question = page.getByRole('dialog', { name: '批次“第一批次”已存在' })
  // The question has buttons of its own, so the search for 确定 is limited to the form.
  const send = page.locator('.form-dialog').getByRole('button', { name: '确定' })
  await send.click()
  await question.getByRole('button', { name: '取消' }).click()
  await question.waitFor({ state: 'hidden' })
  expect(stored()).toBe(1)

  // Nothing has been sent, so the app must not say that the batch may be stored.
  platform.trouble('findXccsCategoryBatchList', 14, 2)
  await send.click()
  // The error must be on screen before the next line counts, because `count` does not wait.
  await page.locator('.app-toast[role=alert]').waitFor()
  expect(await text(page, '可能已经成功').count()).toBe(0)

  await send.click()
  await question.getByRole('button', { name: '仍要新增' }).click()
  await sees(page, '新增批次成功')
  // The cancelled question and the failed check stored nothing. Only the confirmed try adds a
  // batch, which makes two.
  expect(stored()).toBe(2)
})

it('shows all varieties of the selected category, even if the specifications of one variety cannot be loaded', async ({ page, allowedErrors }) => {
  allowedErrors.push(/系统繁忙/)
  const records = [{ attributeId: '1', attributeName: '酥梨' }, { attributeId: '2', attributeName: '雪梨' }]
  await page.route('**/api/pzList', route => route.fulfill({ json: { success: true, result: { records } } }))
  await page.route('**/api/gglist', (route) => {
    // The reply depends on the variety: '1' fails and '2' delivers one specification.
    const isFirst = route.request().postDataJSON().attributeId === '1'
    return route.fulfill({ json: isFirst ? { success: false, message: '系统繁忙' } : { success: true, result: { records: [{ productSubId: '3', attributeValueName: '大果', price: '4' }] } } })
  })
  await signIn(page, 'test4', `${market}/release/release`)
  await fillRelease(page)
  await sees(page, '加载失败，点击重试')
  // The error stays with the first variety, so the tab of the second must show its own
  // specification.
  await press(page, '雪梨', 'tab')
  await sees(page, '大果')

  // When the user changes the category, the old subcategory stays visible, but the goods cannot be published with it.
  await choose(page, '商品类别', '蔬菜')
  await top(page).getByRole('button', { name: '二级类别 梨' }).waitFor()
  await press(page, '立即发布')
  await sees(page, '请选择类别')
})

it('takes the new name of a renamed category when the seller chooses the category again', async ({ page }) => {
  // The record gets a name that differs from the one in the list of categories, as if the category
  // had been renamed since the goods were stored.
  Object.assign(goodsNamed('红富士'), { productCategoryName: '红苹果' })
  await signIn(page, 'test4', editApples())
  await sees(page, '红苹果')
  // Choosing the category again must replace the stored name even though the seller picks the same
  // entry.
  await choose(page, '二级类别', '苹果')
  await press(page, '保存')
  await sees(page, '编辑成功')
  expect(platform.lastRequest(xccsService, 'updateProductInfo')).toMatchObject({ productCategoryName: '苹果' })
})

it('does not put goods on sale again that were sold while the seller was editing them', async ({ page }) => {
  await signIn(page, 'test4', editApples())
  await fill(page, { 商品描述: '又脆又甜' })
  // The goods are sold while the form is open with the old stock. The description has been typed
  // before that.
  Object.assign(goodsNamed('红富士'), { stock: '0', sellStatus: '1' })
  await press(page, '保存')
  await sees(page, '内容有更新，请核对后再操作')
  // The form takes over the new stock, so the second save cannot bring back the old one.
  expect(await field(page, '商品库存').inputValue()).toBe('0')
  await press(page, '保存')
  await sees(page, '编辑成功')
  // The seller's description is stored, while stock and status remain as the sale left them.
  expect(goodsNamed('红富士')).toMatchObject({ stock: '0', sellStatus: '1', discriptiom: '又脆又甜' })
})

it('takes goods off sale, deletes them, restores them and deletes them for good', async ({ page }) => {
  async function act(tab: string, name: string, done: string) {
    await press(page, tab, 'tab')
    // The tab must be selected before the row is searched. Otherwise the button could be pressed
    // in the list of the previous tab.
    await top(page).getByRole('tab', { name: tab, selected: true }).waitFor()
    await pressIn(page, '红富士', name)
    await sees(page, done)
    // After each action the goods must leave the tab in which it was done.
    await rowOf(page, '红富士').waitFor({ state: 'hidden' })
  }
  await signIn(page, 'test4', `${market}/release/releaseList`)
  await pressIn(page, '红富士', '已置顶')
  await sees(page, '成功取消置顶')
  await pressIn(page, '红富士', '更多')
  await press(page, '下架')
  await sees(page, '下架成功')
  await act('已下架', '删除', '删除成功')
  await act('已删除', '撤销删除', '撤销成功')
  // Restored goods return to 已下架, so they are deleted a second time from there. Deleting them once
  // more in 已删除 removes the record.
  await act('已下架', '删除', '删除成功')
  await act('已删除', '删除', '删除成功')
  expect(goodsNamed('红富士')).toBeUndefined()
})

it('reloads the list of goods only once after a change, even after a double tap or a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  await signIn(page, 'test4', `${market}/release/releaseList`)
  // The exact match matters because 已置顶 contains 置顶. Without it, the search for the unpinned state
  // would also find the pinned one.
  const pin = (name: string) => rowOf(page, '红富士').getByRole('button', { name, exact: true })
  await pin('已置顶').waitFor()
  let lists = 0
  // Counting starts after the first list has arrived, so that load is not included.
  page.on('request', request => request.url().endsWith('/getProductInfoByKeyword') && lists++)
  await pin('已置顶').dblclick()
  await sees(page, '成功取消置顶')
  await pin('置顶').waitFor()
  // The change is stored but its reply is lost. The app has to look at the list to find out that
  // it may report success.
  platform.trouble('updateProductSaleStatus', 'lost')
  await pin('置顶').click()
  await sees(page, '置顶成功')
  await pin('已置顶').waitFor()
  // The list is loaded once after each of the two changes, and once to check whether the second change was stored, because its reply was lost.
  expect(lists).toBe(3)
})

it('never shows the goods of one tab in another tab', async ({ page }) => {
  await signIn(page, 'test4', `${market}/release/releaseList`)
  await sees(page, '红富士')
  const held: (() => Promise<void>)[] = []
  // Each request for a list is kept in `held` until the test lets it go, so the test decides the
  // order of the replies.
  await page.route('**/getProductInfoByKeyword', route => void held.push(() => route.continue()))
  await press(page, '已下架', 'tab')
  await expect.poll(() => held.length).toBe(1)
  // While the new list is on its way, the goods of the previous tab must already be gone.
  expect(await top(page).locator('article').count()).toBe(0)
  await press(page, '已禁售', 'tab')
  await expect.poll(() => held.length).toBe(2)
  // The second request is answered first, so the reply for the tab the user has left arrives last.
  await held[1]!()
  await sees(page, '野生山茶', '禁售原因： 被举报')
  // The wait is started before the request goes on. The other way round, the reply could arrive
  // before anyone listens for it.
  const [late] = await Promise.all([page.waitForResponse('**/getProductInfoByKeyword'), held[0]!()])
  await late.finished()
  // The single article is the one of the current tab. The late reply must neither add to it nor
  // replace the list.
  expect(await top(page).locator('article').count()).toBe(1)
})

it('shares a link to goods in WeChat Moments', async ({ page }) => {
  await signIn(page, 'test4', `${market}/release/releaseList`)
  // This stands in for the functions of the phone app. `share` stores its argument in
  // `window.shared`, where the test can read it.
  await page.evaluate('window.qeltiaPhone = { wechat: { services: async () => ["weixin"], share: async page => window.shared = page } }')
  await pressIn(page, '红富士', '分享')
  await press(page, '微信朋友圈')
  const shared = await (await page.waitForFunction<Record<string, string>>('window.shared')).jsonValue()
  expect(shared).toMatchObject({ scene: 'WXSceneTimeline', title: '分享到朋友圈' })
  // Opening the shared address proves that it leads to the goods and not just to a page of the
  // app.
  await page.goto(shared.href!)
  await sees(page, '商品详情', '红富士')
})

it('renews an expired upload token, so that the next try succeeds', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Token失效/)
  await signIn(page, 'test4', `${market}/tracSource/tracSourceAdd?id=${goodsNamed('红富士').categoryBatchId}&type=其他&num=09`)
  // The access token is replaced by a worthless text, while the refresh token is a real one from
  // the platform. The first upload fails, and the retry can obtain a new access token.
  await page.evaluate((refreshToken) => {
    localStorage.setItem('app:Access-Token', '"expired"')
    localStorage.setItem('app:loginUser', JSON.stringify({ refreshToken }))
  }, issueToken(accountOf('test4').userId).refreshToken)
  await givePicture(page)
  await sees(page, 'Token失效，请重新登录')
  await press(page, '重新上传')
  await top(page).getByRole('button', { name: '查看图片' }).waitFor()
})

it('uploads a photo although the user\'s access token has ended early', async ({ page }) => {
  await signIn(page, 'test4', `${market}/tracSource/tracSourceAdd?id=${goodsNamed('红富士').categoryBatchId}&type=其他&num=09`)
  await top(page).getByRole('button', { name: '添加图片' }).waitFor()
  // Only the platform's clock moves, by the lifetime of a token: with a lifetime of 60 seconds, it
  // runs 60000 milliseconds ahead. The browser's clock stays, so the page cannot tell that its
  // token has ended.
  platform.options.clock = () => Date.now() + platform.options.tokenLifetime * 1000
  await givePicture(page)
  await top(page).getByRole('button', { name: '查看图片' }).waitFor()
})

it('adds a photo to the latest pictures of a trace record (溯源), even if they have changed while the camera was open', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource/)
  // The answer returns this same object, so a change to `images` shows up in the next reply.
  const stored = { productSourceId: '1', images: 'old' }
  platform.answer(xccsService, { findXccsProductSourceById: () => stored, updateXccsProductSource: () => ({ code: '200' }) })
  await signIn(page, 'test4', `${market}/tracSource/tracSourceAdd?id=1&type=其他&num=09&edit=true`)
  const pictures = top(page).getByRole('button', { name: '查看图片' })
  await pictures.waitFor()
  // The callback runs before the photo is chosen. Within it, the stored picture changes and the
  // page reloads the record.
  await givePicture(page, async () => {
    await press(page, '添加图片')
    stored.images = 'new'
    // The wait starts before the page is revisited, so the reply cannot be missed. It has to
    // finish before the photo is added.
    const reloaded = page.waitForResponse('**/findXccsProductSourceById')
    await comeBackLater(page)
    await (await reloaded).finished()
  })
  await expect.poll(() => pictures.count()).toBe(2)
  await press(page, '保存')
  await sees(page, '保存成功')
  // The photo is appended to the reloaded list: 'new', a comma and one more name. The picture
  // 'old' must not return.
  expect(platform.lastRequest(xccsService, 'updateXccsProductSource')!.images).toMatch(/^new,[^,]+$/)
})
