import type { Goods } from '@packages/tavlo-xccs-app/goods'
import type { Store } from '../../stores'
import { goodsList, modelType, saleState } from '@codes/xccs'
import { fill } from '@kit/forms'
import { ProductInfoQueryReq } from '@proto/xccs'
import { contactOf } from '../../addresses'
import { JyxcAppPromiseClient } from '../../clients'
import { holdsAll } from '../../find-sent'

export const unitList = ['斤', '公斤', '个', '根', '条', '瓶', '箱', '块', '捆', '袋', '支', '只']
export const pickUpWayList = ['自提', '配送']
export const tagList = ['新鲜绿色', '香气浓郁', '荤菜佐菜随意搭配', '小身材大营养']

const blank = {
  productName: '',
  productCategoryId: '',
  productCategoryName: '',
  pickDate: '',
  productPrice: '',
  unit: '',
  stock: '',
  salePrice: '',
  discriptiom: '',
  images: '',
  slideShowImage: '',
  coverPicture: '',
  storeId: '',
  storeName: '',
  sellStatus: '',
  pickUpWay: '',
  expressFee: '',
}

/** The fields that change when the user chooses a shop. */
export function inStore(store: Store) {
  return { storeId: store.storeId, storeName: store.storeName, contact: contactOf(store), goodsArea: '' }
}

/**
 * Creates the form of a stored product, or of a new one. `contactOf` gets an empty `area`, because it would put the
 * area in front of the stored address.
 */
export function releaseForm(goods?: Goods) {
  return {
    ...fill(blank, goods),
    lableName: goods ? goods.productLable : tagList[0],
    goodsArea: goods?.goodsArea ?? '',
    contact: contactOf({ ...goods, area: '' }),
  }
}

/** The fields that are sent for new products and for changes. */
export function releaseRecord({ contact, storeName: _, ...form }: ReturnType<typeof releaseForm>) {
  // The fee is sent even while its field is hidden and not validated, so leave out an invalid one.
  const expressFee = Number(form.expressFee) >= 0 ? form.expressFee : ''
  return { ...form, ...contact, expressFee }
}

/** Makes a sent form and a stored product comparable: the service may return "2.50" as "2.5" and add ".0" to a time. */
function comparable(form: ReturnType<typeof releaseForm>) {
  const { addressId: _, ...record } = releaseRecord(form)
  const [productPrice, salePrice, stock, expressFee] = [
    record.productPrice,
    record.salePrice,
    record.stock,
    record.expressFee,
  ].map(Number)
  return { ...record, productPrice, salePrice, stock, expressFee, pickDate: record.pickDate.slice(0, 19) }
}

/**
 * Finds a new product after a lost reply: returns the ids of the seller's products on sale that equal the form and were
 * created after `since`.
 */
export async function findReleased(form: ReturnType<typeof releaseForm>, since: number) {
  const request = ProductInfoQueryReq.from({
    type: goodsList.ownReleases,
    modelType: modelType.shop,
    productinfo: { sellStatus: saleState.onSale },
  })
  const holds = holdsAll(comparable(form), since)
  const { productInfoResList } = (await JyxcAppPromiseClient.getProductInfoByKeyword(request)).toObject()
  return productInfoResList
    .filter(goods => holds(comparable(releaseForm(goods)), goods.createTime))
    .map(goods => goods.productId)
}
