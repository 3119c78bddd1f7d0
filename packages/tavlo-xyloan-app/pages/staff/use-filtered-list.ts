import type { RecordPage } from '@kit/use-paged-list'
import { toast } from '@kit/feedback'
import { usePagedList } from '@kit/use-paged-list'
import { shallowRef } from 'vue'

/** Amounts are in 万元. */
export const noFilter = { subjectName: '', minAmount: '', maxAmount: '', loanStart: '', loanEnd: '' }
export type Filter = typeof noFilter

/** A list behind a <FilterPanel>. All its pages are of the filter that was last queried, whatever has been typed since. */
export function useFilteredList<Row, Reply>(fetch: (paging: { curPage: number, pageSize: number }, filter: Filter) => Promise<Reply & RecordPage<Row>>, onReply?: (reply: Reply) => unknown) {
  const filter = shallowRef(noFilter)

  const list = usePagedList<Row>(async (curPage) => {
    const asked = filter.value
    const reply = await fetch({ curPage, pageSize: 10 }, asked).catch((error) => {
      if (asked === filter.value)
        toast('查询失败', { kind: 'error' })
      throw error
    })
    if (asked === filter.value)
      onReply?.(reply)
    return reply
  })

  /** Starts again at the first page; false when that has failed. */
  async function search(values: Filter) {
    filter.value = { ...values }
    await list.reload()
    return list.state !== 'failed'
  }

  return { list, search }
}
