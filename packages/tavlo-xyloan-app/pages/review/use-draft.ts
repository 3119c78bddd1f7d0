import type { Entry, Row } from '../../fields'
import { onScopeDispose, reactive } from 'vue'
import { toEntry } from '../../fields'

const drafts = new Map<string, Entry>()

/** What a reviewer has filled in. Saving the counter-guarantees opens his task anew over its first page, and the form goes on where he was. */
export function useDraft(taskId: string, rows: Row[]) {
  if (!drafts.has(taskId)) {
    drafts.set(taskId, reactive(toEntry(rows)))
    onScopeDispose(() => drafts.delete(taskId))
  }
  return drafts.get(taskId)!
}
