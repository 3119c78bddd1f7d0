import { usePage } from '@kit/pages'
import { isSame } from '@kit/records'
import { again } from '@kit/replies'
import { storedOnce } from '@kit/stored-once'
import { useLoaded } from '@kit/use-loaded'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StringValue } from '@proto/types'
import { XyItemAfterSurveyFiles } from '@proto/xyloan/post-guarantee-survey'
import { xyloanExtraClient } from '../../clients'
import { toEntry, toRecord, toValues } from '../../fields'
import { asNewFiles } from '../staff/decision'
import { reviewFields, surveyFields } from './survey-fields'

/** The survey that the page's query names, or a new one, with its drawdown and its two forms. */
export function useSurvey() {
  const { afterId = '', loanId = '', itemId = '', afterSurveyNum } = usePage().query
  const ownName = useUserStore().user?.realName

  const survey = useLoaded(async () => {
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
      surveytype: stored?.surveytype ?? Math.max(Number(afterSurveyNum) || 0, loan.afterSurveyNum) + 1,
      findings: toEntry(surveyFields, stored ?? { surveyUsername: ownName }, { value: afterId }, files),
      review: toEntry(reviewFields, { ...stored, reviewUsername: ownName, reviewresult: '' }),
    }
  })
  type Survey = NonNullable<typeof survey.data>

  function toRequest(more: object = {}) {
    const { ids, surveytype, findings, review } = survey.data!
    return XyItemAfterSurveyFiles.from({
      survey: { ...toRecord(surveyFields, findings.values, findings.stored), ...toRecord(reviewFields, review.values, review.stored), ...ids, afterId, surveytype, ...more },
      files: asNewFiles(findings.files),
    })
  }

  /** The new survey that was sent has a number that none before it had. */
  async function findSent({ ids, surveytype, findings }: Survey, since: number) {
    const { resultsList } = (await xyloanExtraClient.findAfterSurveyByLoanId(StringValue.of(ids.loanId))).toObject()
    const row = resultsList.find(one => one.surveytype === surveytype && (one.surveyInputDate?.seconds || since) >= since)
    // The list need not tell its findings.
    const whole = row && (await xyloanExtraClient.findAfterSurveyByAfterId(StringValue.of(row.afterId?.value))).toObject().survey
    return whole && isSame(toValues(surveyFields, whole), findings.values) ? { afterId: row.afterId, surveytype } : undefined
  }
  const once = storedOnce(findSent)

  function store<Reply>(write: (request: XyItemAfterSurveyFiles) => Promise<Reply>) {
    // Only a review names its reviewer and its result.
    const send = (known?: object) => write(toRequest({ reviewUsername: '', reviewresult: '', ...known }))
    return afterId ? again(send()) : once(survey.data!, (_, known) => send(known))
  }

  return { survey, store, toRequest }
}
