import { taskKey } from '@codes/xyloan'
import { usePage } from '@kit/pages'
import { ownIds } from '../../running-item'
import { status } from '../../sections'

/** How a section's form was opened. */
export function useMode() {
  const { query } = usePage()
  const readonly = query.status === status.view
  // The village's own reviewers need not see their neighbours' identity numbers.
  const isMasked = readonly && (query.taskType === taskKey.infoAudit || query.taskType === taskKey.villageApproval)
  const isStored = readonly || query.status === status.edit
  let opensEmpty = !isStored
  return {
    readonly,
    isStored,
    /** What is stored for the section. One that is still to be filled in opens empty, and then follows the services like the others. */
    async findStored<Stored>(find: () => Promise<Stored[]>) {
      const stored = opensEmpty ? [] : await find()
      opensEmpty = false
      return stored
    },
    /** Of the application that it is about: the one under review from which it was opened, or else the user's own. */
    findIds: async () => query.itemId ? { itemId: query.itemId, subjectId: query.subjectId ?? '' } : ownIds(),
    shownId: (number = '') => isMasked && number ? `${number.slice(0, 4)}****${number.slice(-4)}` : number,
  }
}
