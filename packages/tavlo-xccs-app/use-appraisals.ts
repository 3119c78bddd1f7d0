import type { XccsAppraiseDto } from '@proto/xccs'
import { useLoaded } from '@kit/data'
import { computed, reactive, ref } from 'vue'
import { timeOf } from './find-sent'

export type Appraisal = XccsAppraiseDto.AsObject

const isGood = ({ appraiseStar }: Appraisal) => appraiseStar > 3

/** Loads appraisals to filter and sort. `tags` are options for `<Chips v-model="filter">`, `shown` is the result. */
export function useAppraisals(fetch: () => Promise<Appraisal[]>) {
  const loaded = useLoaded(fetch, { beside: true })
  const tag = ref('all')
  /** 1: newest first, -1: oldest first, 0: unsorted. */
  const order = ref(0)
  let nextOrder = 1
  /** Counts the taps on tags. It is the `key` of the list, so that each tap shows the list from its start again. */
  const starts = ref(0)
  const filter = computed({
    get: () => tag.value,
    set(chosen) {
      tag.value = chosen
      order.value = 0
      starts.value++
    },
  })

  const byTag = computed((): Record<string, Appraisal[]> & Record<'good' | 'poor', Appraisal[]> => {
    const all = loaded.data ?? []
    return { all, good: all.filter(isGood), poor: all.filter(row => !isGood(row)) }
  })
  const tags = computed(() => [
    { value: 'all', label: '全部' },
    { value: 'good', label: `好评(${byTag.value.good.length})` },
    { value: 'poor', label: `中/差评(${byTag.value.poor.length})` },
  ])
  const shown = computed(() =>
    [...byTag.value[filter.value]!].sort((a, b) => order.value * (timeOf(b.createTime) - timeOf(a.createTime))),
  )

  function sortByTime() {
    order.value = nextOrder
    nextOrder = -nextOrder
  }
  const sortAsSent = () => order.value = 0

  return reactive({ loaded, byTag, filter, starts, order, tags, shown, sortByTime, sortAsSent })
}
