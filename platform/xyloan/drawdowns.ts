/*
 * Handles the money side of a loan application: the premium, its check, the confirmation of a
 * drawdown and the bank payout, plus the queries that show them. The task steps run inside
 * `complete`, which passes the task and the application to a callback that checks the request and
 * changes the stored records. Paying the premium creates the first drawdown, while `startDrawOn`
 * creates later ones, which begin at the confirmation step. A successful payout ends in
 * `disburse`, which updates the application's totals and makes the repayment plan.
 */
import type { XyItemLoan } from '@proto/xyloan/drawdown'
import type { Item, Loan, Matter } from './records'
import { drawdownState, loanFile, loanState } from '@codes/xyloan'
import { xyloanActivitiService, xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { banks } from '../cast'
import { at } from '../clock'
import { Failure } from '../failure'
import { serve } from '../serve'
import { accounts } from '../users'
import { ownItem, readableItem, readableLoan } from './access'
import { addFiles, filesOf } from './files'
import { amountIn, big, decimal, numberIn, sum } from './money'
import { itemFiles, items, loans, loansOf, openTasksOf, payments, tasks } from './records'
import { makePlan } from './repayments'
import { monthsBetween } from './schedule'
import { complete, heldTask, key, start } from './workflow'

const payee = {
  guaranteeName: 'Brenmark融资担保有限公司',
  bankName: `${banks[1]!.name}Wenlo县支行`,
  cardNum: '9901210010400068215',
}

/**
 * In yuan, and inclusive: a request for 10000 passes, one for 9999.99 fails.
 */
const leastDrawdown = 10000

const isDisbursed = (loan: Loan) => loan.loanOpState === drawdownState.disbursed

/**
 * The new row has no `drawOnAmount` yet. Both callers must set it straight afterwards, because
 * `recount` treats a missing amount as 0 and would reserve nothing.
 */
function addDrawdown({ itemId, payId }: Matter) {
  return loans.add({ itemId, payId, loanOpState: drawdownState.applied, drawApplyDate: at(), inputDate: at() })
}

/**
 * Recalculates the totals of a loan application and its `usableAmount`, the sum that can still be drawn. The first
 * drawdown reduces `usableAmount` only when it is paid out, later ones as soon as they are requested. The app
 * shows the button for another drawdown (再次支用) once `usableAmount` is reduced, and this button must not appear
 * before the first payout.
 */
function recount(item: Item) {
  const paid = loansOf(item).filter(isDisbursed)
  // `slice(1)` leaves out the oldest drawdown, so its request reserves nothing. With a total of
  // 100000, a first payout of 50000 and a second request for 20000, `usableAmount` is 30000. If
  // the bank then pays out only 15000 of the second, it becomes 35000.
  const waiting = loansOf(item).slice(1).filter(loan => !isDisbursed(loan))
  const lent = sum(paid.map(loan => loan.loanAmount))
  Object.assign(item, {
    loanAmountSum: decimal(lent),
    drawOnAmountSum: decimal(sum(paid.map(loan => loan.drawOnAmount))),
    drawOnNum: paid.length,
    usableAmount: decimal(big(item.totalAmount).minus(lent).minus(sum(waiting.map(loan => loan.drawOnAmount)))),
  })
}

function disburse(
  item: Item,
  loan: Loan,
  { loanAmount, loanDate, inputDate, loanStartDate, loanEndDate }: XyItemLoan.AsObject,
) {
  const amount = decimal(amountIn(loanAmount, '放款金额', { most: loan.loanConfirmAmount, name: '确认金额' }))
  // Equal dates are refused too. Both checks come before the first assignment, so a refused payout
  // leaves the loan as it was.
  if (!loanStartDate?.seconds || !loanEndDate || loanEndDate.seconds <= loanStartDate.seconds)
    throw new Failure(3, '贷款结束日期必须晚于开始日期')
  // The loan must be marked as disbursed before `recount`, which counts `loanAmount` only for
  // loans in that state. `loanPeriod` is derived from the two dates, not read from the request.
  Object.assign(loan, {
    loanAmount: amount,
    loanDate,
    inputDate,
    loanStartDate,
    loanEndDate,
    loanPeriod: monthsBetween(loanStartDate.seconds, loanEndDate.seconds),
    loanOpState: drawdownState.disbursed,
    loanState: loanState.guaranteed,
    haveSettle: '01',
  })
  item.loanAmountLast = amount
  recount(item)
  makePlan(item, loan)
}

/** Returns `facts` with the user who last completed the step, and the date. Undefined if nobody has completed it. */
function done<Facts>({ loanId }: Loan, step: string, facts: Facts) {
  // A step can occur more than once, for example when a rejected premium is paid again. The last
  // finished task in table order wins, and one that is still open does not hide an earlier result.
  const task = tasks.where({ loanId, key: step }).all.filter(task => task.doneBy).at(-1)
  return task && { ...facts, opUsername: accounts.peek(task.doneBy)?.realName, opDate: at(task.doneAt) }
}

function payoutSteps(loan: Loan) {
  const { loanId, drawOnAmount, loanConfirmAmount, loanAmount, loanComment } = loan
  return {
    drawOnAmount,
    issueConfirmation: done(loan, key.confirm, {
      confirmAmount: loanConfirmAmount,
      files: filesOf(loanId, loanFile.confirmation),
    }),
    makeLoans: done(loan, key.loan, {
      loanAmount,
      comment: loanComment,
      files: filesOf(loanId, loanFile.guaranteeContract, loanFile.loanContract),
    }),
  }
}

/**
 * The amounts and files here hang on `payId`, not on `loanId` as in `payoutSteps`. The tasks are
 * still found by `loanId`, which `doPay` sets on the payment task.
 */
function premiumSteps(loan: Loan) {
  const { payId, paidInAmount, checkAmount, checkComment, drawOnAmount } = payments.get(loan.payId)
  return {
    payPremiums: done(loan, key.pay, {
      payAmount: paidInAmount,
      drawOnAmount,
      files: filesOf(payId, loanFile.payment),
    }),
    checkProtect: done(loan, key.check, {
      payInAmount: checkAmount,
      comment: checkComment,
      files: filesOf(payId, loanFile.feeReceipt),
    }),
  }
}

serve(xyloanActivitiService, {
  getPayItemInfo({ value }, { user }) {
    const item = ownItem(user, value)
    const contracts: string[] = [loanFile.entrustedGuarantee.category, loanFile.counterGuarantee.category]
    return {
      ...payee,
      item,
      files: {
        listList: itemFiles.where({ itemId: item.itemId }).all.filter(file => contracts.includes(file.fileCategory)),
      },
    }
  },

  doPay({ taskId, pay, files }, { user }) {
    // The payment page may send no task id: find the open task.
    taskId ||= openTasksOf(ownItem(user, pay?.itemId)).find(task => task.key === key.pay)?.taskId ?? ''
    return complete(user, { taskId, keys: [key.pay] }, (task, item) => {
      // `numberIn` accepts a premium of 0, while the drawdown must be above 0. A missing `pay`
      // already fails here, so the `!pay` test below only narrows the type.
      const paidInAmount = decimal(numberIn(pay?.paidInAmount, '支付保费'))
      const drawOnAmount = decimal(amountIn(pay?.drawOnAmount, '支用金额', { most: item.totalAmount, name: '审批金额' }))
      if (!pay || !/^\d{16,20}$/.test(pay.creditCardNumber))
        throw new Failure(3, '收款卡号格式错误')
      Object.assign(payments.get(task.payId), {
        paidInAmount,
        drawOnAmount,
        createDate: pay.createDate,
        creditCardNumber: pay.creditCardNumber,
        updateDate: at(),
      })
      // Create the drawdown. It already exists if the premium was rejected and is now paid again.
      task.loanId ??= addDrawdown(task).loanId
      // A repeated payment overwrites the earlier amount. No `recount` is needed, because the
      // first drawdown does not affect `usableAmount` before its payout.
      loans.get(task.loanId).drawOnAmount = drawOnAmount
      addFiles({ item, id: task.payId, user }, files)
    })
  },

  getCheckItemInfo({ value }, { user }) {
    const pay = payments.get(value)
    return { item: readableItem(user, pay.itemId), pay, files: filesOf(pay.payId, loanFile.payment) }
  },

  doCheckPay: ({ taskId, pay, files }, { user }) =>
    complete(user, { taskId, keys: [key.check], result: pay?.checkResult ?? '' }, ({ payId }, item) => {
      Object.assign(payments.get(payId), {
        checkAmount: decimal(numberIn(pay?.checkAmount, '实缴保费')),
        moreAmount: decimal(numberIn(pay?.moreAmount, '多交金额')),
        checkResult: pay?.checkResult,
        checkComment: pay?.checkComment,
        updateDate: at(),
      })
      addFiles({ item, id: payId, user }, files)
    }),

  startDrawOn({ itemId, drawOnAmount }, { user }) {
    const item = ownItem(user, itemId)
    const [first] = loansOf(item)
    if (!first || !isDisbursed(first))
      throw new Failure(9, '首次支用放款后才能再次支用')
    const amount = amountIn(drawOnAmount, '使用金额', { most: item.usableAmount, name: '可借金额' })
    if (amount.lt(leastDrawdown))
      throw new Failure(3, `使用金额不能低于${leastDrawdown}元`)
    // The drawdown reuses the payment record of the first one. Its amount must be set before
    // `recount`, which reserves it at once: from a usable 30000, a request for 20000 leaves 10000.
    const loan = Object.assign(addDrawdown({ itemId, payId: first.payId }), { drawOnAmount: decimal(amount) })
    recount(item)
    start(user, key.confirm, { itemId, payId: first.payId, loanId: loan.loanId })
    return {}
  },

  getConfirmInfo({ value }, { user }) {
    const { itemId, loanId } = heldTask(user, value, [key.confirm])
    return { item: items.get(itemId), loan: loans.get(loanId) }
  },

  issuedConfirmation: ({ taskId, loanConfirmAmount, files }, { user }) =>
    complete(user, { taskId, keys: [key.confirm] }, ({ loanId }, item) => {
      const loan = loans.get(loanId)
      // The confirmed amount may be lower than the requested one, but not higher. `usableAmount`
      // stays as it is, because `recount` goes by `drawOnAmount` until the payout.
      Object.assign(loan, {
        loanConfirmAmount: decimal(amountIn(loanConfirmAmount, '确认放款金额', { most: loan.drawOnAmount, name: '本次支用金额' })),
        loanOpState: drawdownState.confirmed,
        issueId: { value: user.userId },
        issueUsername: user.realName,
        issueDate: at(),
      })
      addFiles({ item, id: loanId, user }, files)
    }),

  doBankLoan({ taskId, loan: given, files }, { user }) {
    // In the request, `loanOpState` says whether the payout has succeeded: "00" means yes, "01" no. In the stored field
    // of that name, the same codes have other meanings.
    const result = { '00': 'agree', '01': 'reject' }[given?.loanOpState ?? ''] ?? ''
    return complete(user, { taskId, keys: [key.loan], result }, ({ loanId }, item) => {
      const loan = loans.get(loanId)
      // Comes first, so that a refused amount or date throws before the comment and files are
      // stored. After a rejection, the state and amounts of the loan stay unchanged.
      if (result === 'agree')
        disburse(item, loan, given!)
      Object.assign(loan, {
        loanComment: given!.loanComment,
        loanUserId: { value: user.userId },
        loanUsername: user.realName,
      })
      addFiles({ item, id: loanId, user }, files)
    })
  },

  findDrawInfoById({ value }, { user }) {
    const item = readableItem(user, value)
    const [first, ...later] = loansOf(item)
    const applied = ({ drawOnAmount, drawApplyDate }: Loan) => ({
      drawOnAmount,
      opUsername: item.subjectName,
      opDate: drawApplyDate,
    })
    // Without any drawdown, `firstDraw` is undefined and the list is empty. Only the first one
    // shows premium steps, because later ones share its payment.
    return {
      firstDraw: first && { ...premiumSteps(first), ...payoutSteps(first) },
      list: { listList: later.map(loan => ({ drawApply: applied(loan), ...payoutSteps(loan) })) },
    }
  },
})

serve(xyloanService, {
  findXyItemLoanById: ({ value }, { user }) => readableLoan(user, value).loan,
  findXyItemLoanList: (req, { user }) =>
    loans.where({ itemId: readableItem(user, req.itemId).itemId }).page(req, { loanOpState: 'equal' }),
})

serve(xyloanExtraService, {
  findXyItemLoanFileById({ value }, { user }) {
    const { loan } = readableLoan(user, value)
    // The card number is kept on the payment, so a later drawdown returns the one given with the
    // first one's premium.
    return { dto: loan, files: filesOf(loan.loanId), creditCardNumber: payments.get(loan.payId).creditCardNumber }
  },
})
