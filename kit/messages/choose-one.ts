import type { Choices } from '../forms/choices'
import ChoiceSheet from './ChoiceSheet.vue'
import { openOverlay } from './overlay'

/**
 * Lets the user tap one of a few choices in a sheet from below; undefined when he closes it.
 * With `prepare` the sheet stays after the tap until that has succeeded.
 */
export function chooseOne<Choice extends { name: string, icon?: string }>(choices: Choices<Choice>, title?: string, prepare?: () => Promise<unknown>) {
  return openOverlay<Choice>(ChoiceSheet, { choices, title, prepare })
}
