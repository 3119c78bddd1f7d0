/*
 * Builds the seed records of three village shops from one list: stores, shelves, addresses, goods,
 * orders and appraisals. Stores and shelves are exported as functions, while the others are added
 * to the shared `seeds` lists. Records refer to each other through ids derived from names, so
 * renaming a shop or an item changes its id. The order seeds read the goods table and the
 * appraisal seeds read the orders table, so each needs the records of the step before.
 */
import type { Account } from '../users'
import type { Goods, Order } from '../xccs/records'
import { modelType, saleState, shopOrder } from '@codes/xccs'
import { textDaysAgo } from '../clock'
import { placeName, positionOf } from '../county'
import { stableId } from '../ids'
import { randomFrom } from '../random'
import { accountOf, accounts } from '../users'
import { goodsPicture } from '../xccs/goods-pictures'
import { lineOf } from '../xccs/order-lines'
import { goods, orders, seeds } from '../xccs/records'

/**
 * The keys are the category ids under which each shop lists its goods. A new key there needs a
 * name here.
 */
const categories = { jyxc: '家有鲜菜', jyxr: '家有鲜肉', jyxg: '家有鲜果', jyxd: '家有鲜蛋' }
const shelfNames = ['必点爆款', '新品尝鲜']

/** Each item of goods is written as name, price and unit. Goods at a reduced price also have the original price at the end. */
const shops = [
  {
    storeName: '柳湾鲜菜店',
    // A function, so that the account is looked up when a seed function runs and not while this
    // module loads.
    owner: () => accountOf('test4'),
    village: '990121100201',
    address: '村口集市3号摊',
    age: 400,
    goods: {
      jyxc: `沙瓤西红柿 2.50 斤 3.50, 顶花黄瓜 2.20 斤 3.00, 紫皮长茄子 2.80 斤, 薄皮青椒 3.50 斤 4.00, 黄心大白菜 0.90 斤 1.50, 红根菠菜 3.00 捆,
        西兰花 4.80 个 6.00, 沙地胡萝卜 1.80 斤, 黄心土豆 1.50 斤 2.00, 板栗南瓜 2.00 斤, 甜糯玉米 2.00 根 2.50, 紫皮大蒜 6.50 斤, 架豆角 4.50 斤 5.50,
        鲜香菇 8.80 斤, 结球生菜 3.20 个, 红皮洋葱 1.60 斤 2.20, 螺丝辣椒 5.00 斤, 水果萝卜 1.20 斤`,
      jyxd: '散养土鸡蛋 12.80 斤 15.00, 初生蛋30枚 36.00 箱',
    },
  },
  {
    storeName: '东坡肉蛋铺',
    owner: () => accountOf('村民（二）'),
    village: '990121100202',
    address: '供销社东侧',
    age: 150,
    goods: {
      jyxr: `黑猪五花肉 18.80 斤 22.00, 农家猪排骨 26.00 斤 30.00, 黄牛肉 42.00 斤, 带骨羊腿 38.00 斤 45.00, 林下散养土鸡 68.00 只 88.00, 水库鲤鱼 9.50 斤,
        精选牛腩 39.80 斤 44.00, 三年老母鸡 98.00 只`,
      jyxd: '柴鸡蛋 10.50 斤 12.00, 青皮鸭蛋 1.80 个, 鹌鹑蛋 8.00 斤 9.50, 大鹅蛋 6.00 个, 流油咸鸭蛋 2.50 个 3.00',
    },
  },
  {
    storeName: '云溪果蔬园',
    // The last account. The order seeds leave it out of `neighbours`, so this owner is not drawn
    // from there as a buyer.
    owner: () => accounts.all.at(-1)!,
    village: '990121101201',
    address: '果园路8号',
    age: 20,
    goods: {
      jyxg: `红富士苹果 4.50 斤 6.00, 酥梨 3.20 斤 4.00, 水蜜桃 6.80 斤, 大接杏 5.50 斤, 巨峰葡萄 7.80 斤 9.80, 旱地西瓜 1.60 斤, 奶油草莓 18.00 斤 25.00,
        大樱桃 28.00 斤, 脆甜冬枣 9.00 斤 12.00, 薄皮蜜橘 3.80 斤`,
      jyxc: `蜜心红薯 2.60 斤 3.20, 樱桃番茄 6.00 斤, 水果黄瓜 4.20 斤 5.00, 小青菜 2.50 捆, 贝贝小南瓜 3.50 个, 高山小白菜 2.00 个 2.80, 朝天辣椒 7.00 斤,
        水果玉米 3.00 根, 迷你小土豆 2.20 斤, 有机菜花 4.00 个 5.00, 独头蒜 9.00 斤, 花菇 12.00 斤, 线茄子 3.00 斤, 圆包菜 1.30 斤,
        头茬韭菜 3.00 捆, 小芹菜 2.40 捆, 四季豆 4.80 斤`,
    },
  },
].map(shop => ({ ...shop, storeId: stableId('store', shop.storeName), addressId: stableId('store address', shop.storeName) }))

/**
 * The shop's address record and all its goods take their place and contact from here, so the two
 * agree.
 */
function placeOf({ owner, village, address }: typeof shops[number]) {
  const { longitude, latitude } = positionOf(village)
  return { area: placeName(village), address, linkName: owner().realName, phone: owner().mobilePhone, longitude: Number(longitude), latitude: Number(latitude) }
}

export function seedStores() {
  // The picture shows the first item of the first category, such as 沙瓤西红柿 for the first shop.
  return shops.map(({ storeId, storeName, addressId, owner, age, goods }) => ({
    ...{ storeId, storeName, addressId },
    storeImage: goodsPicture(Object.values(goods)[0].split(' ')[0], 2),
    storeSendDate: '08:00-18:00',
    createDate: textDaysAgo(age),
    createUserId: owner().userId,
  }))
}

/**
 * Goods name their shelf by its text in `goodsArea`, so both must take it from `shelfNames`.
 */
export const seedShelves = () => shops.flatMap(({ storeId, owner }) => shelfNames.map(goodsAreaName => ({ storeId, goodsAreaName, productUserId: owner().userId })))

seeds.addresses.push(() => shops.map(shop => ({ ...placeOf(shop), addressId: shop.addressId, createUserId: shop.owner().userId, lable: '公司' })))

/** Goods that cannot be bought: one for each of the seller's lists "已售罄", "已下架" and "已删除", so that none of them is empty. */
const otherStates: Record<string, Partial<Goods>> = {
  鲜香菇: { stock: '0', sellStatus: saleState.soldOut },
  螺丝辣椒: { sellStatus: saleState.offShelf },
  水果萝卜: { sellStatus: saleState.deleted, stateBefore: saleState.onSale },
}

/** Goods of which the seller has entered only the name and the price. */
const scantyGoods = { coverPicture: '', slideShowImage: '', images: '', discriptiom: '', productLable: '', pickDate: '', pickUpWay: '' }

// The split pattern also takes in the line breaks inside the longer texts. `index` restarts in
// each category. Product ids depend on the name alone, so no two shops may list the same name. The
// special states are spread last because they must override the defaults, such as the stock of
// 鲜香菇.
seeds.goods.push(() => shops.flatMap(shop => Object.entries(shop.goods).flatMap(([category, text]: [string, string]) => text.split(/,\s+/).map((entry, index) => {
  // "沙瓤西红柿 2.50 斤 3.50" sells at 2.50 with an original price of 3.50. Without a fourth word, as in
  // "紫皮长茄子 2.80 斤", both prices are 2.80.
  const [productName, salePrice, unit, productPrice = salePrice] = entry.split(' ')
  // Two shops may sell similar goods, such as eggs. Give these different cover pictures, so that the user can tell them apart.
  const first = category === Object.keys(shop.goods)[0] ? 0 : 1 + (index + shops.indexOf(shop)) % 2
  // Three scenes in a row, the first for the cover. The first eggs of shop 0 start at 1 + (0 + 0)
  // % 2 = 1, those of shop 1 at 1 + (0 + 1) % 2 = 2.
  const pictures = [0, 1, 2].map(scene => goodsPicture(productName!, first + scene))
  return {
    ...{ productName, salePrice, productPrice, unit, ...placeOf(shop) },
    productId: stableId('shop goods', productName!),
    modelType: modelType.shop,
    productCategoryId: category,
    productCategoryName: categories[category as keyof typeof categories],
    productLable: { jyxr: '香气浓郁', jyxd: '小身材大营养' }[category] ?? ['新鲜绿色', '新鲜绿色,香气浓郁', '小身材大营养'][index % 3],
    discriptiom: `${shop.storeName}的${productName}，产自${placeName(shop.village)}。当天备货，当天送达；收到后请放在阴凉处，尽早食用。`,
    coverPicture: pictures[0],
    slideShowImage: pictures.join(','),
    images: pictures[1],
    stock: String(40 + index * 15),
    pickDate: textDaysAgo(index % 4),
    createTime: textDaysAgo(index + 1),
    pickUpWay: index % 2 ? '自提' : '配送',
    goodsArea: shelfNames[index % 2],
    storeId: shop.storeId,
    storeName: shop.storeName,
    addressId: shop.addressId,
    productUserId: shop.owner().userId,
    productUserName: shop.owner().realName,
    ...otherStates[productName!],
    ...productName === '结球生菜' && scantyGoods,
  }
}))))

seeds.orders.push(() => {
  // All orders draw from this one generator in turn, so an order inserted early can change the
  // random values of those after it.
  const { between, pick } = randomFrom(22)
  const onOffer = goods.where({ modelType: modelType.shop, sellStatus: saleState.onSale }).all
  const named = (names: string) => names.split(' ').map(name => goods.get(stableId('shop goods', name)))
  let number = 0

  // Returns one line per item. The lines of an order share its time and delivery details, but each
  // draws its own quantity.
  function order(buyer: Account, orderType: string, days: number, items: Goods[]): Partial<Order>[] {
    const createTime = textDaysAgo(days)
    // The date without hyphens, then a counter that runs on across days and buyers: the third
    // order ends in 000003.
    const togetherOrderId = createTime.slice(0, 10).replaceAll('-', '') + String(++number).padStart(6, '0')
    const delivery = { togetherOrderId, receiveAddress: `${placeName(buyer.areaCode)}${between(1, 60)}号`, linkName: buyer.realName, phone: buyer.mobilePhone }
    // For a basket the condition is false and spreads nothing, so its lines have no common order
    // id or address yet.
    return items.map(item => ({ ...lineOf(item, buyer, between(1, 4)), orderType, createTime, ...orderType !== shopOrder.inBasket && delivery }))
  }

  const resident = accountOf('test4')
  // Up to 29 accounts, those just before the last one.
  const neighbours = accounts.all.slice(-30, -1)
  // The 40 random orders run from 20 days ago to about 1.4 (20 - 39 / 2.1). The two neighbours'
  // placed orders are for goods of test4's own shop, so this account has orders to handle as a
  // seller. Its own purchases come from the other two shops.
  return [
    ...Array.from({ length: 40 }, (_, index) => order(pick(neighbours), shopOrder.confirmed, 20 - index / 2.1, [pick(onOffer), pick(onOffer)])).flat(),
    ...order(neighbours[0]!, shopOrder.placed, 0.2, named('沙瓤西红柿 顶花黄瓜 散养土鸡蛋')),
    ...order(neighbours[1]!, shopOrder.placed, 0.1, named('黄心土豆')),
    ...order(resident, shopOrder.confirmed, 9, named('红富士苹果 酥梨 巨峰葡萄')),
    ...order(resident, shopOrder.placed, 2, named('农家猪排骨')),
    ...order(resident, shopOrder.underWay, 0.3, named('奶油草莓 蜜心红薯')),
    ...order(resident, shopOrder.unpaid, 0.1, named('林下散养土鸡')),
    ...order(resident, shopOrder.inBasket, 0.1, named('黑猪五花肉 水蜜桃')),
    // The goods of this order do not exist any more.
    ...order(resident, shopOrder.confirmed, 5, named('带骨羊腿').map(item => ({ ...item, productId: stableId('shop goods', 'deleted'), productName: '农家豆腐', coverPicture: '' }))),
  ]
})

const opinions: [stars: number, content: string][] = [
  [5, '很新鲜，下单一个多小时就送到了。'],
  [5, '分量足，味道和自家的一样，还会再买。'],
  [4, '东西不错，价格比集上便宜。'],
  [5, '老板实在，家里老人孩子都爱吃。'],
  [3, '味道还行，就是送得有点晚。'],
  [5, '回购好几次了，一直很稳定。'],
  [2, '路上有点磕碰，包装再仔细些就好了。'],
]

// The orders above alone give 84 confirmed lines (80 + 3 + 1), so the limit of 70 leaves some
// without an appraisal.
seeds.appraisals.push(() => orders.where({ modelType: modelType.shop, orderType: shopOrder.confirmed }).all.slice(0, 70).map((line, index) => {
  // The opinions repeat after seven lines: index 9 gets number 2, with four stars.
  const [appraiseStar, content] = opinions[index % opinions.length]!
  const { orderId, productId, createTime, createUserId: userId, createUserName: userName } = line
  // Indexes 0, 4, 8 and so on get a picture; the others have none.
  return { orderId, productId, createTime, userId, userName, appraiseStar, content, images: index % 4 ? '' : goodsPicture(line.productName, 1) }
}))
