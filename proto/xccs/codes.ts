/**
 * Codes of the rural market and the fresh-food shop, and the texts that the app shows for them. Most comments name the
 * field that contains the codes.
 */
type Texts = Record<string, string>

/** `modelType` of goods and orders. Queries for goods or orders of the market leave the field empty. */
export const modelType = { market: '0', shop: '1' } as const

/** `sellStatus` of a product */
export const saleState = { onSale: '0', soldOut: '1', offShelf: '2', deleted: '3', banned: '4' } as const
export const saleStateText: Texts = { 0: '在售', 1: '已售完', 2: '已下架', 3: '已删除', 4: '已禁售' }
/** The headings of a seller's lists of goods. */
export const saleListText: Texts = { 0: '在售中', 1: '已售罄', 2: '已下架', 3: '已删除', 4: '已禁售' }
/** The states that a seller can choose when editing goods. */
export const saleChoiceText: Texts = { 0: '上架', 1: '已售完', 2: '下架' }

/**
 * The marks that a user can give to goods: saved as a favourite (收藏), or recommended (推荐). The codes are in `type` of
 * XccsUserProductHistory and in `recommend` of ProductInfoRes.
 */
export const mark = { collected: '1', recommended: '4' } as const

/** ProductInfoQueryReq.type: the list of goods that is requested. If `type` is empty, goods are searched by name. */
export const goodsList = { ...mark, viewed: '3', ownReleases: '6', ofSeller: '7', traced: '8', hot: '9' } as const

/** `orderType` of an order in the market. `refused`: cancelled by the seller; `withdrawn`: cancelled by the buyer. */
export const marketOrder = { inCart: '0', bought: '1', done: '4', withdrawn: '6', refused: '7' } as const

/**
 * `orderType` of an order in the fresh-food shop. `underWay`: the buyer can confirm that the goods have arrived (确认收货).
 * `confirmed`: the buyer has done so, or the seller has tapped "确认" in the list of orders.
 */
export const shopOrder = { inBasket: '0', placed: '1', underWay: '2', confirmed: '4', unpaid: '5' } as const

/** XccsPeopleRelationship.actionType */
export const relation = { follow: '1', blacklist: '2' } as const

export const followType = { oneWay: '0', mutual: '1' } as const

/**
 * The production steps of a batch of farm produce. Only the app uses the numbers: the service stores the name of the
 * step (`traceType`), such as "整地".
 */
export const traceStepText: Texts = {
  '01': '整地',
  '02': '种子种苗',
  '03': '播种移栽',
  '04': '灌溉',
  '05': '除草',
  '06': '施肥',
  '07': '病害防治',
  '08': '虫害防治',
  '09': '其他',
}
