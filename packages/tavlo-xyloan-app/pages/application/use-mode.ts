import { taskKey } from '@codes/xyloan'
import { usePage } from '@kit/pages'
import { ownIds } from '../../running-item'
import { status } from '../../sections'

/** Whether the form of a section was opened to fill it in, to edit it or only to view it. */
export function useMode() {
  const { query } = usePage()
  const readonly = query.status === status.view
  // Reviewers from the applicant's village see masked identity numbers.
  const isMasked = readonly && (query.taskType === taskKey.infoAudit || query.taskType === taskKey.villageApproval)
  const isStored = readonly || query.status === status.edit
  let opensEmpty = !isStored
  return {
    readonly,
    isStored,
    /** Loads what is stored for the section. A section that has not been filled in yet opens empty, and loads its data only on a reload. */
    async findStored<Stored>(find: () => Promise<Stored[]>) {
      const stored = opensEmpty ? [] : await find()
      opensEmpty = false
      return stored
    },
    /** The ids of the application: the one under review if a reviewer has opened the form, otherwise the user's own. */
    findIds: async () => query.itemId ? { itemId: query.itemId, subjectId: query.subjectId ?? '' } : ownIds(),
    shownId: (number = '') => isMasked && number ? `${number.slice(0, 4)}****${number.slice(-4)}` : number,
  }
}
