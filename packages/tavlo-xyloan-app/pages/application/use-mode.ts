import { taskKey } from '@codes/xyloan'
import { usePage } from '@kit/pages'
import { status } from '../../sections'

/** How a section's form was opened. */
export function useMode() {
  const { query } = usePage()
  const readonly = query.status === status.view
  // The village's own reviewers need not see their neighbours' identity numbers.
  const isMasked = readonly && (query.taskType === taskKey.infoAudit || query.taskType === taskKey.villageApproval)
  return {
    readonly,
    isStored: readonly || query.status === status.edit,
    shownId: (number = '') => isMasked && number ? `${number.slice(0, 4)}****${number.slice(-4)}` : number,
  }
}
