/*
 * Keeps what links users to goods and to each other, and answers the personal centre and the
 * seller page from it. Rows in `marks` tie a user to goods, rows in `relations` tie a user to
 * another user, and `reports` holds complaints. Handlers take the acting user from the call's
 * context, and compare a stored row's `userId` with it before deleting by an id from the request.
 * Inputs that the app should explain to the user go through `refuse`, so these writes run inside
 * `refusable`.
 */
import type { User } from '../users'
import { followType, goodsList, mark, modelType, relation } from '@codes/xccs'
import { xccsService } from '@proto/xccs/service'
import { dateText } from '../clock'
import { allowIf, validIf } from '../failure'
import { identities } from '../identities'
import { done, serve } from '../serve'
import { accounts } from '../users'
import { finished, isOfThisMonth } from './figures'
import { isOnSale } from './goods-view'
import { goods, marks, nameOf, portraitOf, relations, reports } from './records'
import { refusable, refuse } from './refusal'

/**
 * In a follow row, `userId` is the follower and `productUserId` the one followed. Passing only the
 * first gives whom a user follows, only the second gives their fans, and both tell whether one
 * follows the other.
 */
function follows(who: { userId?: string, productUserId?: string }) {
  return relations.where({ ...who, actionType: relation.follow }).all
}
/**
 * Drops marks on fresh-food goods, which share the table, and marks whose goods are no longer
 * stored: `peek` then yields no `modelType` to match.
 */
function marksOf({ userId }: User, actionType: string) {
  return marks
    .where({ userId, actionType })
    .all
    .filter(row => goods.peek(row.productId)?.modelType === modelType.market)
}
/**
 * Doubles as the list of types a user may toggle. `goodsList.viewed` is absent, so
 * `updateXccsUserProductHistory` refuses it.
 */
const markNames: Record<string, string> = { [mark.collected]: '收藏', [mark.recommended]: '推荐' }

/** Stores a complaint about a seller. With a `productId` it is about these goods, otherwise about the seller. */
export function fileReport(user: User, productUserId: string, reason: string, auditStatus = '', productId = '') {
  // Accepts only "0". A complaint stored with "1" would show up at once in the seller's "informed"
  // list.
  validIf(auditStatus === '0')
  if (!reason.trim())
    refuse('请填写举报原因')
  // The names are copied into the row, so a later change of name does not reach complaints already
  // filed.
  const productUserName = nameOf(accounts.get(productUserId))
  return reports.add({
    productId,
    productUserId,
    productUserName,
    reason,
    userId: user.userId,
    userName: nameOf(user),
    informTime: dateText(),
    auditStatus,
  })
}

export default serve(xccsService, {
  // Toggles a mark: the first call with `mark.collected` adds a row and answers "收藏成功", the same
  // call again deletes it and answers "已取消收藏".
  updateXccsUserProductHistory: ({ productId, type }, { user }) => refusable(() => {
    const name = markNames[type] ?? refuse('操作类型不正确')
    const wanted = { userId: user.userId, productId: goods.get(productId).productId, actionType: type }
    const [held] = marks.where(wanted).all
    return held
      ? done(marks.delete(held.historyId), `已取消${name}`)
      : { ...marks.add(wanted), ...done(undefined, `${name}成功`) }
  }),

  batchDeleteXccsUserProductHistory({ xccsUserProductHistoryKeyList: keys }, { user }) {
    const ids = keys.map(key => key.historyId)
    // One mark of another user blocks the whole batch before anything is deleted. Ids that are no
    // longer stored count as the user's own, so repeating a deletion is not denied.
    allowIf(ids.every(id => (marks.peek(id)?.userId ?? user.userId) === user.userId))
    return marks.delete(ids) ? 1 : 0
  },

  batchDeleteLoseEfficacyHistory(_, { user }) {
    // `marksOf` has already left out marks without stored goods, so `goods.get` finds a row for
    // each one here.
    marks.delete(
      marksOf(user, goodsList.viewed)
        .filter(row => !isOnSale(goods.get(row.productId)))
        .map(row => row.historyId),
    )
    return 1
  },

  findPersonalCenterNum: (_, { user }) => ({
    collectNum: String(marksOf(user, mark.collected).length),
    recommendNum: String(marksOf(user, mark.recommended).length),
    footprintNum: String(marksOf(user, goodsList.viewed).length),
    followNum: String(follows({ userId: user.userId }).length),
    fansNum: String(follows({ productUserId: user.userId }).length),
  }),

  findProducterPage({ productUserId }, { user }) {
    // Both trade numbers come from this list, so the month's number cannot exceed the total.
    const sales = finished(modelType.market).filter(line => line.productUserId === productUserId)
    return {
      productUserName: nameOf(accounts.get(productUserId)),
      isFollow: follows({ userId: user.userId, productUserId }).length ? '1' : '0',
      isAuthentication: identities.peek(productUserId) ? '1' : '0',
      fansnum: String(follows({ productUserId }).length),
      tradenum: String(sales.length),
      tradenummonth: String(sales.filter(isOfThisMonth).length),
    }
  },

  // Following is a toggle, blacklisting is not: a second blacklist call returns the row already
  // held. The two are separate rows, so blacklisting leaves a follow in place.
  addXccsPeopleRelationship: ({ productUserId, actionType }, { user }) => refusable(() => {
    const isFollow = actionType === relation.follow
    if (!isFollow && actionType !== relation.blacklist)
      refuse('操作类型不正确')
    if (productUserId === user.userId)
      refuse(isFollow ? '不能关注自己' : '不能把自己加入黑名单')
    const wanted = { userId: user.userId, productUserId, actionType }
    const [held] = relations.where(wanted).all
    if (held && isFollow)
      return done(relations.delete(held.relationshipId), '取消关注成功')
    const row = held
      ?? relations.add({ ...wanted, userName: nameOf(user), productUserName: nameOf(accounts.get(productUserId)) })
    return { ...row, ...done(row, isFollow ? '关注成功' : '已加入黑名单') }
  }),

  findXccsPeopleRelationshipList({ type }, { user: { userId } }) {
    // "fans" selects the user's followers, any other non-empty type those the user follows, and an
    // empty type the blacklist.
    const rows = type
      ? follows(type === 'fans' ? { productUserId: userId } : { userId })
      : relations.where({ userId, actionType: relation.blacklist }).all
    return {
      resultsList: rows.reverse().map(row => ({
        ...row,
        userPic: portraitOf(row.userId),
        productUserPic: portraitOf(row.productUserId),
        followType: follows({ userId: row.productUserId, productUserId: row.userId }).length
          ? followType.mutual
          : followType.oneWay,
      })),
    }
  },

  deleteXccsPeopleRelationship({ value }, { user }) {
    // Only the side that created the relation may delete it. A seller cannot remove a fan this
    // way.
    allowIf(relations.get(value).userId === user.userId)
    return done(relations.delete(value))
  },

  // The seller is read from the stored goods, not from the request, so the complaint always
  // concerns the owner of these goods.
  addXccsInform: ({ productId, reason, auditStatus }, { user }) =>
    refusable(() => done(fileReport(user, goods.get(productId).productUserId, reason, auditStatus, productId), '举报成功')),

  // For the type "informed", returns the complaints about the user as a seller: only confirmed ones, and without the
  // names of those who made them.
  findXccsInformList: ({ type }, { user: { userId } }) => ({
    resultsList: type === 'informed'
      ? reports
          .where({ productUserId: userId, auditStatus: '1' })
          .find({}, {}, '-')
          .map(row => ({ ...row, userId: '', userName: '' }))
      : reports
          .where({ userId })
          .find({}, {}, '-')
          .map(row => ({ ...row, productuserpic: portraitOf(row.productUserId) })),
  }),

  deleteXccsInform({ value }, { user }) {
    allowIf(reports.get(value).userId === user.userId)
    return done(reports.delete(value), '删除成功')
  },
})
