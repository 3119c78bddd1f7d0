import type { Move } from './drill-down'
import { usePage } from '@kit/pages'
import { computed, reactive, shallowRef } from 'vue'
import { isVillage, moved, opening } from './drill-down'

export type DrillDown = ReturnType<typeof useDrillDown>

/** The state of a page with <DrillFrame>, and the parameters of its requests. */
export function useDrillDown() {
  const position = shallowRef(opening(usePage().query))
  return reactive({
    position,
    move: (move: Move) => position.value = moved(position.value, move),
    /** The parameters for the totals and the chart. */
    scope: computed(() => {
      const { year, area, choices } = position.value
      return { year, area: area.areaCode, choices }
    }),
    /** The parameters for the table. False for a village, which has a list of farmers instead. */
    tableScope: computed(() => {
      const { year, region, isCity, choices } = position.value
      return !isVillage(region) && { year, area: region.areaCode, isCity, choices }
    }),
  })
}
