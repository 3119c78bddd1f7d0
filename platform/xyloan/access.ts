import type { User } from '../users'
import type { Id, Item } from './records'
import { itemState, loanState } from '@codes/xyloan'
import { allowIf, Failure } from '../failure'
import { items, loans, loansOf, openTasksOf } from './records'

export const villageRoles = ['accountant', 'villageApproval']
export const bankRoles = ['bankFirst', 'bankRecheck', 'bankApproval', 'bankLoan']
export const guaranteeRoles = ['guaranteeFirst', 'guaranteeApproval', 'guaranteeCheck']

export const isApplicant = (user: User, item: Item) => item.userId?.value === user.userId

/** Whether the user works in one of these roles for the bank of the loan application. */
export function isBanker(user: User, item: Item, roles = bankRoles) {
  return user.is(...roles) && user.organId === item.loanBank
}

/**
 * Whether the user may see a loan application with its loans. The applicant always may. Once the application has been
 * submitted, so may all village accountants and approvers, the guarantee company, and the staff of the bank that the
 * applicant has chosen.
 */
export function mayRead(user: User, item: Item) {
  return isApplicant(user, item)
    || (!!item.itemState && (user.is(...villageRoles, ...guaranteeRoles) || isBanker(user, item)))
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

/**
 * Returns the application if it is the user's own and can still be changed: before it is submitted, or after it has
 * been sent back. Otherwise refuses the call.
 */
export function editableItem(user: User, itemId: Id | string) {
  const item = ownItem(user, itemId)
  if (item.itemState && item.itemState !== itemState.sentBack)
    throw new Failure(9, '申请已提交，不能修改')
  return item
}

function isOver(item: Item) {
  const drawn = loansOf(item)
  const isReleased = drawn.length > 0
    && drawn.every(loan => loan.loanState === loanState.released)
    && !openTasksOf(item).length
  return isReleased || item.itemState === itemState.refused
}

/** The user's applications, the latest first. */
export const itemsOf = ({ userId }: { userId: string }) => items.where({ userId: { value: userId } }).all.reverse()

/**
 * The user's latest application that is not over. An application is over when it has been refused, or when all its
 * loans have been released from the guarantee and no task is open.
 */
export const runningItemOf = (user: { userId: string }) => itemsOf(user).find(item => !isOver(item))
