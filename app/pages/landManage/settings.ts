import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The address of the QWeather service, and its key. */
  weatherHost: '',
  weatherKey: '',
  /** The https address of the land map's web site. */
  landMapUrl: '',
})
