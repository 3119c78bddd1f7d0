import type { RecordPage } from '@kit/data'
import { usePagedList } from '@kit/data'
import { toast } from '@kit/messages'
import { usePage } from '@kit/pages'
import { shallowRef, watch } from 'vue'

/** An empty filter. Its amounts are in 万元. */
export const noFilter = { subjectName: '', minAmount: '', maxAmount: '', loanStart: '', loanEnd: '' }
export type Filter = typeof noFilter

/** A paged list with a <FilterPanel>. All pages use the last search's filter, even if the panel has changed since. */
export function useFilteredList<Row, Reply>(
  fetch: (paging: { curPage: number, pageSize: number }, filter: Filter) => Promise<Reply & RecordPage<Row>>,
  onReply?: (reply: Reply) => unknown,
) {
  const { shown } = usePage()
  const filter = shallowRef(noFilter)

  const list = usePagedList<Row>(async (curPage) => {
    const asked = filter.value
    const reply = await fetch({ curPage, pageSize: 10 }, asked)
    if (asked === filter.value)
      onReply?.(reply)
    return reply
  })
  watch(() => list.state === 'failed', isFailed => isFailed && shown.value && toast('查询失败', { kind: 'error' }))

  /** Reloads the list with this filter. Returns false if that fails. */
  async function search(values: Filter) {
    filter.value = { ...values }
    await list.reload()
    return list.state !== 'failed'
  }

  return { list, search }
}
