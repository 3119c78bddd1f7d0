import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The URL to which the profile page uploads a portrait. */
  portraitUploadUrl: '',
})
