import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The one site that sells tickets for the small train. */
  smallTrainSiteId: '',
})
