import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** Where the profile page uploads a portrait. */
  portraitUploadUrl: '',
})
