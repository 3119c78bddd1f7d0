/*
 * Lets sellers manage their shops and shelves, and lists the goods that buyers see. Ratings, shelf
 * lists and monthly sales are worked out whenever a shop is read, but goods hold their own copy of
 * the shop's name and position. That copy is refreshed in two places: by the function added to
 * `beforeStoring` for a single item, and by `save` for all goods of a changed shop. Goods lists
 * start in `displayed`, which filters and orders them, and then may be ranked by `listOf`
 * according to the requested `type`.
 */
import type { XccsStore, XccsStoreDto } from '@proto/xccs'
import type { User } from '../users'
import type { Goods, Order } from '../xccs/records'
import { modelType, saleState } from '@codes/xccs'
import { xccsService } from '@proto/xccs/service'
import { allowIf } from '../failure'
import { done, serve } from '../serve'
import { pageOf } from '../table'
import { isOfThisMonth } from '../xccs/figures'
import { beforeStoring } from '../xccs/goods'
import { goodsFor, isOnSale, isSold, sum } from '../xccs/goods-view'
import { addresses, appraisals, goods, nameOf, orders } from '../xccs/records'
import { refusable, refuse } from '../xccs/refusal'
import { placeOf, shelves, stores } from './records'

/**
 * Averages over appraisals, not over goods, so an item with many appraisals weighs more.
 */
function meanStars(items: Goods[]) {
  const stars = appraisals.all
    .filter(row => items.some(item => item.productId === row.productId))
    .map(row => row.appraiseStar)
  // Rounds to one decimal: stars 5, 4 and 4 give 13 / 3 = 4.33, then 43 / 10 = 4.3. Without
  // appraisals the result is 0, which avoids dividing by zero.
  return stars.length && Math.round(sum(stars) / stars.length * 10) / 10
}

function shownStore(store: XccsStoreDto.AsObject) {
  const { storeId } = store
  // The ids and names below are both joined from this array, so the nth id belongs to the nth
  // name.
  const own = shelves.where({ storeId }).all
  const isCounted = (line: Order) => isSold(line) && isOfThisMonth(line)
  return {
    ...store,
    ...placeOf(store),
    goodAreaId: own.map(shelf => shelf.goodsAreaId).join(','),
    goodAreaName: own.map(shelf => shelf.goodsAreaName).join(','),
    storeGrade: meanStars(goods.where({ storeId }).all),
    storeSaleNum: String(sum(orders.where({ storeId }).all.filter(isCounted).map(line => line.tradeNum))),
  }
}

/** Copies the name and position of a shop to one of its goods. */
function placeIn(store: XccsStoreDto.AsObject, item: Partial<Goods>) {
  const { longitude = 0, latitude = 0 } = placeOf(store)
  Object.assign(item, { storeName: store.storeName, longitude, latitude })
}

// Goods without a shop pass unchanged. For the others, `own` refuses a user who tries to put goods
// into someone else's shop.
beforeStoring.push((item, user) => {
  if (item.storeId)
    placeIn(own(item.storeId, user), item)
})

/** Returns a shop, or refuses the call if the user does not own it. */
function own(storeId: string, user: User) {
  const store = stores.get(storeId)
  allowIf(store.createUserId === user.userId)
  return store
}

/**
 * Adds a shop if `storeId` is empty, otherwise changes that shop. All checks come before the first
 * write, so a refused form leaves the shop, its goods and its shelves untouched.
 */
function save({ storeId, storeName, storeSendDate, addressId, storeImage, goodsArea }: XccsStore.AsObject, user: User) {
  allowIf(user.role !== 'normal')
  if (!storeName.trim())
    refuse('请输入店铺名')
  // Leaving out the shop itself lets an owner save the form without changing the name.
  if (stores.all.some(other => other.storeName === storeName && other.storeId !== storeId))
    refuse('该店铺名已被使用')
  // An address that does not exist and one that belongs to another user get the same answer.
  if (addresses.peek(addressId)?.createUserId !== user.userId)
    refuse('店铺地址不存在，请重新选择')
  const store = stores.save(
    {
      storeId,
      storeName,
      storeSendDate,
      addressId,
      storeImage,
      createUserId: user.userId,
      createUserName: nameOf(user),
    },
    ['storeImage'],
  )
  goods.where({ storeId: store.storeId }).all.forEach(item => placeIn(store, item))

  // Replace the shop's shelves by those named in `goodsArea`. A shelf that the shop already had keeps its id.
  const before = shelves.where({ storeId: store.storeId }).all
  // `before` still holds the deleted rows, and the loop adds back those that are named again, with
  // their ids.
  shelves.delete(before.map(shelf => shelf.goodsAreaId))
  // Empty and repeated names are dropped: with shelves A and B, the text 'B,C,,B' keeps B, adds C
  // and removes A.
  for (const goodsAreaName of new Set(goodsArea.split(',').filter(Boolean))) {
    shelves.add(
      before.find(shelf => shelf.goodsAreaName === goodsAreaName) ?? {
        goodsAreaName,
        storeId: store.storeId,
        productUserId: user.userId,
      },
    )
  }
  return store
}

/** The goods that buyers see. Sold-out goods are listed after the others. */
function displayed(user: User, test: (item: Goods) => boolean) {
  // The sort by `sellStatus` is stable, so the newest goods stay first within each state.
  return goods
    .where(item =>
      item.modelType === modelType.shop && (isOnSale(item) || item.sellStatus === saleState.soldOut) && test(item),
    )
    .find({}, {}, '-createTime')
    .sort((a, b) => Number(a.sellStatus) - Number(b.sellStatus))
    .map(item => goodsFor(user, item))
}

const sales = (item: Goods) => Number(item.saleNum)
/**
 * The share taken off the price: 8 instead of 10 gives about 0.2. Equal prices give 0, and a
 * `productPrice` of 0 gives NaN or -Infinity; `best` drops all of these.
 */
const discount = (item: Goods) => 1 - Number(item.salePrice) / Number(item.productPrice)
/**
 * `filter` makes a new array, so sorting does not reorder the caller's. Items with equal figures
 * keep the order they came in.
 */
function best(items: Goods[], figure: (item: Goods) => number) {
  return items.filter(item => figure(item) > 0).sort((a, b) => figure(b) - figure(a))
}

/**
 * The lists of goods that the app can request by `type`. On the home page: bestsellers (`jrbk`) and special offers
 * (`tjcz`). In a shop: discounts (1), well-rated goods (2) and bestsellers (3).
 */
const lists: Record<string, (items: Goods[]) => Goods[]> = {
  // The two home page lists are not cut here, since `getProductInfoByCategoryPage` divides them
  // into pages.
  jrbk: items => best(items, sales),
  tjcz: items => best(items, discount),
  1: items => best(items, discount).slice(0, 6),
  // Subtracting 4 makes `best` keep only means above 4: 4.3 becomes 0.3 and stays, while 4.0
  // becomes 0 and an item without appraisals -4.
  2: items => best(items, item => meanStars([item]) - 4).slice(0, 6),
  3: items => best(items, sales).slice(0, 10),
}

/**
 * `type` comes from the request. `Object.hasOwn` keeps a value such as 'constructor' from matching
 * an inherited property; an unknown type leaves the list as it is.
 */
const listOf = (type: string, items: Goods[]) => Object.hasOwn(lists, type) ? lists[type]!(items) : items

export default serve(xccsService, {
  findXccsStoreList: (_, { user }) => ({
    resultsList: stores.where({ createUserId: user.userId }).all.map(shownStore),
  }),
  findXccsStoreById: ({ value }) => shownStore(stores.get(value)),
  // The empty `storeId` comes after the spread, so an id sent by the client cannot turn an
  // addition into a change of an existing shop.
  addXccsStore: (req, { user }) => refusable(() => done(save({ ...req, storeId: '' }, user), '添加成功')),
  // `own` runs first and either refuses the call or returns the shop, which is truthy, so `save`
  // follows.
  updateXccsStore: (req, { user }) => refusable(() => done(own(req.storeId, user) && save(req, user), '修改成功')),

  getProductInfoByCategoryPage(req, { user }) {
    const items = displayed(user, item => !req.productCategoryId || item.productCategoryId === req.productCategoryId)
    // Ranking comes before paging, so the pages are slices of one ranking.
    return pageOf(listOf(req.type, items), req)
  },

  findStorePage: ({ storeId, type }, { user }) => ({
    productInfoResList: listOf(type, displayed(user, item => item.storeId === storeId)),
  }),

  findProductByStoreId({ storeId, goodsAreaId }, { user }) {
    // Goods name their shelves in a comma-separated text, so the id is first turned into a name.
    // Other shops may use the same shelf name, hence the check of `storeId` as well.
    const { goodsAreaName } = shelves.get(goodsAreaId)
    const isOnShelf = (item: Goods) => item.storeId === storeId && item.goodsArea.split(',').includes(goodsAreaName)
    return { productInfoResList: displayed(user, isOnShelf) }
  },
})
