import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /**
   * The village named in the notice of the usual rent (UsualRent.vue), which is shown above the forms for offering and
   * for renting land.
   */
  referenceVillage: '',
})
