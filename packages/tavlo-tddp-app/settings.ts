import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** Name of the village whose usual rent the two forms quote. */
  referenceVillage: '',
})
