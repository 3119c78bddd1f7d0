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
import { doOnce } from '../../do-once'
import { holdsEntry, toEntry, toRecord } from '../../fields'
import { asNewFiles, isOwn } from '../staff/decision'
import { reviewFields, surveyFields } from './survey-fields'

async function findAll(loanId: string) {
  return (await xyloanExtraClient.findAfterSurveyByLoanId(StringValue.of(loanId))).toObject().resultsList
}
async function findOne(afterId: string) {
  return (await xyloanExtraClient.findAfterSurveyByAfterId(StringValue.of(afterId))).toObject()
}

type Findings = Pick<Entry, 'values' | 'files'>

const isReported = (survey?: { afterState?: string }) => !!survey?.afterState && survey.afterState !== afterState.draft
/** Stops if the survey has already been reported: saving it could turn it into a draft again. */
const keepReported = (survey?: object) => isReported(survey) && stop('该调查已上报')

/** Whether a stored survey equals the one that was sent, with the same pictures. */
function isStoredAs(sent: Findings, { survey, files }: XyItemAfterSurveyFiles.AsObject) {
  const stored = files?.listList ?? []
  return !!survey && stored.length === sent.files.length && holdsEntry(surveyFields, sent, survey, stored)
}

/**
 * Loads the survey (保后调查) whose id is in the page's query, or starts a new one if there is no id. Returns it with the
 * functions that save, report and review it.
 */
export function useSurvey() {
  const { afterId = '', loanId = '', itemId = '', afterSurveyNum, taskId } = usePage().query
  const ownName = useUserStore().user?.realName

  /** For a new survey: its number, and the ids of the surveys that existed when the page was opened. */
  let initial: { surveytype: number, earlier: (string | undefined)[] } | undefined

  const survey = useEdited(async () => {
    const [head, reply, others] = await Promise.all([
      loanId
        ? xyloanExtraClient.findLoanInfoByLoanId(StringValue.of(loanId))
        : xyloanExtraClient.findLoanInfoByAfterId(StringValue.of(afterId)),
      afterId ? findOne(afterId) : undefined,
      afterId || initial ? [] : findAll(loanId),
    ])
    const loan = head.toObject()
    const { survey: stored, files } = reply ?? {}
    // If the reply does not contain the survey, show no form: saving a blank one would overwrite the stored survey.
    if (afterId && !stored)
      return
    // A new survey gets the next number. `afterSurveyNum` from the previous page may be stale, and
    // `loan.afterSurveyNum` may be too low after a survey was deleted, so use the larger of the two.
    initial ??= {
      surveytype: Math.max(Number(afterSurveyNum) || 0, loan.afterSurveyNum) + 1,
      earlier: others.map(({ afterId }) => afterId?.value),
    }
    return {
      loan,
      ids: { loanId: stored?.loanId?.value || loanId, itemId: stored?.itemId?.value || itemId },
      surveytype: stored?.surveytype ?? initial.surveytype,
      findings: toEntry(surveyFields, stored ?? { surveyUsername: ownName }, { value: afterId }, files),
      review: toEntry(reviewFields, { ...stored, reviewUsername: ownName, reviewresult: '' }),
    }
  })
  type Survey = Omit<NonNullable<typeof survey.data>, 'loan'>

  function toRequest({ ids, surveytype, findings, review }: Survey, more: object = {}) {
    return XyItemAfterSurveyFiles.from({
      survey: {
        ...toRecord(surveyFields, findings.values, findings.stored),
        ...toRecord(reviewFields, review.values, review.stored),
        ...ids,
        afterId,
        surveytype,
        ...more,
      },
      files: asNewFiles(findings.files),
    })
  }
  /** The request that saves or reports a survey. The reviewer and the result stay empty until the review. */
  const toDraft = (survey: Survey, known?: object) =>
    toRequest(survey, { reviewUsername: '', reviewresult: '', ...known })

  const save = (draft: XyItemAfterSurveyFiles) => xyloanExtraClient.saveAfterSurvey(draft)
  const report = (surveyfiles: XyItemAfterSurveyFiles) =>
    xyloanActivitiClient.sendAfterSurvey(AfterSurveyTask.from({ surveyfiles }))

  /**
   * Finds a new survey after a lost reply. `findAll` may leave out the findings, so `findOne` loads each survey that
   * was added since the page was opened.
   */
  async function findNew({ ids, earlier, findings, isReport }: ReturnType<typeof toForm>) {
    const rows = (await findAll(ids.loanId)).filter(row =>
      !earlier.includes(row.afterId?.value) && (!isReport || isReported(row)),
    )
    const found = await Promise.all(
      rows.map(async row => isStoredAs(findings, await findOne(row.afterId!.value)) ? [row] : []),
    )
    return found.flat()
  }
  const toForm = (isReport: boolean) => ({ ...survey.data!, loan: undefined, earlier: initial!.earlier, isReport })
  /**
   * Stores a new survey, for both "保存" and "上报". If the reply to "保存" is lost and the user then taps "上报", the stored
   * survey is reported, and no second one is added.
   */
  const storeOnce = createOnce(findNew, () => new Empty())
  const add = (isReport: boolean) => storeOnce(toForm(isReport), (form, known) => {
    keepReported(known)
    const draft = toDraft(form, known && { afterId: known.afterId, surveytype: known.surveytype })
    return isReport ? report(draft) : save(draft)
  })
  const reportOnce = doOnce(async (findings: Findings) => {
    const stored = await findOne(afterId)
    return isReported(stored.survey) && isStoredAs(findings, stored) ? [true] : []
  })
  const reviewOnce = doOnce(async (values: Values, since) => {
    const { survey: stored } = await findOne(afterId)
    const isOwnReview = isOwn(since, stored?.reviewInputDate, stored?.reviewUsername, stored?.reviewUserId)
    return isOwnReview && holdsEntry(reviewFields, { values, files: [] }, stored) ? [true] : []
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
      // `reportOnce` recognises a retry by these values. Leave out the ids of the pictures, because they change when a
      // picture is stored.
      const pictures = files.map(({ fileCategory, fileUrl, fileName }) => ({ fileCategory, fileUrl, fileName }))
      return afterId ? reportOnce({ values, files: pictures }, () => report(toDraft(survey.data!))) : add(true)
    },
    review: () => reviewOnce(survey.data!.review.values, () => {
      const request = AfterSurveyTask.from({ taskId, surveyfiles: toRequest(survey.data!) })
      return xyloanActivitiClient.approveAfterSurvey(request)
    }),
  }
}
