import type { Address } from '../../../use-contact-choice'
import { modelType } from '@codes/xccs'
import { amount, check, fill, numeric, optionsOf, required, whenTyped } from '@kit/forms'
import { AddProductInfoReq, UpdateProductInfoReq } from '@proto/xccs'

const blank = {
  productName: '',
  parentProductCategotyId: '',
  parentProductCategotyName: '',
  productCategoryId: '',
  productCategoryName: '',
  productPrice: '',
  salePrice: '',
  unit: '',
  stock: '',
  discriptiom: '',
  coverPicture: '',
  slideShowImage: '',
  images: '',
  address: '',
  linkName: '',
  phone: '',
  pickUpWay: '自提',
  expressFee: '',
  expressDiscriptiom: '',
  top: '1',
  isBlockchain: '1',
  categoryBatchId: '',
  productSourceId: '',
  traceType: '',
  sellStatus: '',
}
export type ReleaseForm = ReturnType<typeof formFrom>

export const draftKey = 'zcGoodInfo'
/**
 * `records`: the seller's address records that matched the form when the draft was stored, usually one. If the seller
 * has changed that record since, the form takes the new version.
 */
export type Draft = Partial<ReleaseForm> & { records?: Address[] }

/** Creates the form from a draft or a stored product; from `{}` for a new product. */
export function formFrom(record: Partial<typeof blank> & { hasBatch?: string }) {
  const form = fill(blank, record as typeof blank)
  // A draft contains the seller's answer to "是否溯源". A stored product does not.
  return { ...form, hasBatch: record.hasBatch ?? (form.categoryBatchId ? '1' : '0') }
}

/** The fields that are sent. If the seller has answered "是否溯源" with "否", they name no batch, even if one was chosen. */
function sentFields({ hasBatch, ...form }: ReleaseForm) {
  return hasBatch === '1' ? form : { ...form, categoryBatchId: '', productSourceId: '', traceType: '' }
}

/**
 * The fields that a stored product has in common with the form that created it. Amounts become numbers, as "2.50" may
 * come back as "2.5".
 */
export function comparable(release: ReleaseForm) {
  const { productSourceId: _, sellStatus: __, ...form } = sentFields(release)
  return {
    ...form,
    productPrice: Number(form.productPrice),
    salePrice: Number(form.salePrice),
    stock: Number(form.stock),
    expressFee: Number(form.expressFee),
  }
}

export const units = optionsOf(['斤', '公斤', '只', '个', '根', '条', '瓶', '箱', '块', '捆', '袋', '支', '桶'])

const price = (message: string) => [required(message), numeric(message), whenTyped(amount(message))]

export const rules = {
  productName: [required('请输入标题')],
  productCategoryId: [required('请选择类别')],
  productPrice: price('请正确填写商品价格'),
  salePrice: price('请正确填写销售价格'),
  unit: [required('请选择售价单位')],
  // At most 9 digits: an update sends the stock as a 32-bit integer.
  stock: [required('请正确填写商品库存'), numeric('请正确填写商品库存'), whenTyped(check(text => /^\d{1,9}$/.test(text), '请正确填写商品库存'))],
  coverPicture: [required('请选择封面图')],
  slideShowImage: [required('请选择轮播图')],
  discriptiom: [required('请填写商品描述')],
  address: [required('请选择商品地址')],
  linkName: [required('请选择联系人')],
  phone: [required('请填写手机号')],
}

export function addRequest(release: ReleaseForm) {
  const { sellStatus: _, productSourceId: sourceId, ...form } = sentFields(release)
  return AddProductInfoReq.from({ ...form, sourceId, modelType: modelType.market })
}

export function updateRequest(productId: string, form: ReleaseForm) {
  return UpdateProductInfoReq.from({ ...sentFields(form), productId, expressFee: Number(form.expressFee) || 0 })
}
