import ChoiceSheet from './ChoiceSheet.vue'
import { openOverlay } from './overlay'

/** Lets the user tap one of a few choices in a sheet from below; undefined when he closes it. */
export function chooseOne<Choice extends { name: string, icon?: string }>(choices: Choice[], title?: string) {
  return openOverlay<Choice>(ChoiceSheet, { choices, title })
}
