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

/** What a shop brings along when it is chosen. */
export const inStore = (store: Store) => ({ storeId: store.storeId, storeName: store.storeName, contact: contactOf(store), goodsArea: '' })

/** The form of these goods, or of new ones. Their own address goes back as it came. */
export function releaseForm(goods?: Goods) {
  return { ...fill(blank, goods), lableName: goods ? goods.productLable : tagList[0], goodsArea: goods?.goodsArea ?? '', contact: contactOf({ ...goods, area: '' }) }
}

/** What both requests carry. */
export function releaseRecord({ contact, ...form }: ReturnType<typeof releaseForm>) {
  // The fee is sent also while its field is hidden, and so unchecked.
  const expressFee = Number(form.expressFee) >= 0 ? form.expressFee : ''
  return { ...form, ...contact, expressFee }
}

/** What goods tell of the form from which they come: the service may write an amount, or a time, in another way. */
function toldOf(form: ReturnType<typeof releaseForm>) {
  const { addressId: _, storeName: __, ...record } = releaseRecord(form)
  const [productPrice, salePrice, stock, expressFee] = [record.productPrice, record.salePrice, record.stock, record.expressFee].map(Number)
  return { ...record, productPrice, salePrice, stock, expressFee, pickDate: record.pickDate.slice(0, 19) }
}

/** The ids of the seller's goods on sale that have been posted since then with all that this form holds. */
export async function findReleased(form: ReturnType<typeof releaseForm>, since: number) {
  const request = ProductInfoQueryReq.from({ type: goodsList.ownReleases, modelType: modelType.shop, productinfo: { sellStatus: saleState.onSale } })
  const holds = holdsAll(toldOf(form), since)
  const { productInfoResList } = (await JyxcAppPromiseClient.getProductInfoByKeyword(request)).toObject()
  return productInfoResList.filter(goods => holds(toldOf(releaseForm(goods)), goods.createTime)).map(goods => goods.productId)
}
