import { taskKey } from '@codes/xyloan'
import { usePage } from '@kit/pages'
import { ownIds } from '../../running-item'
import { status } from '../../sections'

/**
 * Tells the form for one section of a loan application, such as the vehicles, how it was opened: to be filled in,
 * edited or only viewed.
 */
export function useMode() {
  const { query } = usePage()
  const readonly = query.status === status.view
  // Reviewers from the applicant's village see masked identity numbers.
  const isMasked = readonly && (query.taskType === taskKey.infoAudit || query.taskType === taskKey.villageApproval)
  const isStored = readonly || query.status === status.edit
  return {
    readonly,
    isStored,
    /**
     * The ids of the application: from the page's query if staff have opened the form, otherwise those of the user's
     * own application.
     */
    findIds: async () => query.itemId ? { itemId: query.itemId, subjectId: query.subjectId ?? '' } : ownIds(),
    shownId: (number = '') => isMasked && number ? `${number.slice(0, 4)}****${number.slice(8).slice(-4)}` : number,
  }
}
