import type { Entry } from '../../fields'
import { usePage } from '@kit/pages'
import { useLoaded } from '@kit/use-loaded'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StringValue } from '@proto/types'
import { XyItemAfterSurveyFiles } from '@proto/xyloan/post-guarantee-survey'
import { xyloanExtraClient } from '../../clients'
import { toEntry, toRecord } from '../../fields'
import { useEntryWrites } from '../../use-entry-writes'
import { asNewFiles } from '../staff/decision'
import { reviewFields, surveyFields } from './survey-fields'

/** The survey that the page's query names, or a new one, with its drawdown and its two forms. */
export function useSurvey() {
  const { afterId = '', loanId = '', itemId = '', afterSurveyNum } = usePage().query
  const ownName = useUserStore().user?.realName
  /** Filled once: the survey may load again below what the reviewer types. */
  let review: Entry | undefined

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
      stored,
      ids: { loanId: stored?.loanId?.value || loanId, itemId: stored?.itemId?.value || itemId },
      // The opener's count may be from before the latest survey.
      surveytype: stored?.surveytype ?? Math.max(Number(afterSurveyNum) || 0, loan.afterSurveyNum) + 1,
      findings: toEntry(surveyFields, stored ?? { surveyUsername: ownName }, { value: afterId }, files),
      review: review ??= toEntry(reviewFields, { ...stored, reviewUsername: ownName, reviewresult: '' }),
    }
  })

  /** Only a review names its reviewer and its result. */
  function toRequest({ isReview = false } = {}) {
    const { ids, surveytype, findings, review } = survey.data!
    const reviewed = { ...toRecord(reviewFields, review.values), ...!isReview && { reviewUsername: '', reviewresult: '' } }
    return XyItemAfterSurveyFiles.from({ survey: { ...toRecord(surveyFields, findings.values), ...reviewed, ...ids, afterId: findings.id, surveytype }, files: asNewFiles(findings.files) })
  }

  const writes = useEntryWrites(async () => {
    const { resultsList } = (await xyloanExtraClient.findAfterSurveyByLoanId(StringValue.of(survey.data!.ids.loanId))).toObject()
    // The list need not tell their findings.
    return Promise.all(resultsList.map(async ({ afterId }) => {
      const whole = await xyloanExtraClient.findAfterSurveyByAfterId(StringValue.of(afterId?.value))
      return toEntry(surveyFields, whole.toObject().survey, afterId)
    }))
  })

  /** A new survey is stored once, also where its first reply was lost. */
  const store = <Reply>(send: (request: XyItemAfterSurveyFiles) => Promise<Reply>) => writes.send([survey.data!.findings], () => send(toRequest()))

  return { survey, store, toRequest }
}
