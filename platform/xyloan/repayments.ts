/*
 * Creates the repayment plan of a loan and records payments against it. The instalments are the
 * source of truth: balance recalculates the plan's remaining amount, the loan's balance and the
 * settled and repaid marks from those still unpaid. Each path that adds, changes or pays
 * instalments therefore ends with a call to balance. Access to a plan or an instalment is decided
 * on the loan application it belongs to.
 */
import type { XyItemRefundDto } from '@proto/xyloan/repayment'
import type Big from 'big.js'
import type { User } from '../users'
import type { Id, Item, Loan } from './records'
import { itemState, settled } from '@codes/xyloan'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { at, dateText } from '../clock'
import { allowIf, Failure } from '../failure'
import { serve } from '../serve'
import { isApplicant, isBanker, readableItem, readableLoan } from './access'
import { addFiles, filesOf } from './files'
import { big, cents, numberIn, sum } from './money'
import { instalments, loans, loansOf, plans } from './records'
import { scheduleOf } from './schedule'

type Plan = XyItemRefundDto.AsObject

/** The roles at a bank that handle repayments and the release of loans from their guarantee. */
export const lendingRoles = ['bankFirst', 'bankApproval', 'bankLoan']

/** Converts "2024-03-01 …" to 20240301. */
const dayNumber = (text: string) => Number(text.slice(0, 10).replaceAll('-', ''))

/**
 * Builds the three amount fields from one pair of numbers, so that an instalment's total cannot
 * drift from its parts.
 */
function amounts(capital: Big, interest: Big) {
  return {
    capitalMonth: cents(capital),
    interestMonth: cents(interest),
    refundAmountMonth: cents(capital.plus(interest)),
  }
}

/**
 * Ordered by refundDate, a number like 20240301, so numeric order is date order. The function
 * shorten depends on it to find the last instalments.
 */
const instalmentsOf = ({ refundId }: Plan) => instalments.where({ refundId }).find({}, {}, 'refundDate')
const openOf = (plan: Plan) => instalmentsOf(plan).filter(instalment => !instalment.haveProofMonth)

/**
 * Updates the outstanding balance of a loan. At 0, marks the loan as settled. When all loans of the application are
 * settled, marks the application as repaid.
 */
function balance(item: Item, plan: Plan) {
  const open = openOf(plan)
  const loan = loans.get(plan.loanId)
  Object.assign(plan, {
    payBalance: cents(sum(open.map(instalment => instalment.refundAmountMonth))),
    remainPeriod: open.length,
  })
  loan.loanBalance = plan.payBalance
  // The date is set only on the first settlement, so later calls, such as another proof from the
  // bank, do not move it.
  if (!open.length && loan.haveSettle !== settled)
    Object.assign(loan, { haveSettle: settled, settleDate: at() })
  // Runs after the update above, so that the loan settled just now counts as well.
  if (loansOf(item).every(loan => loan.haveSettle === settled))
    item.itemState = itemState.repaid
}

export function makePlan(
  item: Item,
  { itemId, payId, loanId, loanAmount, loanPeriod, loanStartDate, loanEndDate }: Loan,
) {
  const { paymentMethod: refundType, bankLoanRate } = item
  // Despite its name, the seconds field holds milliseconds here, as Date and scheduleOf expect.
  // Both loan dates must be set before a plan is made.
  const start = loanStartDate!.seconds
  const plan = plans.add({
    itemId,
    payId,
    loanId,
    loanPeriod,
    refundType,
    capital: cents(big(loanAmount)),
    refundRate: bankLoanRate,
    refundDay: new Date(start).getUTCDate(),
  })
  const due = scheduleOf({
    capital: big(loanAmount),
    rate: big(bankLoanRate),
    method: refundType,
    start,
    end: loanEndDate!.seconds,
  }).map(({ day, capital, interest }, index) =>
    instalments.add({
      refundId: plan.refundId,
      refundType,
      periods: index + 1,
      refundDate: dayNumber(new Date(day).toISOString()),
      ...amounts(capital, interest),
    }),
  )
  // These figures describe the original schedule. Early repayments change the instalments and the
  // balance, but not these fields. The first instalment exists because monthsBetween returns at
  // least 1.
  Object.assign(plan, {
    refundMonth: due[0]!.refundAmountMonth,
    interest: cents(sum(due.map(instalment => instalment.interestMonth))),
    refundAmout: cents(sum(due.map(instalment => instalment.refundAmountMonth))),
  })
  balance(item, plan)
}

/** Deducts an early repayment from the last instalments, so that the unpaid ones add up to what is still owed. */
function shorten(plan: Plan, repaid: Big) {
  // Example: with open instalments of 1000 each and 1500 repaid, the last one gives -500 and is
  // deleted, and the remaining 500 reduces the one before it to 500. If a deletion uses up the
  // repayment exactly, the next instalment gets its own amounts back and the loop ends.
  for (const instalment of openOf(plan).reverse()) {
    const left = big(instalment.refundAmountMonth).minus(repaid)
    if (left.gt(0)) {
      // Capital is reduced before interest. An instalment with 20 interest keeps all 20 while at
      // least 20 is left; with 12 left it becomes 12 interest and no capital.
      const interest = left.lt(big(instalment.interestMonth)) ? left : big(instalment.interestMonth)
      return void Object.assign(instalment, amounts(left.minus(interest), interest))
    }
    instalments.delete(instalment.historyId)
    repaid = left.abs()
  }
}

function readablePlan(user: User, refundId: Id | string) {
  const plan = plans.get(refundId)
  return { plan, item: readableItem(user, plan.itemId) }
}

function withProofs(instalment: typeof instalments.all[number]) {
  return { refundHistory: instalment, file: filesOf(instalment.historyId) }
}

serve(xyloanService, {
  findXyItemRefundByLoanId: ({ value }, { user }) =>
    plans.where({ loanId: readableLoan(user, value).loan.loanId }).all[0] ?? {},
})

serve(xyloanExtraService, {
  findXyItemRefundHistoryFileListById: ({ value }, { user }) => ({
    listList: instalmentsOf(readablePlan(user, value).plan).map(withProofs),
  }),

  findXyItemRefundHistoryFileById({ value }, { user }) {
    const instalment = instalments.get(value)
    // Called only for its access check; the result is not needed.
    readablePlan(user, instalment.refundId)
    return withProofs(instalment)
  },

  /** Stores a proof of payment. The first one marks the instalment as paid. After that, only the bank may add more. */
  uploadRefundProve({ historyId, files }, { user }) {
    const instalment = instalments.get(historyId)
    const { plan, item } = readablePlan(user, instalment.refundId)
    // A function rather than a value, because the answer is needed before the upload for the
    // permission and after it for the paid mark.
    const hasProof = () => filesOf(historyId).listList.length > 0
    allowIf(isBanker(user, item, lendingRoles) || (isApplicant(user, item) && !hasProof()))
    addFiles({ item, id: historyId, user }, files)
    // Can only switch the mark on: an upload without files leaves an unpaid instalment unpaid, and
    // a paid one stays paid.
    instalment.haveProofMonth ||= hasProof()
    balance(item, plan)
    return {}
  },

  savePrepayment({ refundId, totalRefundAmountNew, refundCapital, interest: givenInterest, files }, { user }) {
    const { plan, item } = readablePlan(user, refundId)
    allowIf(isApplicant(user, item) || isBanker(user, item, lendingRoles))
    numberIn(totalRefundAmountNew, '现总还款额')
    const [capital, interest] = [numberIn(refundCapital, '还款本金'), numberIn(givenInterest, '利息')]
    const repaid = capital.plus(interest)
    // The upper limit keeps shorten from running out of instalments. A repayment of exactly the
    // remaining amount deletes every open one, and balance then settles the loan.
    if (repaid.eq(0) || repaid.gt(big(plan.payBalance)))
      throw new Failure(3, `还款本息应大于0，且不超过剩余应还金额${plan.payBalance?.value}元`)
    shorten(plan, repaid)
    // Marked as paid from the start, so openOf skips this record and it does not add to the
    // balance.
    const { historyId } = instalments.add({
      refundId,
      refundType: '提前还款',
      refundDate: dayNumber(dateText()),
      haveProofMonth: true,
      ...amounts(capital, interest),
    })
    addFiles({ item, id: historyId, user }, files)
    balance(item, plan)
    return {}
  },
})
