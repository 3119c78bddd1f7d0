/*
 * Loads the people whom a user can name in a report, and picks the tag that shows what kind of
 * person each one is. `useReportPersons` turns its text parameter into the service's code for
 * `findReportPersons`.
 */
import type { TagText } from '@kit/look'
import type { YqPersonReportRelDto } from '@proto/plague'
import { reportedPerson, reportedPersonText, reportType } from '@codes/plague'
import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqPersonReportRelReq } from '@proto/plague'
import { rowsOf } from '../replies'

export type ReportPerson = YqPersonReportRelDto.AsObject

/**
 * The parameter hides the imported `reportType`, so the codes are not available inside this
 * function.
 */
export async function findReportPersons(reportType?: number) {
  const reply = await plaguePromiseClient.findYqPersonReportRelList(YqPersonReportRelReq.from({ reportType }))
  return rowsOf(reply.toObject())
}

/** The people whom the user can put in a report. `type`: "return" for a return to the village, "away" for leaving. */
export function useReportPersons(type?: string) {
  // Any value except "return", even undefined, loads the people for leaving.
  const persons = useLoaded(() => findReportPersons(type === 'return' ? reportType.return : reportType.leave))
  // Loads again when the page is shown, as the list may have changed in the meantime.
  onShow(persons.reload)
  return persons
}

/**
 * A type without a text gets no tag.
 */
export function personTag({ personType }: ReportPerson): TagText | undefined {
  const text = reportedPersonText[personType]
  return text ? { text, tone: personType === reportedPerson.villager ? 'good' : 'caution' } : undefined
}
