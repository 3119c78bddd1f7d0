import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The name of the village whose usual rent is shown in both forms. */
  referenceVillage: '',
})
