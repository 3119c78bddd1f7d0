import type { User } from '../users'
import type { Id, Item } from './records'
import { itemState, loanState } from '@codes/xyloan'
import { allowIf, Failure } from '../failure'
import { items, loans, loansOf, openTasksOf } from './records'

export const villageRoles = ['accountant', 'villageApproval']
export const bankRoles = ['bankFirst', 'bankRecheck', 'bankApproval', 'bankLoan']
export const guaranteeRoles = ['guaranteeFirst', 'guaranteeApproval', 'guaranteeCheck']

export const isApplicant = (user: User, item: Item) => item.userId?.value === user.userId

/** Whether the user works for the item's bank in one of these roles. */
export const isBanker = (user: User, item: Item, roles = bankRoles) => user.is(...roles) && user.organId === item.loanBank

/** Whether the user may see an item, which is a loan application with its loans. Its applicant always may. After it has been submitted, the staff may too, except for appraisers and the staff of other banks. */
export function mayRead(user: User, item: Item) {
  return isApplicant(user, item) || (!!item.itemState && (user.is(...villageRoles, ...guaranteeRoles) || isBanker(user, item)))
}

export function readableItem(user: User, itemId: Id | string) {
  const item = items.get(itemId)
  allowIf(mayRead(user, item))
  return item
}

export function readableLoan(user: User, loanId: Id | string) {
  const loan = loans.get(loanId)
  return { loan, item: readableItem(user, loan.itemId) }
}

export function ownItem(user: User, itemId: Id | string) {
  const item = items.get(itemId)
  allowIf(isApplicant(user, item))
  return item
}

/** Returns the user's own item, if it has not been submitted yet or has been sent back. */
export function editableItem(user: User, itemId: Id | string) {
  const item = ownItem(user, itemId)
  if (item.itemState && item.itemState !== itemState.sentBack)
    throw new Failure(9, '申请已提交，不能修改')
  return item
}

function isOver(item: Item) {
  const drawn = loansOf(item)
  const isReleased = drawn.length > 0 && drawn.every(loan => loan.loanState === loanState.released) && !openTasksOf(item).length
  return isReleased || item.itemState === itemState.refused
}

/** The user's items, the latest first. */
export const itemsOf = ({ userId }: { userId: string }) => items.where({ userId: { value: userId } }).all.reverse()

/** The user's latest item, unless it has been refused or all its loans have been released. */
export const runningItemOf = (user: { userId: string }) => itemsOf(user).find(item => !isOver(item))
