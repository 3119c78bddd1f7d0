/*
 * Hands `testStored` three records that are each opened in their edit form and saved without an
 * edit. A case gives the route, the reply that takes the place of the stored record, and the
 * button and method that save it. The request is then compared with `sent`, or with the reply
 * itself where a case has no `sent`, as for the delivery address.
 */
import { xccsService } from '@proto/xccs/service'
import { id, long, testStored } from '../stored-values'

const shop = '/packages/tavlo-jyxc-app/pages'

// Trailing spaces such as those in '王五 ' must come back untouched. Where the request has another
// type or field name, `sent` spells it out: the stored text '3.125' goes out as the number 3.125,
// and `productLable` as `lableName`.
testStored({
  'goods of the shop': {
    as: 'test4',
    route: `${shop}/jyxcRelease/jyxcRelease?id=${id}`,
    service: xccsService,
    read: ['getProductDetailInfo', { productId: id, productName: '菠菜', productCategoryId: '77', productCategoryName: '旧类', pickDate: '今早', productPrice: '3.125', salePrice: '12345678.12345', unit: '把', stock: '-2', discriptiom: long, images: 'h', slideShowImage: 'a,b', coverPicture: 'c', productLable: '有机,新鲜绿色', goodsArea: '旧货架', storeId: id, storeName: '旧店', address: '外村', linkName: '王五', phone: '0359-1234567', sellStatus: '9', pickUpWay: '快递', expressFee: '1.125' }],
    save: ['完成', 'updateProductInfo'],
    sent: { productPrice: 3.125, salePrice: 12345678.12345, stock: -2, pickDate: '今早', coverPicture: 'c', slideShowImage: 'a,b', lableName: '有机,新鲜绿色', goodsArea: '旧货架', storeId: id, sellStatus: '9', pickUpWay: '快递', expressFee: 1.125 },
  },
  'a delivery address': {
    as: 'test4',
    route: `${shop}/userCenter/addressCenter/addAddress/addAddress?id=${id}`,
    service: xccsService,
    read: ['findXccsAddressById', { addressId: id, linkName: '王五 ', phone: '13800001234', wechat: ' w', area: '旧区 ', address: '柳湾村12号', lable: '果园', defalutValue: '0' }],
    save: ['完成', 'updateXccsAddress'],
  },
  'a shop': {
    as: 'test4',
    route: `${shop}/userCenter/storeHomeCenter/addStore/addStore?id=${id}`,
    service: xccsService,
    read: ['findXccsStoreById', { storeId: id, storeName: '鲜果店 ', storeImage: 'a,b', storeSendDate: '早上', addressId: 'x', address: '外村', linkName: '王五', phone: '1', goodAreaName: '旧货架,推荐' }],
    save: ['确定', 'updateXccsStore'],
    sent: { storeId: id, storeName: '鲜果店 ', storeImage: 'a,b', addressId: 'x', goodsArea: '旧货架,推荐' },
  },
})
