import type { User } from '../users'
import type { Id } from './records'
import { itemState } from '@codes/xyloan'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { banks } from '../cast'
import { allowIf, Failure } from '../failure'
import { serve } from '../serve'
import { pageOf } from '../table'
import { bankRoles, guaranteeRoles, mayRead, readableItem, runningItemOf, villageRoles } from './access'
import { filesOf } from './files'
import { decimal, sum } from './money'
import { itemFiles, items, subjectOf, wishes } from './records'

export const partnerBanks = banks.map(({ id, name }, index) => ({
  organId: id,
  organName: name,
  description: `0990-662880${index + 1}`,
}))

const wishOf = (itemId: Id, bankId: string) => wishes.where({ itemId, bankId }).all[0]

/**
 * The loan applications under review. The first reviewers and the approvers of all banks can see them and mark
 * them as interesting.
 */
function poolFor(user: User) {
  allowIf(user.is('bankFirst', 'bankApproval') && user.organId)
  return items.where(item => item.itemState === itemState.handedIn || item.itemState === itemState.inApproval)
}

serve(xyloanExtraService, {
  findBankByParent: () => ({ organdtoList: partnerBanks }),

  getItemBaseInfo({ value }, { user }) {
    const item = readableItem(user, value)
    return { xyItem: item, xySubject: subjectOf(item), files: filesOf(item.itemId) }
  },

  findItemInfoDtoPage(req, { user }) {
    allowIf(user.is(...villageRoles, ...bankRoles, ...guaranteeRoles))
    const found = items.where(item => mayRead(user, item))
      .find(
        req,
        { subjectName: 'contains', loanAmountMin: ['from', 'loanAmountSum'], loanAmountMax: ['to', 'loanAmountSum'] },
        '-applyDate',
      )
    return {
      ...pageOf(found, req),
      totalDto: { recordCount: found.length, totalAmount: decimal(sum(found.map(item => item.loanAmountSum))) },
    }
  },

  /**
   * If the requested page is after the end, returns the last page again. The app recognises the end of the list by the
   * different `curPage` in the reply.
   */
  findWishItem({ curPage, pageSize }, { user }) {
    const pool = poolFor(user)
      .find({}, {}, '-applyDate')
      .map(item => ({ ...subjectOf(item), ...item, wishId: wishOf(item.itemId, user.organId)?.wishId }))
    return pageOf(pool, { curPage: Math.min(curPage, Math.ceil(pool.length / (pageSize || 1000))), pageSize })
  },

  findItemBankWishInfo({ value }, { user }) {
    const item = value ? readableItem(user, value) : runningItemOf(user)
    const listList = partnerBanks.map(bank => ({ ...bank, wishId: item && wishOf(item.itemId, bank.organId)?.wishId }))
    return { itemId: item?.itemId, bankName: item?.loanBank, banks: { listList } }
  },
})

serve(xyloanService, {
  findXyItemFileList: (req, { user }) =>
    itemFiles.where({ itemId: readableItem(user, req.itemId).itemId }).page(req, { fileCategory: 'equal' }),

  /** Marks a loan application as interesting for the user's own bank. Ignores the bank in the request. */
  addXyItemBank({ itemId }, { user }) {
    if (!poolFor(user).where({ itemId }).all.length)
      throw new Failure(9, '该项目已不在任务池中')
    if (!wishOf(itemId, user.organId))
      wishes.add({ itemId, bankId: user.organId })
    return {}
  },

  deleteXyItemBank({ value }, { user }) {
    allowIf(user.is(...bankRoles) && wishes.get(value).bankId === user.organId)
    wishes.delete(value)
    return {}
  },
})
