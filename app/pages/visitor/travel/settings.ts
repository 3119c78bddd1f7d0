import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The id of the tourist site whose page shows the tickets for the small train. */
  smallTrainSiteId: '',
})
