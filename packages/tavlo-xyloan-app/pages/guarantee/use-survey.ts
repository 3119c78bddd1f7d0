import type { Entry, Values } from '../../fields'
import { afterState } from '@codes/xyloan'
import { createOnce, resendIfLost, stop, useEdited } from '@kit/data'
import { usePage } from '@kit/pages'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StringValue } from '@proto/types'
import { Empty } from '@proto/xyloan/application'
import { XyItemAfterSurveyFiles } from '@proto/xyloan/post-guarantee-survey'
import { AfterSurveyTask } from '@proto/xyloan/workflow'
import { xyloanActivitiClient, xyloanExtraClient } from '../../clients'
import { doneOnce } from '../../done-once'
import { holdsEntry, toEntry, toRecord } from '../../fields'
import { asNewFiles, isOwn } from '../staff/decision'
import { reviewFields, surveyFields } from './survey-fields'

const findAll = async (loanId: string) => (await xyloanExtraClient.findAfterSurveyByLoanId(StringValue.of(loanId))).toObject().resultsList
const findOne = async (afterId: string) => (await xyloanExtraClient.findAfterSurveyByAfterId(StringValue.of(afterId))).toObject()

type Findings = Pick<Entry, 'values' | 'files'>

const isReported = (survey?: { afterState?: string }) => !!survey?.afterState && survey.afterState !== afterState.draft
/** Saved once more, it might be a draft again. */
const keepReported = (survey?: object) => isReported(survey) && stop('该调查已上报')

/** Whether this survey says just what was sent, with the same pictures. */
function holds(sent: Findings, { survey, files }: XyItemAfterSurveyFiles.AsObject) {
  const stored = files?.listList ?? []
  return !!survey && stored.length === sent.files.length && holdsEntry(surveyFields, sent, survey, stored)
}

/** The survey that the page's query names, or a new one, with its drawdown and its two forms. */
export function useSurvey() {
  const { afterId = '', loanId = '', itemId = '', afterSurveyNum, taskId } = usePage().query
  const ownName = useUserStore().user?.realName

  /** Of a new survey, as it was first: its number, and the surveys that were there before it. */
  let first: { surveytype: number, earlier: (string | undefined)[] } | undefined

  const survey = useEdited(async () => {
    const [head, reply, others] = await Promise.all([
      loanId ? xyloanExtraClient.findLoanInfoByLoanId(StringValue.of(loanId)) : xyloanExtraClient.findLoanInfoByAfterId(StringValue.of(afterId)),
      afterId ? findOne(afterId) : undefined,
      afterId || first ? [] : findAll(loanId),
    ])
    const loan = head.toObject()
    const { survey: stored, files } = reply ?? {}
    // A blank form would be saved over the survey.
    if (afterId && !stored)
      return
    // The opener's count may be from before the latest survey.
    first ??= { surveytype: Math.max(Number(afterSurveyNum) || 0, loan.afterSurveyNum) + 1, earlier: others.map(({ afterId }) => afterId?.value) }
    return {
      loan,
      ids: { loanId: stored?.loanId?.value || loanId, itemId: stored?.itemId?.value || itemId },
      surveytype: stored?.surveytype ?? first.surveytype,
      findings: toEntry(surveyFields, stored ?? { surveyUsername: ownName }, { value: afterId }, files),
      review: toEntry(reviewFields, { ...stored, reviewUsername: ownName, reviewresult: '' }),
    }
  })
  type Survey = Omit<NonNullable<typeof survey.data>, 'loan'>

  function toRequest({ ids, surveytype, findings, review }: Survey, more: object = {}) {
    return XyItemAfterSurveyFiles.from({
      survey: { ...toRecord(surveyFields, findings.values, findings.stored), ...toRecord(reviewFields, review.values, review.stored), ...ids, afterId, surveytype, ...more },
      files: asNewFiles(findings.files),
    })
  }
  /** Only a review names its reviewer and its result. */
  const toDraft = (survey: Survey, known?: object) => toRequest(survey, { reviewUsername: '', reviewresult: '', ...known })

  const save = (draft: XyItemAfterSurveyFiles) => xyloanExtraClient.saveAfterSurvey(draft)
  const report = (surveyfiles: XyItemAfterSurveyFiles) => xyloanActivitiClient.sendAfterSurvey(AfterSurveyTask.from({ surveyfiles }))

  /** The list need not tell the findings. */
  async function findNew({ ids, earlier, findings, isReport }: ReturnType<typeof typed>) {
    const rows = (await findAll(ids.loanId)).filter(row => !earlier.includes(row.afterId?.value) && (!isReport || isReported(row)))
    const found = await Promise.all(rows.map(async row => holds(findings, await findOne(row.afterId!.value)) ? [row] : []))
    return found.flat()
  }
  const typed = (isReport: boolean) => ({ ...survey.data!, loan: undefined, earlier: first!.earlier, isReport })
  /** Both buttons add the same survey: each looks for what the other has stored. */
  const storeOnce = createOnce(findNew, () => new Empty())
  const add = (isReport: boolean) => storeOnce(typed(isReport), (form, known) => {
    keepReported(known)
    const draft = toDraft(form, known && { afterId: known.afterId, surveytype: known.surveytype })
    return isReport ? report(draft) : save(draft)
  })
  const reportOnce = doneOnce(async (findings: Findings) => {
    const stored = await findOne(afterId)
    return isReported(stored.survey) && holds(findings, stored) ? [true] : []
  })
  const reviewOnce = doneOnce(async (values: Values, since) => {
    const { survey: stored } = await findOne(afterId)
    const isHis = isOwn(since, stored?.reviewInputDate, stored?.reviewUsername, stored?.reviewUserId)
    return isHis && holdsEntry(reviewFields, { values, files: [] }, stored) ? [true] : []
  })

  return {
    survey,
    save() {
      if (!afterId)
        return add(false)
      keepReported(survey.data!.findings.stored)
      return resendIfLost(save(toDraft(survey.data!)))
    },
    report() {
      const { values, files } = survey.data!.findings
      // Their ids are the services'.
      const pictures = files.map(({ fileCategory, fileUrl, fileName }) => ({ fileCategory, fileUrl, fileName }))
      return afterId ? reportOnce({ values, files: pictures }, () => report(toDraft(survey.data!))) : add(true)
    },
    review: () => reviewOnce(survey.data!.review.values, () => xyloanActivitiClient.approveAfterSurvey(AfterSurveyTask.from({ taskId, surveyfiles: toRequest(survey.data!) }))),
  }
}
