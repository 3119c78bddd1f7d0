/*
 * Builds the market's initial rows and registers a function for each table in `seeds`.
 * `marketGoods` turns the catalogue into goods, `marketOrders` builds orders from them, and views
 * and reviews come from the finished orders. These functions run afresh for each table that needs
 * them, so rows of different tables fit together only if every run gives the same ids and choices.
 * That is why ids come from names or positions and the random generators get fixed arguments.
 */
import type { Account } from '../users'
import type { Goods } from './records'
import { goodsList, mark, marketOrder, relation, saleState } from '@codes/xccs'
import { ProductInfoRes } from '@proto/xccs'
import { at, DAY, now, textDaysAgo } from '../clock'
import { areaName } from '../county'
import { goodsCategories } from '../dict/dictionary'
import { picture } from '../files'
import { stableId } from '../ids'
import { randomFrom } from '../random'
import { accountOf, accounts } from '../users'
import { advertPicture, goodsPicture } from './goods-pictures'
import { lineOf } from './order-lines'
import { seeds } from './records'

/** Each line: name, kind, price, original price, unit and description. */
const catalogue = `
高山红富士苹果 脆甜多汁|苹果|5.8|7.5|斤|海拔一千四百米的老果园，套袋生长，霜降后采摘，个个带冰糖心。
林下散养土鸡蛋 30枚装|鸡蛋|45|52|箱|鸡在果园里散养，吃玉米和青草。当天捡蛋，泡沫托装箱。
沙瓤西红柿 自然熟|番茄|3.5|4.5|斤|老品种，熟透才摘，不用催红剂，生吃有小时候的味道。
黄土坡新小米 米油厚|杂粮|8.8|10|斤|旱地谷子，一年一季，现碾现卖，熬粥十分钟就出米油。
石磨全麦面粉 10斤装|小麦面粉|38|42|袋|自家麦子低温石磨，不加增白剂，蒸馍擀面都筋道。
薄皮核桃 手捏即开|核桃|15|19.8|斤|今年的新果，自然晾干，没有漂白，仁满味香。
散养土鸡 足月现杀|土鸡|98|118|只|养足十个月，净重三斤半左右，提前一天说，收拾干净等您来取。
阳光玫瑰葡萄|葡萄|12.8|18|斤|避雨棚栽培，一串一袋，皮薄无籽，带玫瑰香。
沙地红薯 烤着流蜜|红薯|2.6|2.6|斤|窖里放足二十天，烤着吃流蜜。
黄河滩大红枣|红枣|16|20|斤|树上自然风干，肉厚核小，煲汤泡茶都好。
冷榨胡麻油 5斤装|胡麻油|78|88|桶|村里油坊现榨，只取头道，沉淀后装桶。
羔羊肉 当天现切|羊肉|42|46|斤|山坡放养的当年羊，不膻，清炖最好。
黄心土豆 粉糯|马铃薯|1.6|2|斤|旱地种植，个头匀称，炖菜易烂。
冬储大白菜|白菜|0.8|0.8|斤|经过霜打，菜心发甜，整棵出售。
二荆条辣椒|辣椒|4.5|5.5|斤|香而不燥，做剁椒、晒干椒都合适。
老树酥梨|梨|3.8|4.8|斤|四十年的老树，皮薄无渣，润肺止咳。
杏树沟大接杏|杏|6|6|斤|果大肉厚，离核甜仁。
黄牛肉 牛腩|牛肉|48|52|斤|自家喂养的黄牛，检疫合格，肥瘦相间。
椴木香菇 干货|香菇|56|68|斤|椴木栽培，柴火烘干，泡发后肉质肥厚。
河湾新大米 10斤装|大米|46|50|袋|河水灌溉，新稻现碾，米饭凉了也不硬。
甜糯玉米 现掰|鲜玉米|2|2.5|根|早晨现掰，带皮出售，煮着吃又甜又糯。
农家绿豆|杂粮|7.5|7.5|斤|手工挑选，易煮出沙。
红皮花生 带壳|花生|9|11|斤|沙土地花生，晒足五个日头。
顶花带刺黄瓜|黄瓜|2.8|2.8|斤|施农家肥，清脆爽口。
贝贝南瓜|南瓜|3.2|4|斤|一个一斤上下，口感像板栗。
沙地胡萝卜|胡萝卜|1.8|1.8|斤|带泥耐放，生吃脆甜。
农家黑猪肉 五花|猪肉|26|30|斤|粮食喂养一整年，肥而不腻。
槐花蜂蜜 2斤装|蜂蜜|75|90|瓶|自家蜂场的封盖蜜，天冷会结晶。
手工红薯粉条|粉条|12|12|斤|纯红薯淀粉，久煮不烂。
小磨香油|香油|32|36|瓶|水代法小磨，开盖满屋香。
手编柳条果篮|柳编|35|35|个|去皮白柳手工编成，结实耐用。
大棚奶油草莓|草莓|22|28|斤|蜜蜂授粉，可以进棚自己摘。
花牛苹果 粉面香甜|苹果|4.2|4.2|斤|放几天更面，适合老人和孩子。
头茬水蜜桃|桃|6.5|8|斤|软桃，熟了可以吸着吃。
旱砂西瓜|西瓜|1.2|1.5|斤|压砂地种植，皮薄瓤沙。
青皮核桃 尝鲜|核桃|5|5|斤|带青皮发货，仁嫩味甜。
初生土鸡蛋 60枚装|鸡蛋|68|80|箱|小母鸡头两个月下的蛋。
野生山茶|茶叶|120|120|斤|山里采的嫩芽，手工炒制。
`.trim().split('\n').map(line => line.split('|') as [string, string, string, string, string, string])

/** The sale states of the last five goods in the catalogue. These goods cannot be bought, and belong to the first seller. */
const closedStates: string[] = [saleState.soldOut, saleState.offShelf, saleState.offShelf, saleState.deleted, saleState.banned]

/**
 * The order of this list matters: sellers, customers, fans and reporters are picked from it by
 * position.
 */
const villagers = () => accounts.all.filter(account => account.roles[0] === 'villager' && !account.mobilePhone.startsWith('1390000'))
/**
 * Adds up to five villagers, at positions 20, 65, 110, 155 and 200, to the three fixed accounts.
 * The tuple type lets callers take the first three without a check for undefined.
 */
const sellers = (): [Account, Account, Account, ...Account[]] => [accountOf('test4'), accountOf('村民（二）'), accountOf('test3'), ...villagers().filter((_, index) => index % 45 === 20).slice(0, 5)]
/**
 * The first two are also sellers, so code that picks a buyer has to go through `others` to keep
 * people from buying their own goods.
 */
const customers = (): [Account, Account, Account, ...Account[]] => [accountOf('test4'), accountOf('村民（二）'), accountOf('test5'), ...villagers().slice(0, 40)]
const others = (item: Goods, all: Account[] = customers()) => all.filter(({ userId }) => userId !== item.productUserId)
/**
 * Only categories with a parent count, so a top-level category of the same name is not picked. A
 * catalogue line whose kind is not in the dictionary makes `marketGoods` throw.
 */
const kindNamed = (name: string) => goodsCategories.find(({ dictName, parentId }) => parentId && dictName === name)!

/**
 * Derives the home from the account alone, so each call gives the same one. The prefixes of the
 * area code stand for province, city, county, township and village, and each name is followed by a
 * space. The house comes from the phone number: one that ends in 37 gives group 7 % 6 + 1 = 2 and
 * number 37 + 10 = 47.
 */
function homeOf({ areaCode, realName, mobilePhone, userId }: Account) {
  const area = [2, 4, 6, 9, 12].map(length => `${areaName(areaCode.slice(0, length))} `).join('')
  const address = `${Number(mobilePhone.at(-1)) % 6 + 1}组${Number(mobilePhone.slice(-2)) + 10}号`
  return { area, address, linkName: realName, phone: mobilePhone, wechat: `wx${mobilePhone.slice(-6)}`, createUserId: userId, defalutValue: '1' }
}

seeds.addresses.push(() => sellers().map(homeOf))

// The seeds of other tables call this function instead of reading the table `goods`: each table is filled at its first use, when users may
// already have changed the goods.
function marketGoods(): Goods[] {
  const all = sellers()
  return catalogue.map(([productName, kindName, salePrice, productPrice, unit, words], index) => {
    // With 38 goods and five states, the position is index - 33. Index 33 gets the first closed
    // state and index 37 the last; for smaller indexes the position is negative, the lookup gives
    // undefined and the goods are on sale.
    const sellStatus = closedStates[index - catalogue.length + closedStates.length] ?? saleState.onSale
    // With eight sellers, remainders 8, 9 and 10 wrap round to sellers 0, 1 and 2, who therefore
    // get more goods than the others. Index 0 and index 11 both go to the first seller.
    const seller = all[sellStatus === saleState.onSale ? index % 11 % all.length : 0]!
    const { area, address, linkName, phone, wechat } = homeOf(seller)
    const kind = kindNamed(kindName)
    // A name without a space has no slogan, in spite of the cast. Only the first four goods use
    // the slogan, for their advert, so these need a name in two parts.
    const [name, slogan] = productName.split(' ') as [string, string]
    // Goods marked here get a batch id, through which `tracedGoods` finds them for the batches and
    // the cultivation records.
    const isTraced = [0, 2, 3].includes(index)
    // The message's default values come first, so that fields not set below still exist. The id is
    // made from the name, so names in the catalogue must be unique. Stock depends on the price:
    // index 0 at 5.8 has 200, index 6 at 98 has 20 + 6 = 26. Creation times start at 370 days ago,
    // before the oldest generated sale at just under 360 days.
    return {
      ...new ProductInfoRes().toObject(),
      ...{ productId: stableId('goods', productName), modelType: '0', addressId: '', productSourceId: '', stateBefore: '' },
      ...{ productName, salePrice, productPrice, unit, sellStatus, linkName, phone, wechat },
      discriptiom: `${words}\n欢迎到家里来看，量大可以商量。`,
      productCategoryId: kind.dictId,
      productCategoryName: kind.dictName,
      parentProductCategotyId: kind.parentId,
      parentProductCategotyName: goodsCategories.find(({ dictId }) => dictId === kind.parentId)!.dictName,
      productUserId: seller.userId,
      productUserName: seller.realName,
      address: area + address,
      stock: sellStatus === saleState.soldOut ? '0' : String(Number(salePrice) > 20 ? 20 + index : 200 + index * 15),
      coverPicture: goodsPicture(name),
      slideShowImage: [0, 1, 2].map(view => goodsPicture(name, view)).join(','),
      images: [1, 2].map(view => goodsPicture(name, view)).join(','),
      pickUpWay: '自提',
      top: index < 3 ? '1' : '0',
      isBlockchain: isTraced ? '1' : '0',
      advert: index < 4 ? advertPicture(name, slogan, `￥${salePrice}/${unit}`) : '',
      categoryBatchId: isTraced ? stableId('batch', productName) : '',
      batchNum: isTraced ? '第一批次' : '',
      createTime: textDaysAgo(370 + index * 2.3),
    }
  })
}

/** Changes of some goods, by name: what sellers leave out, a price of 0, and a batch that was deleted. */
const oddGoods: Record<string, Partial<Goods>> = {
  '手编柳条果篮': { coverPicture: '', slideShowImage: '', images: '', discriptiom: '' },
  '贝贝南瓜': { linkName: '', phone: '', wechat: '', address: '', stock: '' },
  '农家绿豆': { salePrice: '0', productPrice: '' },
  '红皮花生 带壳': { isBlockchain: '1', categoryBatchId: stableId('batch', 'deleted'), batchNum: '第三批次' },
}
// The changes reach only the table of goods. Orders and other rows are built from the plain
// catalogue, so they keep its prices and pictures.
seeds.goods.push(() => marketGoods().map(item => ({ ...item, ...oddGoods[item.productName] })))

/**
 * Reads the goods without `oddGoods`, so the batch that is meant to be deleted gets no row and no
 * records.
 */
const tracedGoods = () => marketGoods().filter(item => item.categoryBatchId)

seeds.batches.push(() => tracedGoods().map(({ categoryBatchId, productCategoryId, batchNum, productUserId }) => ({ categoryBatchId, productCategoryId, batchNum, userId: productUserId })))

/**
 * The steps stand in order of time, because their position sets their dates. Several pictures are
 * joined with commas.
 */
const cultivation = [
  { traceType: '整地', guideMode: '瞎整', ploughDepth: 30, ploughMu: 6.5, borderSurface: 120, borderSpacing: 40, remark: '深翻后晾晒一周。', images: picture('整地') },
  { traceType: '种子种苗', rowSpacing: 60, plantSpacing: 35, sowingDepth: 3, seedingRate: 4, remark: '种苗来自县农技站。' },
  { traceType: '播种移栽', rowSpacing: 60, plantSpacing: 35, sowingDepth: 8, seedingRate: 8, images: [picture('移栽'), picture('缓苗')].join(',') },
  { traceType: '灌溉', soilTemperature: 18, soilMoisture: 62, irrigationWater: 12, irrigationRate: 2, waterAmount: 9000, remark: '滴灌，井水。' },
  { traceType: '除草', guideMode: '瞎整', ploughDepth: 5, ploughMu: 6.5, borderSurface: 120, borderSpacing: 40, remark: '人工锄草，未用除草剂。' },
  { traceType: '施肥', fertilizerRecord: '腐熟羊粪每亩两吨' },
  { traceType: '病害防治', diseaseType: '叶斑病', hazardousPart: '叶片', remark: '摘除病叶，喷波尔多液一次。' },
  { traceType: '虫害防治', pestSpecies: '蚜虫', remark: '悬挂黄板诱杀。' },
  { traceType: '其他', harvestArea: 6.5, harvestYield: 9800, remark: '采收入库。', images: picture('丰收') },
]

seeds.traces.push(() => tracedGoods().flatMap(({ categoryBatchId, productUserId, productUserName }) => cultivation.map((step, index) => {
  // Each step starts 24 days after the one before and lasts two days: step 0 runs from 250 to 248
  // days ago, step 8 from 58 to 56.
  const [startTime, endTime] = [250, 248].map(days => textDaysAgo(days - index * 24).slice(0, 10))
  return { ...step, categoryBatchId, startTime, endTime, happenTime: step.traceType.endsWith('防治') ? startTime : '', userId: productUserId, chargePerson: productUserName }
})))

/**
 * Called for the orders and again, through `trades`, for views and reviews. Order ids come from
 * the position in the list, so a row inserted in the middle shifts the ids after it.
 */
function marketOrders() {
  const { between, pick } = randomFrom(21)
  const all = marketGoods()
  // Goods over 20 are bought in small numbers, up to 3, others up to 15. The lines do not pass
  // through `place`, so they leave the stock alone.
  const line = (item: Goods, buyer: Account, orderType: string, days: number) =>
    ({ ...lineOf(item, buyer, between(1, Number(item.salePrice) > 20 ? 3 : 15)), orderType, createTime: textDaysAgo(days) })
  const buyers = customers()
  const [first, second, visitor] = buyers
  // The single lines after the generated ones show the first account as a buyer in several states.
  // As goods 0 and 11 belong to that account, it also has two unread sales.
  return [
    // Finished orders of the past year. Recent months have more of them, so that sales rise.
    ...Array.from({ length: 420 }, (_, index) => {
      // The smaller of two draws favours the start of the catalogue: with even draws, about three
      // quarters of the orders fall in its first half.
      const item = all[Math.min(between(0, all.length - 1), between(0, all.length - 1))]!
      // Every twelfth order goes to one of the three named accounts. The exponent crowds orders
      // towards today: index 105 of 420 gives 360 * 0.25 ** 1.5 = 45 days, so a quarter of them
      // are at most 45 days old.
      return line(item, pick(others(item, index % 12 ? buyers.slice(3) : buyers.slice(0, 3))), marketOrder.done, 360 * (index / 420) ** 1.5)
    }),
    line(all[1]!, first, marketOrder.inCart, 0.1),
    line(all[5]!, first, marketOrder.inCart, 0.4),
    line(all[2]!, first, marketOrder.bought, 0.3),
    line(all[6]!, first, marketOrder.refused, 3),
    { ...line(all[0]!, second, marketOrder.bought, 0.05), isRead: '0' },
    { ...line(all[11]!, visitor, marketOrder.bought, 1.1), isRead: '0' },
    line(all[8]!, second, marketOrder.withdrawn, 2),
    // The goods of this order do not exist any more.
    line({ ...all[3]!, productId: stableId('goods', 'deleted'), productName: '自酿柿子醋', salePrice: '6.35', coverPicture: '' }, first, marketOrder.done, 380),
  ].map((row, index) => ({ ...row, orderId: stableId('market order', index) }))
}
seeds.orders.push(marketOrders)

const trades = () => marketOrders().filter(line => line.orderType === marketOrder.done)

// Views follow sales, at no less than twice the quantity: 4 pieces at index 15 give 8 + 2 = 10.
seeds.views.push(() => trades().map(({ productId, createTime, tradeNum }, index) =>
  ({ viewsId: stableId('views', index), productId, time: at(createTime).seconds, count: tradeNum * 2 + index % 13 })))

const verdicts: [stars: number, words: string][] = [
  [5, '东西很新鲜，分量足，下次还来。'],
  [5, '自家产的就是不一样，家里老人孩子都喜欢。'],
  [4, '质量不错，就是路有点远。'],
  [5, '老板实在，还多给了一些。'],
  [3, '一般，大小不太均匀。'],
  [5, '第二次买了，比集上便宜。'],
  [2, '约好的时间没人在家，跑了两趟。'],
]

// Every second finished order stays without a review, and can still get one. The second `index`
// counts only the orders kept, so the verdicts are used in turn without gaps.
seeds.appraisals.push(() => trades().filter((_, index) => index % 2 === 0).map(({ productId, orderId, createUserId, createUserName, createTime }, index) => {
  const [appraiseStar, content] = verdicts[index % verdicts.length]!
  return { productId, orderId, userId: createUserId, userName: createUserName, createTime, appraiseStar, content }
}))

// Position `index + 3` skips the named accounts at the start of the customers. The answer comes
// 0.1 days after its question and points to it by `parentLeaveWordId`.
seeds.leaveWords.push(() => marketGoods().slice(0, 12).flatMap((item, index) => {
  const { productId, productUserId, productUserName } = item
  const { userId, realName } = others(item)[index + 3]!
  const leaveWordsId = stableId('question', index)
  return [
    { leaveWordsId, productId, userId, uesrName: realName, content: '多买一些能便宜点吗？周末去取方便不？', createTime: textDaysAgo(index + 2.2) },
    { parentLeaveWordId: leaveWordsId, productId, userId: productUserId, uesrName: productUserName, content: '可以商量，周末家里有人，来之前打个电话。', createTime: textDaysAgo(index + 2.1) },
  ]
}))

seeds.marks.push(() => {
  const { chance, between } = randomFrom(22)
  // Each value is the chance that one customer has that mark on one of the goods. The three are
  // drawn separately, so a customer can have several marks on the same goods.
  const shares = { [mark.collected]: 0.12, [mark.recommended]: 0.15, [goodsList.viewed]: 0.2 }
  return marketGoods().flatMap(item => others(item).flatMap(({ userId }) => Object.entries(shares)
    .filter(([, share]) => chance(share))
    .map(([actionType]) => ({ productId: item.productId, userId, actionType, createTime: at(now() - between(1, 80) * DAY / 24) }))))
})

seeds.relations.push(() => {
  const between = (user: Account, seller: Account, actionType: string = relation.follow) =>
    ({ userId: user.userId, userName: user.realName, productUserId: seller.userId, productUserName: seller.realName, actionType })
  const [first, second, third] = sellers()
  // Seller number n gets n + 5 fans: the first has 5, the eighth has 12, from positions 7 to 18.
  // The additional sellers start at position 20, so they do not follow themselves. The blocked
  // villager at position 41 is neither among these fans nor among the customers.
  return [
    ...sellers().flatMap((seller, index) => villagers().slice(index, 5 + index * 2).map(fan => between(fan, seller))),
    between(first, second),
    between(second, first),
    between(first, third),
    between(first, villagers()[41]!, relation.blacklist),
  ]
})

seeds.reports.push(() => {
  const report = ({ productId, productUserId, productUserName }: Goods, { userId, realName }: Account, reason: string, auditStatus: string) =>
    ({ productId, productUserId, productUserName, userId, userName: realName, reason, auditStatus, informTime: textDaysAgo(9) })
  // The last goods are those with the banned state in `closedStates`, which fits the first report.
  return [
    report(marketGoods().at(-1)!, villagers()[3]!, '标称野生，没有来源证明', '1'),
    report(marketGoods()[7]!, accountOf('test4'), '图片和实物不符', '0'),
  ]
})
