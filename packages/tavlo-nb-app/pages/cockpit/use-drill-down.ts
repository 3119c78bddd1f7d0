import type { Move } from './drill-down'
import { usePage } from '@kit/pages'
import { computed, reactive, shallowRef } from 'vue'
import { isVillage, moved, opening } from './drill-down'

export type DrillDown = ReturnType<typeof useDrillDown>

/** The position of a page that <DrillFrame> shows, with what its blocks ask for there. */
export function useDrillDown() {
  const position = shallowRef(opening(usePage().query))
  return reactive({
    position,
    move: (move: Move) => position.value = moved(position.value, move),
    /** For the totals and the chart. */
    scope: computed(() => {
      const { year, area, choices } = position.value
      return { year, area: area.areaCode, choices }
    }),
    /** For the table; a village has none. */
    tableScope: computed(() => {
      const { year, region, isCity, choices } = position.value
      return !isVillage(region) && { year, area: region.areaCode, isCity, choices }
    }),
  })
}
