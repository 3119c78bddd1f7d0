/*
 * Lets the guarantee company survey loans after the payout. A survey goes from draft to reported
 * to reviewed, and can be changed or deleted only as a draft. Saving a draft and reporting share
 * `store`, which checks the user and the loan, writes the surveyor's fields, replaces the files
 * and renumbers the surveys of the loan. Reporting also starts a workflow task, and completing
 * that task writes the reviewer's fields.
 */
import type { XyItemAfterSurveyFiles } from '@proto/xyloan/post-guarantee-survey'
import type { User } from '../users'
import type { Id, Loan } from './records'
import { afterState, riskLevels } from '@codes/xyloan'
import { xyloanActivitiService, xyloanExtraService } from '@proto/xyloan/service'
import { at } from '../clock'
import { allowIf, Failure } from '../failure'
import { serve } from '../serve'
import { pageOf } from '../table'
import { guaranteeRoles } from './access'
import { deleteFilesOf, filesOf, replaceFiles } from './files'
import { items, loans, surveys } from './records'
import { complete, key, start } from './workflow'

/** All surveys of paid-out loans (保后调查). Refuses users who do not belong to the guarantee company. */
function surveysFor(user: User) {
  allowIf(user.is(...guaranteeRoles))
  return surveys
}

/** All loans that have been paid out. Refuses users who do not belong to the guarantee company. */
function managedBy(user: User) {
  allowIf(user.is(...guaranteeRoles))
  return loans.where(loan => !!loan.loanState)
}

function managedLoan(user: User, loanId: Id) {
  const [loan] = managedBy(user).where({ loanId }).all
  if (!loan)
    throw new Failure(5, '该笔贷款不存在或尚未放款')
  return loan
}

/**
 * Returns a copy, so that the name of the applicant does not end up in the stored loan.
 */
const headOf = (loan: Loan) => ({ ...loan, subjectName: items.get(loan.itemId).subjectName })

function draftOf(user: User, afterId: Id) {
  const survey = surveysFor(user).get(afterId)
  if (survey.afterState !== afterState.draft)
    throw new Failure(9, '该调查已上报')
  return survey
}

/**
 * The number of a survey is its position among those of the loan. If the first of two is deleted,
 * the second becomes number 1 and the count 1. This has to run after each survey is added or
 * deleted.
 */
function renumber(loan: Loan) {
  const own = surveys.where({ loanId: loan.loanId }).all
  own.forEach((survey, index) => survey.surveytype = index + 1)
  loan.afterSurveyNum = own.length
}

/**
 * The texts of a survey that the surveyor fills in. `store` copies only these and two dates from the request, so that
 * the surveyor cannot set the reviewer's fields.
 */
const findings = [
  'suggestRiskLevel',
  'itemFundCondition',
  'entFinanceCondition',
  'entchange',
  'counterPledgeCondition',
  'itemMonitorResult',
  'itemMonitorUsername',
  'surveyUsername',
] as const

const dayOrNone = (day?: { seconds: number }) => day?.seconds ? day : undefined

function store(user: User, { survey: given, files }: XyItemAfterSurveyFiles.AsObject, state: string) {
  // With an id, the stored draft is changed and the loan is taken from it, so a request cannot
  // move a draft to another loan. Without an id, a new survey is added.
  const draft = given?.afterId?.value ? draftOf(user, given.afterId) : undefined
  const loan = managedLoan(user, (draft ?? given)?.loanId)
  const survey = draft ?? surveys.add({ loanId: loan.loanId, itemId: loan.itemId })
  // Overwrites the texts even where the request leaves them out, so a request has to contain the
  // whole survey.
  Object.assign(survey, Object.fromEntries(findings.map(name => [name, given![name]])), {
    surveyDate: dayOrNone(given!.surveyDate),
    reviewDate: dayOrNone(given!.reviewDate),
    surveyUserId: { value: user.userId },
    surveyInputDate: at(),
    afterState: state,
  })
  replaceFiles({ item: items.get(loan.itemId), id: survey.afterId, user }, files)
  renumber(loan)
  return survey
}

serve(xyloanExtraService, {
  findAfterSurvey: (req, { user }) => pageOf(managedBy(user).find(req, {
    subjectName: (loan, name) => headOf(loan).subjectName.includes(name.trim()),
    drawOnAmountMin: ['from', 'drawOnAmount'],
    drawOnAmountMax: ['to', 'drawOnAmount'],
    loanStartDateMin: ['from', 'loanStartDate'],
    loanStartDateMax: ['to', 'loanStartDate'],
  }, '-loanStartDate').map(headOf), req),

  findLoanInfoByLoanId: (loanId, { user }) => headOf(managedLoan(user, loanId)),
  findLoanInfoByAfterId: (afterId, { user }) => headOf(managedLoan(user, surveysFor(user).get(afterId).loanId)),
  findAfterSurveyByLoanId: (loanId, { user }) => surveysFor(user).where({ loanId }).page({}),
  findAfterSurveyByAfterId: (afterId, { user }) => ({ survey: surveysFor(user).get(afterId), files: filesOf(afterId) }),

  saveAfterSurvey(req, { user }) {
    store(user, req, afterState.draft)
    return {}
  },
})

serve(xyloanActivitiService, {
  sendAfterSurvey({ surveyfiles }, { user }) {
    // A draft may lack both values, a report may not. The check comes before `store`, so a refused
    // report changes nothing.
    if (!surveyfiles?.survey?.surveyDate?.seconds || !riskLevels.includes(surveyfiles.survey.suggestRiskLevel))
      throw new Failure(3, '请选择建议分类和调查日期')
    // `store` runs first, because the new task needs the stored survey. A draft named in the
    // request becomes the report itself, not a second survey.
    start(user, key.afterGuarantee, store(user, surveyfiles, afterState.reported))
    return {}
  },

  approveAfterSurvey({ taskId, surveyfiles }, { user }) {
    const given = surveyfiles?.survey
    // The id comes from the record that `complete` passes on, not from the request, so the
    // reviewer's values go to the survey of the completed task.
    return complete(user, { taskId, keys: [key.afterGuarantee], result: given?.reviewresult ?? '' }, ({ afterId }) => {
      const { reviewUsername, confirmRiskLevel, surveyreviewdate, reviewresult, reviewComment } = given!
      if (!riskLevels.includes(confirmRiskLevel))
        throw new Failure(3, '请确定风险等级')
      // The state becomes reviewed whatever the result is, so a rejected survey does not return to
      // the surveyor as a draft.
      Object.assign(surveys.get(afterId), { reviewUsername, confirmRiskLevel, reviewresult, reviewComment }, {
        surveyreviewdate: dayOrNone(surveyreviewdate),
        reviewUserId: { value: user.userId },
        reviewInputDate: at(),
        afterState: afterState.reviewed,
      })
    })
  },

  deleteAfterSurvey({ surveyfiles }, { user }) {
    // The loan's id is taken from the stored draft before it is deleted, because the numbering can
    // only be closed up afterwards.
    const { afterId, loanId } = draftOf(user, surveyfiles?.survey?.afterId)
    surveys.delete(afterId)
    deleteFilesOf(afterId)
    renumber(loans.get(loanId))
    return {}
  },
})
