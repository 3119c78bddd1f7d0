/*
 * Answers the app's requests about goods: showing and listing them, and letting sellers add, edit,
 * pin, delete and restore their own. Lists for buyers start from offered, which leaves out goods
 * that are not on sale, and goodsFor then adds the figures and marks that depend on the user.
 * Changes to existing goods first pass own, and forms pass checked, which ends with the functions
 * in beforeStoring. Deleting takes two steps: a state that can be undone, then removal, after
 * which the record is kept in purgedGoods for those who bought the goods.
 */
import type { AddProductInfoReq, UpdateProductInfoReq } from '@proto/xccs'
import type { User } from '../users'
import type { Goods } from './records'
import { goodsList, modelType, relation, saleState } from '@codes/xccs'
import { xccsService } from '@proto/xccs/service'
import { at, dateText, now } from '../clock'
import { allowIf } from '../failure'
import { freshId } from '../ids'
import { done, serve } from '../serve'
import { goodsFor, goodsListFor, isOnSale } from './goods-view'
import { purchasesOf } from './orders'
import { addresses, batches, goods, marks, nameOf, purgedGoods, relations, views } from './records'
import { refusable, refuse } from './refusal'

type Form = AddProductInfoReq.AsObject | UpdateProductInfoReq.AsObject

/**
 * Functions that are called before goods are stored, to complete or refuse them. The fresh-food shop uses one to add
 * the name and position of the store.
 */
export const beforeStoring: ((item: Partial<Goods>, user: User) => void)[] = []

/**
 * Fields copied from the form as they are, under the spelling that the form uses. They replace the
 * stored values even when empty, so a seller can clear a field. A new form field has to be added
 * here or in checked to be stored.
 */
const texts = [
  'productName',
  'productCategoryId',
  'productCategoryName',
  'parentProductCategotyId',
  'parentProductCategotyName',
  'discriptiom',
  'pickUpWay',
  'linkName',
  'phone',
  'address',
  'unit',
  'isBlockchain',
  'coverPicture',
  'slideShowImage',
  'images',
  'expressDiscriptiom',
  'top',
  'pickDate',
  'goodsArea',
  'storeId',
  'categoryBatchId',
  'traceType',
] as const

/**
 * The states a seller may set directly. Banned and deleted are absent, so setState refuses them;
 * deletion has its own path, which remembers the earlier state.
 */
const choosableStates: string[] = [saleState.onSale, saleState.soldOut, saleState.offShelf]

/** Checks a seller's form, and returns the fields to store. */
function checked(form: Form, user: User, stored?: Goods): Partial<Goods> {
  const [productPrice, salePrice, expressFee, stock] = [
    form.productPrice,
    form.salePrice,
    form.expressFee || 0,
    form.stock,
  ].map(String) as [string, string, string, string]
  if (!form.productName.trim())
    refuse('请输入标题')
  // Up to eight digits and at most two decimals: "12.5" passes, while "12.345", "-1" and an empty
  // price are refused. A missing express fee has already become 0.
  if (![productPrice, salePrice, expressFee].every(price => /^\d{1,8}(?:\.\d{1,2})?$/.test(price)))
    refuse('价格不正确')
  if (!/^\d{1,9}$/.test(stock))
    refuse('库存不正确')
  const batch = batches.peek(form.categoryBatchId)
  // An unknown batch gives undefined here, so it gets the same refusal as a batch of another user.
  if (form.categoryBatchId && batch?.userId !== user.userId)
    refuse('批次不存在')
  // The two forms name this field differently.
  const traceId = 'sourceId' in form ? form.sourceId : form.productSourceId
  const item = {
    ...stored,
    ...Object.fromEntries(texts.map(name => [name, form[name]])),
    productPrice,
    salePrice,
    expressFee,
    stock,
    productLable: form.lableName,
    wechat: form.wechat || addresses.where({ createUserId: user.userId, phone: form.phone }).all[0]?.wechat || '',
    addressId: form.addressId || stored?.addressId || '',
    batchNum: batch?.batchNum ?? '',
    productSourceId: batch ? traceId || stored?.productSourceId || '' : '',
  }
  // Runs last, so that these functions see the checked values and may change the item or refuse it
  // before anything is stored.
  beforeStoring.forEach(complete => complete(item, user))
  return item
}

function own(productId: string, user: User) {
  const item = goods.get(productId)
  allowIf(item.productUserId === user.userId)
  if (item.sellStatus === saleState.banned)
    refuse('该商品已禁售')
  return item
}

function setState(item: Goods, state: string) {
  if (!choosableStates.includes(state))
    refuse('商品状态不正确')
  // On an edit, this sees the stock from the new form, so a seller can refill the stock and put
  // the goods back on sale in one step.
  if (state === saleState.onSale && !Number(item.stock))
    refuse('库存为0，请先补充库存')
  item.sellStatus = state
}

/**
 * The goods that a user can buy: pinned goods first, then the newest. Goods of sellers whom the user has
 * blocked are left out.
 */
function offered(user: User, model: string = modelType.market) {
  const blocked = relations
    .where({ userId: user.userId, actionType: relation.blacklist })
    .all
    .map(row => row.productUserId)
  return goods.where(item => item.modelType === model && isOnSale(item) && !blocked.includes(item.productUserId))
    .find({}, {}, '-createTime')
    .sort((a, b) => Number(b.top === '1') - Number(a.top === '1'))
}

/**
 * The figure is taken after goodsFor, because sales and recommendations are counted there. Goods
 * with a figure of zero are dropped, even if the list stays shorter than count. Equal figures keep
 * the order of offered.
 */
function topBy(user: User, figure: (item: Goods) => number, count: number) {
  const rows = offered(user).map(item => goodsFor(user, item)).filter(item => figure(item) > 0)
  return { productInfoResList: rows.sort((a, b) => figure(b) - figure(a)).slice(0, count) }
}

/**
 * The goods that the user has saved as favourites, viewed or recommended, depending on `actionType`. `createTime` is
 * the time when they did so.
 */
function marked(user: User, actionType: string, model: string) {
  return marks
    .where({ userId: user.userId, actionType })
    .find({}, {}, '-createTime')
    .flatMap(({ productId, historyId, createTime }) => {
      // Marks of goods that are gone or belong to another model are skipped. The rest become
      // copies, so the time of the mark does not overwrite that of the goods.
      const item = goods.peek(productId)
      return item?.modelType === model ? { ...item, historyId, createTime: dateText(createTime?.seconds) } : []
    })
}

export default serve(xccsService, {
  getProductDetailInfo({ productId }, { user }) {
    // Goods that were removed for good can still be opened by a user who has purchased them.
    const item = goods.peek(productId)
      ?? (purchasesOf(user).where({ productId }).all.length ? purgedGoods.peek(productId) : undefined)
    if (!item)
      return {}
    // Sellers do not raise the view count of their own goods. Each visit by others adds a view,
    // but the footprint stays one row per user and product, and only its time is renewed. This
    // comes before goodsFor, so the reply counts the present visit.
    if (item.productUserId !== user.userId) {
      views.add({ viewsId: freshId(), productId, time: now(), count: 1 })
      const footprint = { userId: user.userId, productId, actionType: goodsList.viewed }
      Object.assign(marks.where(footprint).all[0] ?? marks.add(footprint), { createTime: at() })
    }
    return goodsFor(user, item)
  },

  getProductInfoByCategory({ recommend, parentProductCategoryId: category }, { user }) {
    if (recommend)
      return topBy(user, item => Number(item.recommendNum), 20)
    const rows = offered(user).filter(item => !category || item.parentProductCategotyId === category)
    return goodsListFor(user, rows)
  },

  finfAdvertXccs(_, { user }) {
    const rows = offered(user).filter(item => item.advert)
    return goodsListFor(user, rows.map(item => ({ ...item, slideShowImage: item.advert })))
  },

  // The share taken off the price: 8 instead of 10 gives 0.2. Goods without a discount give 0 or
  // less and drop out in topBy.
  findDiscountXccs: (_, { user }) => topBy(user, item => 1 - Number(item.salePrice) / Number(item.productPrice), 10),

  getProductInfoByKeyword({ type, productinfo: filter, ...req }, { user }) {
    const model = req.modelType || modelType.market
    const mine = goods.where({ productUserId: user.userId, modelType: model }).find({}, {}, '-createTime')
    switch (type) {
      case goodsList.collected:
      case goodsList.viewed:
      case goodsList.recommended:
        return goodsListFor(user, marked(user, type, model))
      case goodsList.ownReleases:
        return goodsListFor(user, mine.filter(item => item.sellStatus === (filter?.sellStatus || saleState.onSale)))
      case goodsList.traced:
        return goodsListFor(user, mine.filter(item => item.categoryBatchId && item.sellStatus !== saleState.deleted))
      case goodsList.ofSeller:
        return goodsListFor(
          user,
          goods.where({ productUserId: filter?.productUserId, modelType: model }).all.filter(isOnSale),
        )
      case goodsList.hot:
        return topBy(user, item => Number(item.saleNum), 6)
      default:
        return goodsListFor(
          user,
          offered(user, model).filter(item => item.productName.includes(filter?.productName.trim() ?? '')),
        )
    }
  },

  addProductInfo: (form, { user }) => refusable(() => {
    allowIf(user.role !== 'normal')
    return done(goods.add({
      ...checked(form, user),
      modelType: form.modelType,
      sellStatus: choosableStates.includes(form.sellStatus) ? form.sellStatus : saleState.onSale,
      productUserId: user.userId,
      productUserName: nameOf(user),
    }), '发布成功')
  }),

  updateProductInfo: (form, { user }) => refusable(() => {
    const stored = own(form.productId, user)
    // The changes are made on a copy and written to the stored goods only after setState has
    // accepted the state, so a refusal leaves them as they were.
    const item = { ...stored, ...checked(form, user, stored) }
    if (form.sellStatus && form.sellStatus !== stored.sellStatus)
      setState(item, form.sellStatus)
    return done(Object.assign(stored, item), '编辑成功')
  }),

  updateProductSaleStatus: ({ productId, sellStatus, isdelete }, { user }) => refusable(() => {
    const item = own(productId, user)
    const isDeleted = item.sellStatus === saleState.deleted
    // An isdelete of '0' means restore. Deleted goods accept nothing else, and other goods refuse
    // it, so a click on an outdated page has no effect.
    if (isDeleted !== (isdelete === '0'))
      refuse('商品状态已变化，请刷新后重试')
    if (isDeleted)
      item.sellStatus = item.stateBefore || saleState.offShelf
    else if (isdelete)
      Object.assign(item, { stateBefore: item.sellStatus, sellStatus: saleState.deleted })
    else if (sellStatus === 'top')
      item.top = item.top === '1' ? '0' : '1'
    else
      setState(item, sellStatus)
    return done()
  }),

  deleteCompletelyXccsProductInfo: ({ value }, { user }) => refusable(() => {
    const item = own(value, user)
    if (item.sellStatus !== saleState.deleted)
      refuse('请先删除该商品')
    // The copy for buyers is made before the goods are deleted. The users' marks go too.
    purgedGoods.add(item)
    marks.delete(marks.where({ productId: value }).all.map(row => row.historyId))
    return done(goods.delete(value), '删除成功')
  }),
})
