/*
 * Serves reviews of goods and the questions and answers below them. Portraits are looked up when
 * rows are read, while names are stored when they are written. Writing runs inside `refusable`,
 * and its checks come before the row is added, so a refused call stores nothing.
 */
import type { XccsProductLeaveWordsDto } from '@proto/xccs'
import type { Appraisal } from './records'
import { xccsService } from '@proto/xccs/service'
import { allowIf } from '../failure'
import { done, serve } from '../serve'
import { appraisals, goods, leaveWords, nameOf, orders, portraitOf } from './records'
import { refusable, refuse } from './refusal'

/** The matching reviews, the newest first, with the portraits of their authors and the pictures of the goods. */
function appraisalsWhere(test: (row: Appraisal) => boolean) {
  return appraisals.where(test).find({}, {}, '-createTime').map((row) => {
    // Goods that no longer exist fall back to the name and picture kept in the review itself.
    const { productName, coverPicture } = goods.peek(row.productId) ?? row
    return { ...row, productName, coverPicture, picUrl: portraitOf(row.userId), createTime: `${row.createTime}.0` }
  })
}

const withPortrait = (row: XccsProductLeaveWordsDto.AsObject) => ({ ...row, picUrl: portraitOf(row.userId) })

export default serve(xccsService, {
  // For the type 'my' the product id is ignored.
  getProductAppraiseInfo: ({ productId, type }, { user }) => ({
    xccsAppraiseDtoList: appraisalsWhere(row =>
      type === 'my' ? row.userId === user.userId : row.productId === productId,
    ),
  }),

  findXccsAppraiseList: ({ storeId }) => ({
    resultsList: appraisalsWhere(row => !!storeId && goods.peek(row.productId)?.storeId === storeId),
  }),

  addXccsAppraise: ({ productId, content, appraiseStar, images, orderId }, { user }) => refusable(() => {
    const { productName, coverPicture } = goods.get(productId)
    if (appraiseStar < 1 || appraiseStar > 5)
      refuse('请选择评分')
    // The order is optional. If one is given, it must be the user's own and for the same goods,
    // and it can have only one review.
    if (orderId) {
      const line = orders.get(orderId)
      allowIf(line.createUserId === user.userId && line.productId === productId)
      if (appraisals.all.some(row => row.orderId === orderId))
        refuse('该订单已评价')
    }
    // Copies the name and picture of the goods, which `appraisalsWhere` needs once the goods are
    // gone.
    const appraisal = appraisals.add({
      productId,
      productName,
      coverPicture,
      content,
      appraiseStar,
      images,
      orderId,
      userId: user.userId,
      userName: nameOf(user),
    })
    return done(appraisal, '评价成功')
  }),

  // A question is a row with an empty parent id. Questions are sorted newest first; answers keep
  // the order of the table.
  getProductLeaveWordsInfo: ({ productId }) => ({
    productLeaveWordsInfoResList: leaveWords
      .where({ productId, parentLeaveWordId: '' })
      .find({}, {}, '-createTime')
      .map(question => ({
        parentLeaveWordsDto: withPortrait(question),
        leaveWordsDtoList: leaveWords.where({ parentLeaveWordId: question.leaveWordsId }).all.map(withPortrait),
      })),
  }),

  addXccsProductLeaveWords: ({ productId, parentLeaveWordId, content }, { user }) => refusable(() => {
    goods.get(productId)
    if (!content.trim())
      refuse('请输入留言内容')
    // A parent that is missing and one that belongs to other goods are refused alike, because
    // `peek` then gives no matching product id.
    if (parentLeaveWordId && leaveWords.peek(parentLeaveWordId)?.productId !== productId)
      refuse('该留言已删除')
    return done(
      leaveWords.add({ productId, parentLeaveWordId, content, userId: user.userId, uesrName: nameOf(user) }),
      '留言成功',
    )
  }),
})
