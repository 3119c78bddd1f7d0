import type { Loaded } from '@kit/data'
import type { WorkMsgNoticeDto } from '@proto/message'
import { useLoaded } from '@kit/data'
import { findDictionary } from '@packages/tavlo-core-app/dictionary'
import { computed, watch } from 'vue'

/**
 * Returns which kind of meeting or activity a notice announces. If the notice contains only the code of the kind, the
 * name comes from the dictionary for the notice's type.
 */
export function useNoticeKind(notice: Loaded<WorkMsgNoticeDto.AsObject | undefined>) {
  const kinds = useLoaded(async () => {
    const { activeName, activeType, messageType } = notice.data ?? {}
    return activeType && messageType && !activeName ? findDictionary(messageType) : []
  }, { lasting: true })
  watch(() => notice.data, kinds.reload)

  return computed(() => {
    const { activeName, activeType = '' } = notice.data ?? {}
    return activeName || kinds.data?.find(({ value }) => value === activeType)?.label || activeType
  })
}
