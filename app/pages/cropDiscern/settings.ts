import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  recognitionHost: '',
  recognitionAppCode: '',
  /** The back end that stores the results of the recognition and has information about diseases. */
  diseaseHost: '',
  /** The URL for uploading photos, and the URL and the account for signing in to the upload back end. */
  staticDomainURL: '',
  mediaLoginUrl: '',
  mediaLoginUser: {} as object,
})
