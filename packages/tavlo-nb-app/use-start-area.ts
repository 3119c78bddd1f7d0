import type { Area } from './areas'
import { toast } from '@kit/messages'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { computed, ref, watch } from 'vue'
import { areaNameOf, province } from './areas'
import { useLive } from './use-live'

/**
 * `start`: the area that a page and its area picker show first. This is the given area, or else the province.
 * `area`: the area that the user has chosen, or `start` until they choose.
 */
export function useStartArea(given: () => Partial<Area>, year?: string) {
  const known = computed(() =>
    given().areaCode ? { areaCode: given().areaCode!, areaName: given().areaName } : province(),
  )
  const name = useLive(() => known.value.areaCode, code => areaNameOf(code, year), { lasting: true })
  watch(() => name.state, state => state === 'failed' && !known.value.areaName && toast('区域名称加载失败'))

  const start = computed<Area>(() => ({
    areaCode: known.value.areaCode,
    areaName: name.data || known.value.areaName || '所在区域',
  }))
  const picked = ref<Area>()
  return { start, area: computed({ get: () => picked.value ?? start.value, set: area => picked.value = area }) }
}

/** `useStartArea` with the signed-in user's area. */
export function useOwnArea(year?: string) {
  const own = areaCode()
  return useStartArea(() => ({ areaCode: own }), year)
}
