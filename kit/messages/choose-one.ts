import type { Choices } from '../forms/choices'
import ChoiceSheet from './ChoiceSheet.vue'
import { openOverlay } from './overlay'

/**
 * Shows a sheet with a few choices. Resolves to the one that the user picks, or to undefined if they close the sheet.
 * `prepare` is called when the user has picked one. The sheet closes only when `prepare` has succeeded.
 */
export function chooseOne<Choice extends { name: string, icon?: string }>(
  choices: Choices<Choice>,
  title?: string,
  prepare?: () => Promise<unknown>,
) {
  return openOverlay<Choice>(ChoiceSheet, { choices, title, prepare })
}
