import type { Move } from './drill-down'
import { usePage } from '@kit/pages'
import { computed, reactive, shallowRef } from 'vue'
import { isVillage, moved, opening } from './drill-down'

export type DrillDown = ReturnType<typeof useDrillDown>

/**
 * The state of a statistics page on which the user goes from an area down to its farmers (<DrillFrame>), and the
 * parameters of the page's requests.
 */
export function useDrillDown() {
  const position = shallowRef(opening(usePage().query))
  return reactive({
    position,
    move: (move: Move) => position.value = moved(position.value, move),
    /** The parameters of the requests for the totals and the chart. */
    scope: computed(() => {
      const { year, area, choiceCount } = position.value
      return { year, area: area.areaCode, choiceCount }
    }),
    /** The parameters of the request for the table. False for a village: the page then shows a list of farmers. */
    tableScope: computed(() => {
      const { year, region, isCity, choiceCount } = position.value
      return !isVillage(region) && { year, area: region.areaCode, isCity, choiceCount }
    }),
  })
}
