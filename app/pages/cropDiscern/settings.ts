import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  recognitionHost: '',
  recognitionAppCode: '',
  /** The back end of disease records and disease information. */
  diseaseHost: '',
  /** Where photos are uploaded; where that back end signs in, and with which record. */
  staticDomainURL: '',
  mediaLoginUrl: '',
  mediaLoginUser: {} as object,
})
