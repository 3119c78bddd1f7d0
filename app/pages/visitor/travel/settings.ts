import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The id of the site that sells tickets for the small train. */
  smallTrainSiteId: '',
})
