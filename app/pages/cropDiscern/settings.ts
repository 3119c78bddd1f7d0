import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  recognitionHost: '',
  recognitionAppCode: '',
  /** The back end that stores recognised diseases and information about them. */
  diseaseHost: '',
  /** The address for uploading photos, then the address and the account to sign in there. */
  staticDomainURL: '',
  mediaLoginUrl: '',
  mediaLoginUser: {} as object,
})
