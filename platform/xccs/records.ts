import {
  ProductInfoRes,
  XccsAddressDto,
  XccsAppraiseDto,
  XccsInformDto,
  XccsOrderInfoDto,
  XccsPeopleRelationshipDto,
  XccsProductLeaveWordsDto,
  XccsProductSourceDto,
  XccsUserProductHistoryDto,
} from '@proto/xccs'
import { table } from '../table'
import { accounts } from '../users'

interface OwnGoods {
  /** "0": the market, "1": the fresh-food shop. */
  modelType: string
  addressId: string
  productSourceId: string
  /** The sale state before the seller deleted the goods. It is restored if they undo the deletion. */
  stateBefore: string
  /** The banner that advertises these goods at the top of the market's start page. */
  advert: string
}
interface OwnOrder {
  /** The ids of the users (buyer or seller) who have removed this order line from their own list. */
  hiddenFor: string[]
}
interface OwnAddress { longitude: number, latitude: number }

/**
 * The stored goods. `goodsFor` in goods-view.ts adds the numbers of sales and views, and whether the user has saved the
 * goods as a favourite or recommended them.
 */
export type Goods = ProductInfoRes.AsObject & OwnGoods
export type Order = XccsOrderInfoDto.AsObject & OwnOrder
export type Address = XccsAddressDto.AsObject & OwnAddress
export type Appraisal = XccsAppraiseDto.AsObject & { orderId: string }
export interface Batch { categoryBatchId: string, productCategoryId: string, batchNum: string, userId: string }
/** Views of goods. Each view adds a row with a `count` of 1. A seed row stands for several views. `time` is in ms. */
export interface Views { viewsId: string, productId: string, time: number, count: number }

type Makers<Row> = (() => Partial<Row>[])[]

/**
 * Functions that create the seeds of each table. The market and the fresh-food shop both add theirs:
 * `seeds.goods.push(() => […])`.
 */
export const seeds = {
  goods: [] as Makers<Goods>,
  orders: [] as Makers<Order>,
  addresses: [] as Makers<Address>,
  appraisals: [] as Makers<Appraisal>,
  views: [] as Makers<Views>,
  marks: [] as Makers<XccsUserProductHistoryDto.AsObject>,
  relations: [] as Makers<XccsPeopleRelationshipDto.AsObject>,
  leaveWords: [] as Makers<XccsProductLeaveWordsDto.AsObject>,
  reports: [] as Makers<XccsInformDto.AsObject>,
  batches: [] as Makers<Batch>,
  traces: [] as Makers<XccsProductSourceDto.AsObject>,
}

function from<Row>(makers: Makers<Row>, blank: Partial<Row> = {}) {
  return () => makers.flatMap(make => make()).map(row => ({ ...blank, ...row }))
}

export const goods = table<ProductInfoRes, OwnGoods>(
  'goods',
  ProductInfoRes,
  from(seeds.goods, { modelType: '0', sellStatus: '0' }),
)
/** Goods that their seller has deleted for good. Who has ordered them can still open them, to reach the seller. */
export const purgedGoods = table<ProductInfoRes, OwnGoods>('purged goods', ProductInfoRes)
export const orders = table<XccsOrderInfoDto, OwnOrder>(
  'orders',
  XccsOrderInfoDto,
  from(seeds.orders, { hiddenFor: [], isRead: '1' }),
)
export const addresses = table<XccsAddressDto, OwnAddress>(
  'addresses',
  XccsAddressDto,
  from(seeds.addresses, { defalutValue: '0' }),
)
export const appraisals = table<XccsAppraiseDto, { orderId: string }>(
  'appraisals',
  XccsAppraiseDto,
  from(seeds.appraisals),
)
export const views = table<Views>('views', from(seeds.views))
/** The goods that users have saved as favourites (`actionType` "1"), viewed ("3") or recommended ("4"). */
export const marks = table('marks', XccsUserProductHistoryDto, from(seeds.marks))
export const relations = table('relations', XccsPeopleRelationshipDto, from(seeds.relations))
export const leaveWords = table('leaveWords', XccsProductLeaveWordsDto, from(seeds.leaveWords))
export const reports = table('goodsReports', XccsInformDto, from(seeds.reports))
export const batches = table<Batch>('batches', from(seeds.batches))
export const traces = table('traces', XccsProductSourceDto, from(seeds.traces))

export const nameOf = ({ realName, nickName }: { realName: string, nickName: string }) => realName || nickName
export const portraitOf = (userId: string) => accounts.peek(userId)?.picUrl ?? ''
