import type { Choices } from '../forms/choices'
import ChoiceSheet from './ChoiceSheet.vue'
import { openOverlay } from './overlay'

/**
 * Shows a sheet in which the user picks one of a few choices; undefined if they close it. With `prepare`, the sheet stays
 * open after the tap until `prepare` has succeeded.
 */
export function chooseOne<Choice extends { name: string, icon?: string }>(choices: Choices<Choice>, title?: string, prepare?: () => Promise<unknown>) {
  return openOverlay<Choice>(ChoiceSheet, { choices, title, prepare })
}
