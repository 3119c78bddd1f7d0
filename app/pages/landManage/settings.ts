import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The QWeather service, and its key. */
  weatherHost: '',
  weatherKey: '',
  /** The land map's web site, an https address. */
  landMapUrl: '',
})
