/*
 * Computes sales figures from the finished orders each time they are requested. `salesOf` narrows
 * them to the goods of the calling seller, while the cockpit covers the whole market and first
 * checks the caller's role. The order lines are then grouped by `ranked` or assigned to the points
 * of a period by `pointsOf`, and `money` and `volume` add them up. Dates are compared as text by
 * their beginning, so order times must start like "2024-03-09".
 */
import type { User } from '../users'
import type { Order } from './records'
import { marketOrder, modelType } from '@codes/xccs'
import { xccsService } from '@proto/xccs/service'
import { dateText, DAY, now } from '../clock'
import { allowIf } from '../failure'
import { menusOf } from '../permissions'
import { serve } from '../serve'
import { accounts } from '../users'
import { sum } from './goods-view'
import { goods, orders, views } from './records'

/** The finished orders, which count as turnover. */
export function finished(model: string) {
  return orders.where({ modelType: model || modelType.market, orderType: marketOrder.done }).all
}
export const isOfThisMonth = ({ createTime }: Order) => createTime.startsWith(dateText().slice(0, 7))

const money = (lines: Order[]) => sum(lines.map(line => line.totalPrice))
const volume = (lines: Order[]) => sum(lines.map(line => line.tradeNum))
const salesOf = (user: User, model: string) => finished(model).filter(line => line.productUserId === user.userId)

/** Groups order lines by a key. The group with the most goods sold comes first. */
function ranked(lines: Order[], keyOf: (line: Order) => string) {
  // A group exists only for a key that occurs, so it has at least one line and callers may read
  // `lines[0]`. Groups of equal volume keep the order in which their keys first appear.
  return Array.from(new Set(lines.map(keyOf)), key => lines.filter(line => keyOf(line) === key))
    .sort((a, b) => volume(b) - volume(a))
}

function trade(lines: Order[]) {
  const month = lines.filter(isOfThisMonth)
  return {
    totalPrice: String(money(lines)),
    tradeNum: String(volume(lines)),
    totalPriceMonth: String(money(month)),
    tradeNumMonth: String(volume(month)),
  }
}

/**
 * The points of a sales chart for a period, the latest first. A point covers the dates that begin with one of its
 * `starts`, such as "2024-03".
 */
function pointsOf(period: string) {
  const [year, month] = dateText().split('-').map(Number) as [number, number]
  const monthText = (number: number) => `${year}-${String(number).padStart(2, '0')}`
  // Counts down to 1: `downFrom(3)` gives 3, 2, 1.
  const downFrom = (count: number) => Array.from({ length: count }, (_, index) => count - index)
  // Covers today and the six days before. The label is "03-09", while the comparison uses the full
  // date.
  if (period === 'week') {
    return Array.from({ length: 7 }, (_, back) => dateText(now() - back * DAY)).map(time => ({
      date: time.slice(5, 10),
      starts: [time.slice(0, 10)],
    }))
  }
  if (period === 'year')
    return downFrom(month).map(number => ({ date: `${number}月`, starts: [monthText(number)] }))
  // Any other period gives the quarters of this year so far. In May, 5 / 3 rounds up to 2, so
  // quarters 2 and 1 are returned. Quarter 2 covers months 6 - 2, 6 - 1 and 6, which are April to
  // June.
  return downFrom(Math.ceil(month / 3)).map(quarter => ({
    date: String(quarter),
    starts: [2, 1, 0].map(back => monthText(quarter * 3 - back)),
  }))
}

const begins = (time: string, starts: string[]) => starts.some(start => time.startsWith(start))
const tradesIn = (starts: string[]) => finished(modelType.market).filter(line => begins(line.createTime, starts))
const marketGoods = () => goods.where({ modelType: modelType.market }).all

function course(period: string) {
  // Views are counted only for goods that are in the market now. Their times are turned into text
  // to be compared with the same `starts` as the orders.
  const ids = new Set(marketGoods().map(item => item.productId))
  const looks = views.all
    .filter(row => ids.has(row.productId))
    .map(({ time, count }) => ({ time: dateText(time), count }))
  return pointsOf(period).map(({ date, starts }) => ({
    date,
    totalPrice: money(tradesIn(starts)),
    tradeNum: volume(tradesIn(starts)),
    viewsNum: sum(looks.filter(({ time }) => begins(time, starts)).map(({ count }) => count)),
  }))
}

function byCategory(period: string) {
  const points = pointsOf(period)
  // Goods that are no longer in the table, or have no category, are counted under 其他.
  const categoryOf = (line: Order) => goods.peek(line.productId)?.parentProductCategotyName || '其他'
  // 'a' is neither 'week' nor 'year', so its points are quarters, and the first one is the current
  // quarter. Other periods use all their points.
  const lines = tradesIn((period === 'a' ? points.slice(0, 1) : points).flatMap(point => point.starts))
  // `ranked` puts the largest group first, so after the reversal the categories run from the
  // smallest volume to the largest.
  return ranked(lines, categoryOf)
    .reverse()
    .map(lines => ({ categoryName: categoryOf(lines[0]!), tradeNum: volume(lines) }))
}

/**
 * Groups by seller and keeps the top five. Grouping a seller's lines again by product gives the
 * name of the product that this seller sold most.
 */
function bestSellers() {
  return ranked(finished(modelType.market), line => line.productUserId).slice(0, 5).map((lines, index) => ({
    serialNumber: index + 1,
    linkName: lines[0]!.productUserName,
    productName: ranked(lines, line => line.productId)[0]![0]!.productName,
    tradeNum: volume(lines),
  }))
}

const needCockpit = ({ role }: User) => allowIf(menusOf(role).some(menu => menu.resourceKey === 'cockpit'))

export default serve(xccsService, {
  findTradeOrderNum: (req, { user }) => trade(salesOf(user, req.modelType)),

  findTradeOrderList: (req, { user }) => ({
    tradeOrderListList: ranked(salesOf(user, req.modelType), line => line.productId).map((lines) => {
      // Takes name and picture from the current goods, or from the order line if the product is no
      // longer in the table.
      const { productId, productName, coverPicture } = (goods.peek(lines[0]!.productId) ?? lines[0])!
      return { productId, productName, coverPicture, ...trade(lines) }
    }),
  }),

  findCockpitNum(_, { user }) {
    needCockpit(user)
    const lines = finished(modelType.market)
    return {
      allToalPrice: money(lines),
      allTradeNum: volume(lines),
      productUserNum: new Set(marketGoods().map(item => item.productUserId)).size,
      userNum: accounts.all.length,
    }
  },

  findCockpitNumTrend({ value }, { user }) {
    needCockpit(user)
    return { listList: course(value) }
  },

  findCockpitNumSummary({ value }, { user }) {
    needCockpit(user)
    // 'category-a' splits into '' and 'a', so `period` is 'a'. 'week' has no second part and leads
    // to the chart, as does 'category-' with its empty period.
    const [, period] = value.split('category-')
    return { listList: value === 'list' ? bestSellers() : period ? byCategory(period) : course(value) }
  },
})
