/*
 * Describes the forms of the market in two tables, one for new entries and one for stored records,
 * and hands them to shared test helpers. An entry of the first table tells how to reach a form,
 * fill it in and send it, and which method and message belong to it. An entry of the second gives
 * a stored record, the method that reads it, and the button and method that save it. A route that
 * looks up goods is a function, so the lookup runs when the route is asked for and not while the
 * table is built.
 */
import { xccsService } from '@proto/xccs/service'
import { fill, press, sees, text } from '../app'
import { testForms } from '../form-troubles'
import { id, long, testStored } from '../stored-values'
import { pickArea } from '../subsidy/pick-area'
import { detailOf, fillRelease, goodsNamed, market } from './market'

testForms({
  'new goods': { as: 'test4', route: `${market}/release/release`, fill: fillRelease, send: '立即发布', method: 'addProductInfo', done: '发布成功' },
  'a contact': {
    as: 'test4',
    route: `${market}/harvestAddress/personPage`,
    async fill(page) {
      await fill(page, { '联系人:': '李四', '联系电话': '13811112222' })
      await pickArea(page, '所在区', 'Mirran市')
    },
    send: '完成',
    method: 'addXccsAddress',
    done: /(?:添加|修改|评价|操作|提交)成功/,
  },
  'a trace record': {
    as: 'test4',
    // `goodsNamed` yields undefined when no goods match, so reading the batch id while the table
    // is built could throw and stop the whole file.
    route: () => `${market}/tracSource/tracSourceAdd?id=${goodsNamed('红富士').categoryBatchId}&type=施肥&num=06`,
    fill: page => fill(page, { 化肥记录: '羊粪', 负责人: '老张' }),
    send: '保存',
    method: 'addXccsProductSource',
    done: '保存成功',
  },
  'a review of goods': {
    as: 'test4',
    route: () => detailOf('西红柿'),
    async fill(page) {
      await press(page, '评价', 'tab')
      await fill(page, { 欢迎大家评论: '很新鲜' })
    },
    send: '发送',
    method: 'addXccsAppraise',
    done: '评价成功',
    isFinal: true,
  },
  'a report about a seller': {
    as: 'test4',
    route: () => detailOf('西红柿'),
    async fill(page) {
      await press(page, '更多')
      // The anchors keep longer texts that merely contain 举报 from matching.
      await text(page, /^举报$/).click()
      await fill(page, { 请填写举报原因: '图片不实' })
    },
    send: '举报',
    method: 'addXccsInform',
    done: '举报成功',
    isFinal: true,
  },
  'an order': {
    as: 'test4',
    route: () => detailOf('西红柿'),
    fill: page => press(page, '我想要'),
    send: '确认',
    method: 'addXccsOrderInfo',
    done: '下单成功，请等待卖家确认',
    isFinal: true,
  },
  'a trace batch': {
    as: 'test4',
    route: () => `${market}/tracSource/tracSoureList?id=${goodsNamed('红富士').productId}`,
    async fill(page) {
      // The stored batch shows that the list has loaded before the dialog is opened.
      await sees(page, '第一批次')
      await press(page, '新增批次')
      await fill(page, { 批次: '2026.10' })
    },
    send: '确定',
    method: 'addXccsCategoryBatch',
    done: '新增批次成功',
    isFinal: true,
  },
})

// These records hold values unlike those typed above, such as a negative stock, names that end in
// a blank and ten pictures. The prices and the stock of the goods are read as text but sent as
// numbers: '3.125' becomes 3.125 and '-2' becomes -2, while the status '9' stays text.
testStored({
  'goods of the market': {
    as: 'test4',
    route: `${market}/release/release?id=${id}`,
    service: xccsService,
    read: ['getProductDetailInfo', { productId: id, productName: '苹果', parentProductCategotyId: '77', parentProductCategotyName: '旧类', productCategoryId: '78', productCategoryName: '旧小类', productPrice: '3.125', salePrice: '-1', unit: '车', stock: '-2', discriptiom: long, coverPicture: 'c', slideShowImage: 'a,b,d,e,f,g', images: 'h', address: '外村', linkName: '王五', phone: '0359-1234567', pickUpWay: '自提,快递', top: '', isBlockchain: '', sellStatus: '9' }],
    save: ['保存', 'updateProductInfo'],
    sent: { productPrice: 3.125, salePrice: -1, unit: '车', stock: -2, discriptiom: long, coverPicture: 'c', slideShowImage: 'a,b,d,e,f,g', phone: '0359-1234567', pickUpWay: '自提,快递', sellStatus: '9', productCategoryId: '78' },
  },
  'an address of the market': {
    as: 'test4',
    route: `${market}/harvestAddress/editAddress?id=${id}`,
    service: xccsService,
    read: ['findXccsAddressById', { addressId: id, linkName: '王五 ', phone: '13800001234', wechat: ' w', area: '旧区 ', address: '村口 ', lable: '果园', defalutValue: '1' }],
    save: ['完成', 'updateXccsAddress'],
    optional: ['微信号'],
  },
  'a trace record': {
    as: 'test4',
    route: `${market}/tracSource/tracSourceAdd?id=${id}&type=种植&num=02&edit=true`,
    service: xccsService,
    read: ['findXccsProductSourceById', { productSourceId: id, rowSpacing: -0.5, plantSpacing: 1e-7, sowingDepth: 3, seedingRate: 2, harvestArea: 1.5, hazardousPart: '叶', chargePerson: '王五 ', startTime: '2024-01-02 08:30', endTime: '去年', remark: ' 无', images: 'a,b,c,d,e,f,g,h,i,j' }],
    save: ['保存', 'updateXccsProductSource'],
    optional: ['备注'],
  },
})
