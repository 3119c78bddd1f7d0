import { afterState } from '@codes/xyloan'
import { again, storedOnce, useEdited } from '@kit/data'
import { usePage } from '@kit/pages'
import { isSame } from '@kit/records'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StringValue } from '@proto/types'
import { Empty } from '@proto/xyloan/application'
import { XyItemAfterSurveyFiles } from '@proto/xyloan/post-guarantee-survey'
import { AfterSurveyTask } from '@proto/xyloan/workflow'
import { xyloanActivitiClient, xyloanExtraClient } from '../../clients'
import { doneOnce } from '../../done-once'
import { toEntry, toRecord, toValues } from '../../fields'
import { asNewFiles } from '../staff/decision'
import { reviewFields, surveyFields } from './survey-fields'

/** The survey that the page's query names, or a new one, with its drawdown and its two forms. */
export function useSurvey() {
  const { afterId = '', loanId = '', itemId = '', afterSurveyNum } = usePage().query
  const ownName = useUserStore().user?.realName

  /** Of a new survey. It stays as it was first, for by it the one that was sent is found. */
  let number: number | undefined

  const survey = useEdited(async () => {
    const [head, reply] = await Promise.all([
      loanId ? xyloanExtraClient.findLoanInfoByLoanId(StringValue.of(loanId)) : xyloanExtraClient.findLoanInfoByAfterId(StringValue.of(afterId)),
      afterId ? xyloanExtraClient.findAfterSurveyByAfterId(StringValue.of(afterId)) : undefined,
    ])
    const loan = head.toObject()
    const { survey: stored, files } = reply?.toObject() ?? {}
    // A blank form would be saved over the survey.
    if (afterId && !stored)
      return
    return {
      loan,
      ids: { loanId: stored?.loanId?.value || loanId, itemId: stored?.itemId?.value || itemId },
      // The opener's count may be from before the latest survey.
      surveytype: stored?.surveytype ?? (number ??= Math.max(Number(afterSurveyNum) || 0, loan.afterSurveyNum) + 1),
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

  const findAll = async () => (await xyloanExtraClient.findAfterSurveyByLoanId(StringValue.of(survey.data!.ids.loanId))).toObject().resultsList

  /** The new survey that was sent has a number that none before it had. */
  async function findSent(sent: Survey, since: number) {
    const { surveytype, findings } = sent
    const row = (await findAll()).find(one => one.surveytype === surveytype && (one.surveyInputDate?.seconds || since) >= since)
    // The list need not tell its findings.
    const whole = row && (await xyloanExtraClient.findAfterSurveyByAfterId(StringValue.of(row.afterId?.value))).toObject().survey
    return whole && isSame(toValues(surveyFields, whole), findings.values) ? { afterId: row.afterId, surveytype, reported: row.afterState !== afterState.draft && sent } : undefined
  }
  const storeOnce = storedOnce(findSent)
  /** The drawdown counts its surveys, and so changes with this one. */
  const typed = () => ({ ...survey.data!, loan: undefined })
  const reportOnce = doneOnce(async () => (await findAll()).some(one => one.afterId?.value === afterId && one.afterState !== afterState.draft))

  const save = (draft: XyItemAfterSurveyFiles) => xyloanExtraClient.saveAfterSurvey(draft)
  const report = (surveyfiles: XyItemAfterSurveyFiles) => xyloanActivitiClient.sendAfterSurvey(AfterSurveyTask.from({ surveyfiles }))

  return {
    survey,
    toRequest,
    save: () => afterId ? again(save(toDraft(survey.data!))) : storeOnce(typed(), (form, known) => save(toDraft(form, known))),
    report() {
      const { findings } = survey.data!
      return afterId
        ? reportOnce([findings.values, findings.files.map(({ fileUrl }) => fileUrl)], () => report(toDraft(survey.data!)))
        : storeOnce(typed(), async (form, known) => isSame(known?.reported, form) ? new Empty() : report(toDraft(form, known)))
    },
  }
}
