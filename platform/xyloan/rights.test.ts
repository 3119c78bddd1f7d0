/*
 * Checks that a visitor and an ordinary villager are refused when they call methods of the three
 * loan services with other people's ids. Each test collects ids from seeded applications, builds
 * one request per method, sends them all as the stranger and compares the outcomes with a table in
 * which every call is denied. The ids belong to existing records in a suitable state, so that a
 * refusal points to the caller's rights and not to a missing record.
 */
import type { Requests } from '../testing'
import { XyloanActivitiPromiseClient, XyloanExtraPromiseClient, XyloanPromiseClient } from '@proto/xyloan/client'
import { xyloanActivitiService, xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { afterAll, beforeEach, describe, expect, it } from 'vitest'
import { allDenied, outcomes, startPlatform } from '../testing'
import { dayIn } from './play'
import { instalments, loansOf, openTasksOf, plans, subjectOf, surveys, wishes } from './records'
import { counterGuarantees } from './sections'
import { seeded } from './seeds'

/**
 * One platform serves all tests of the file. The reset before each test restores its data, so a
 * call that wrongly succeeds cannot affect the next test.
 */
const { platform, as, close } = await startPlatform()
beforeEach(platform.reset)
afterAll(close)

/** The ids of the records of an applicant whose loan has been paid out. */
function borrower() {
  // The non-null assertions rely on the seeds: an application at 'disbursed' must have a loan, a
  // plan with instalments and a survey, or the tests fail here.
  const { item } = seeded('disbursed')
  const { loanId, payId } = loansOf(item)[0]!
  const { refundId } = plans.where({ loanId }).all[0]!
  const { historyId } = instalments.where({ refundId }).all.at(-1)!
  const { afterId } = surveys.where({ loanId }).all[0]!
  return { itemId: item.itemId!, loanId: loanId!, payId: payId!, refundId: refundId!, historyId: historyId!, afterId: afterId! }
}

/** The ids and a counter-guarantee of an applicant who can still change the application. */
function applicant() {
  // Sent back means still editable, so the methods that save or hand in an application cannot
  // refuse merely because of its state.
  const { item } = seeded('sentBack')
  const { subjectId } = subjectOf(item)
  return { itemId: item.itemId!, subjectId, counter: counterGuarantees.where({ subjectId }).all[0] }
}

// Whether strangers can complete tasks is tested for each step in workflow.test.ts.
describe.each(['游客', '村民'])('%s may not read or change other people\'s records, or act as staff', (stranger) => {
  it('in xyloanService', async () => {
    const { itemId, loanId } = borrower()
    const { subjectId, counter } = applicant()
    // The keys are method names and the values their requests. A new method of the service that
    // must be closed to strangers belongs in this object; the expected result below is derived
    // from it.
    const requests = {
      findXySubjectAssetList: { subjectId },
      saveXySubjectAsset: { subjectId, assetType: '房产' },
      findXySubjectManageList: { subjectId },
      saveXySubjectManage: { subjectId, manageType: '经营基础' },
      findXySubjectCounterGuaranteeList: { subjectId },
      deleteXySubjectCounterGuarantee: counter!.counterId,
      findXyItemFileList: { itemId },
      findXyItemLoanById: loanId,
      findXyItemLoanList: { itemId },
      findXyItemRefundByLoanId: loanId,
      addXyItemBank: { itemId: seeded('bankFirst').item.itemId },
      deleteXyItemBank: wishes.all[0]!.wishId,
    } satisfies Requests<typeof xyloanService>
    // Comparing all outcomes at once makes a failure list every method that let the stranger in,
    // not just the first.
    expect(await outcomes(as(stranger, XyloanPromiseClient), xyloanService, requests)).toEqual(allDenied(requests))
  })

  it('in xyloanExtraService', async () => {
    const { itemId, loanId, refundId, historyId, afterId } = borrower()
    // Both helpers return an itemId. The renamed one belongs to the editable application and is
    // used for saving, the other for reading.
    const { subjectId, counter, itemId: editableId } = applicant()
    // Requests that write carry plausible values. The prepayment of 1 capital and 0 interest, for
    // example, meets the rule that the sum must be above 0.
    const requests = {
      getItemBaseInfo: itemId,
      saveItemBaseInfo: { xyItem: { itemId: editableId, applySubject: '个人', applyAmount: '50000' }, xySubject: { subjectName: '王春生' } },
      getAddCredit: itemId,
      getLimitAssess: itemId,
      findSubjectAssetFileList: { subjectId },
      saveSubjectAsset: { listList: [{ xysubjectasset: { subjectId, assetType: '房产' } }] },
      findSubjectManageFileList: { subjectId },
      saveSubjectManageFileList: { listList: [{ xysubjectmanage: { subjectId, manageType: '经营基础' } }] },
      saveSubjectCounterGuaranteeList: { listList: [counter!] },
      findItemBankWishInfo: itemId,
      findXyItemAuditList: { itemId },
      getCommentResult: itemId,
      findXyItemLoanFileById: loanId,
      findXyItemRefundHistoryFileListById: refundId,
      findXyItemRefundHistoryFileById: historyId,
      uploadRefundProve: { historyId },
      savePrepayment: { refundId, totalRefundAmountNew: '1', refundCapital: '1', interest: '0' },
      findItemInfoDtoPage: {},
      findWishItem: {},
      findAfterSurvey: {},
      findAfterSurveyByLoanId: loanId,
      findAfterSurveyByAfterId: afterId,
      findLoanInfoByLoanId: loanId,
      findLoanInfoByAfterId: afterId,
      saveAfterSurvey: { survey: { loanId } },
    } satisfies Requests<typeof xyloanExtraService>
    expect(await outcomes(as(stranger, XyloanExtraPromiseClient), xyloanExtraService, requests)).toEqual(allDenied(requests))
  })

  it('in xyloanActivitiService', async () => {
    const { itemId, loanId, payId, afterId } = borrower()
    // The release methods get a loan that has been paid back, because userStartRemove also turns
    // down loans that are not settled.
    const repaidId = loansOf(seeded('repaid').item)[0]!.loanId
    // Each step uses an application seeded at that very step, so the task ids taken from
    // openTasksOf exist. For findUsersByRoleName, 'judge' is one of the two role names the method
    // accepts, which leaves the caller's role as the ground for refusal.
    const requests = {
      examineStart: applicant().itemId,
      getPayItemInfo: itemId,
      doPay: { pay: { itemId: seeded('pay').item.itemId } },
      getCheckItemInfo: payId,
      getConfirmInfo: { value: openTasksOf(seeded('confirm').item)[0]!.taskId },
      startDrawOn: { itemId, drawOnAmount: '10000' },
      findDrawInfoById: itemId,
      userStartRemove: { loanId: repaidId },
      findXyItemLoanByTaskId: { value: openTasksOf(seeded('bankUpload').item)[0]!.taskId },
      bankStartRemove: { loanId: repaidId },
      removeAudit: { protect: { loanId: repaidId, protectType: '00', protectDate: dayIn() }, audit: { result: 'agree' } },
      sendAfterSurvey: { surveyfiles: { survey: { loanId, suggestRiskLevel: '正常', surveyDate: dayIn() } } },
      deleteAfterSurvey: { surveyfiles: { survey: { afterId } } },
      findUsersByRoleName: { value: 'judge' },
      deployResource: {},
    } satisfies Requests<typeof xyloanActivitiService>
    expect(await outcomes(as(stranger, XyloanActivitiPromiseClient), xyloanActivitiService, requests)).toEqual(allDenied(requests))
  })
})
