/*
 * Registers the service methods that take a loan out of its guarantee. A release can be opened by
 * the applicant, by the bank or by the guarantee side, and startRelease serves all three. The
 * loan's haveRemoveRun field is the shared state: startRelease sets it to running, and decide or
 * callOff closes the run. Between the steps the Matter with itemId, loanId and protectId travels
 * with the workflow task, so later handlers find the loan, the release record and the proofs from
 * the task alone.
 */
import type { XyFiles } from '@proto/xyloan/application'
import type { XyItemProtect } from '@proto/xyloan/guarantee-release'
import type { User } from '../users'
import type { Id, Loan, Matter } from './records'
import { auditResult, haveRemoveRun, loanState, protectTypeText, settled } from '@codes/xyloan'
import { xyloanActivitiService } from '@proto/xyloan/service'
import { at } from '../clock'
import { allowIf, Failure } from '../failure'
import { freshId } from '../ids'
import { serve } from '../serve'
import { guaranteeRoles, isApplicant, isBanker, readableLoan } from './access'
import { filesOf, replaceFiles } from './files'
import { items, loans, releases } from './records'
import { lendingRoles } from './repayments'
import { complete, heldTask, key, start } from './workflow'

/**
 * Files the proofs under protectId, the same id that findXyItemLoanByTaskId hands to filesOf when
 * it shows the release.
 */
function keepProofs(user: User, { itemId, protectId }: Matter, files?: XyFiles.AsObject) {
  replaceFiles({ item: items.get(itemId), id: protectId, user }, files)
}

/**
 * Starts the release of a loan from its guarantee. Refuses the call if the loan is not under guarantee or a release is
 * already in progress.
 */
function startRelease(user: User, loan: Loan, protectApplyType: string, files?: XyFiles.AsObject): Matter {
  if (loan.loanState !== loanState.guaranteed || loan.haveRemoveRun)
    throw new Failure(9, '该笔贷款当前不能发起解保')
  // Set in the same synchronous run as the check above, so no second call can slip in between the
  // two.
  loan.haveRemoveRun = haveRemoveRun.running
  const { itemId, loanId } = loan
  const { protectId } = releases.add({
    protectId: { value: freshId() },
    itemId,
    loanId,
    protectApplyType,
    inputDate: at(),
  })
  keepProofs(user, { itemId, protectId }, files)
  return { itemId, loanId, protectId }
}

/** Ends a release without success, so that another one can be started. */
function callOff(loanId: Id) {
  loans.get(loanId).haveRemoveRun = ''
}

function decide({ loanId, itemId, protectId }: Matter, findings: XyItemProtect.AsObject, result: string) {
  const release = releases.get(protectId)
  // Later sources win, so the ids and the apply type of the stored release override whatever the
  // findings carry in those fields.
  Object.assign(release, findings, {
    loanId,
    itemId,
    protectId,
    protectApplyType: release.protectApplyType,
    inputDate: at(),
  })
  // Agreement moves the loan out of the guaranteed state, so startRelease refuses it from then on.
  // Any other result leaves loanState alone and only clears the flag.
  if (result === auditResult.agree) {
    Object.assign(loans.get(loanId), {
      loanState: loanState.released,
      haveRemoveRun: haveRemoveRun.done,
      protectDate: findings.protectDate,
    })
  }
  else {
    callOff(loanId)
  }
}

export default serve(xyloanActivitiService, {
  userStartRemove({ loanId, files }, { user }) {
    const { loan, item } = readableLoan(user, loanId)
    allowIf(isApplicant(user, item))
    // The balance function in repayments.ts sets this mark once no unpaid instalment is left.
    if (loan.haveSettle !== settled)
      throw new Failure(9, '贷款结清后才能解保')
    start(user, key.bankUpload, startRelease(user, loan, '客户', files))
    return {}
  },

  findXyItemLoanByTaskId({ value }, { user }) {
    const { loanId, protectId } = heldTask(user, value, [key.bankUpload, key.guaranteeRemove])
    return { loan: loans.get(loanId), file: filesOf(protectId), protect: releases.get(protectId) }
  },

  bankStartRemove({ loanId, audit, files }, { user }) {
    // With a taskId the bank answers the bankUpload task that userStartRemove opened. Without one
    // it opens the release itself, and the workflow begins at guaranteeRemove.
    if (audit?.taskId) {
      return complete(user, { ...audit, keys: [key.bankUpload] }, (task) => {
        keepProofs(user, task, files)
        if (audit.result !== auditResult.agree)
          callOff(task.loanId)
      })
    }
    const { loan, item } = readableLoan(user, loanId)
    allowIf(isBanker(user, item, lendingRoles))
    start(user, key.guaranteeRemove, startRelease(user, loan, '银行', files))
    return {}
  },

  removeAudit({ protect, audit, files }, { user }) {
    allowIf(user.is(...guaranteeRoles))
    // Object.hasOwn keeps inherited names such as "toString" from passing as a type.
    if (!protect?.protectDate?.seconds || !Object.hasOwn(protectTypeText, protect.protectType))
      throw new Failure(3, '请选择解保类型和解保日期')
    // Needed because decide treats everything except agree as a refusal. A missing audit fails
    // here too, which is why audit can be read directly below.
    if (audit?.result !== auditResult.agree && audit?.result !== auditResult.reject)
      throw new Failure(3, '请选择审核结果')
    if (audit.taskId) {
      return complete(user, { ...audit, keys: [key.guaranteeRemove] }, (task) => {
        keepProofs(user, task, files)
        decide(task, protect, audit.result)
      })
    }
    // Without a task the release is opened and decided in one call, and no workflow is started.
    decide(startRelease(user, loans.get(protect.loanId), '担保公司', files), protect, audit.result)
    return {}
  },
})
