/*
 * Keeps the production batches of sellers and the steps recorded for each batch. A step belongs to
 * its batch through `categoryBatchId`, and `stepIn` checks the batch's owner before a step is
 * added or changed.
 */
import type { XccsProductSource } from '@proto/xccs'
import type { User } from '../users'
import { xccsService } from '@proto/xccs/service'
import { dateText } from '../clock'
import { allowIf } from '../failure'
import { freshId } from '../ids'
import { done, serve } from '../serve'
import { batches, nameOf, traces } from './records'
import { refusable, refuse } from './refusal'

/** Returns a production step with batch, user and time filled in. Refuses the call if the batch is not the user's. */
function stepIn(categoryBatchId: string, step: XccsProductSource.AsObject, user: User) {
  // For an update, the caller passes the stored step's batch id, so a request cannot move a step
  // to another batch.
  allowIf(batches.get(categoryBatchId).userId === user.userId)
  // The filled-in fields come after `...step` and so override whatever the request sent for them.
  return { ...step, categoryBatchId, userId: user.userId, userName: nameOf(user), fillingTime: dateText() }
}

export default serve(xccsService, {
  findXccsCategoryBatchList: ({ productCategoryId }, { user }) => ({
    resultsList: batches.where({ productCategoryId, userId: user.userId }).all,
  }),

  addXccsCategoryBatch: ({ productCategoryId, batchNumList }, { user: { userId, role } }) => refusable(() => {
    allowIf(role !== 'normal')
    // Trims, drops blanks and removes duplicates: [' 一', '一', ''] becomes ['一'].
    const numbers = [...new Set(batchNumList.map(text => text.trim()).filter(Boolean))]
    if (!numbers.length)
      refuse('请输入批次')
    // Adds a batch for each number, but the reply carries only the first.
    const [first] = numbers.map(batchNum =>
      batches.add({ categoryBatchId: freshId(), productCategoryId, batchNum, userId }),
    )
    return { ...first, ...done(first, '新增批次成功') }
  }),

  findXccsProductSourceList: ({ categoryBatchId }) => traces.where({ categoryBatchId }).list({}),
  findXccsProductSourceById: ({ value }) => traces.get(value),
  addXccsProductSource: (step, { user }) =>
    done(traces.add(stepIn(step.categoryBatchId, { ...step, productSourceId: '' }, user))),

  updateXccsProductSource(step, { user }) {
    const stored = traces.get(step.productSourceId)
    // `stepIn` runs before `Object.assign`, so a denied call leaves the stored step unchanged.
    return done(Object.assign(stored, stepIn(stored.categoryBatchId, step, user)))
  },
})
