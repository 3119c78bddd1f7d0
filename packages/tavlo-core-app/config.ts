import type { ClientOptions } from '@proto/runtime'

/** The one configuration object: filled by the start-up, read by every installer and page. */
export interface Configuration {
  title: string
  baseUrl: string
  baseOpts: ClientOptions | null
  baseStreamOpts: ClientOptions | null
  baseCredentials: null
  oauthUrl: string
  oauthOpts: ClientOptions | null
  fileBaseUrl: string
  /** A stored file's address is this followed by its id. */
  uploadFileBaseUrl: string
  nbBaseUrl: string
  yktBaseUrl: string
  policy: string
  agreement: string
  /** Per-service keys such as `dictBaseUrl`, each falling back to its base key. */
  [key: `${string}Base${'Url' | 'Urls' | 'Opts' | 'Credentials' | 'StreamOpts'}`]: unknown
}

export const config: Configuration = {
  title: 'Qeltia',
  baseUrl: '',
  baseOpts: null,
  baseStreamOpts: null,
  baseCredentials: null,
  oauthUrl: '',
  oauthOpts: null,
  fileBaseUrl: '',
  uploadFileBaseUrl: '',
  nbBaseUrl: '',
  yktBaseUrl: '',
  policy: '',
  agreement: '',
}

type ClientClass<T> = new (baseUrl: string, credentials: null, options: ClientOptions | null) => T

/** Builds a client from the keys of one prefix, each falling back to the base key when absent or empty. */
export function makeClient<T>(from: Configuration, prefix: string, Client: ClientClass<T>): T {
  const keys = from as unknown as Record<string, unknown>
  const value = (key: string) => keys[`${prefix}Base${key}`] || keys[`base${key}`]
  return new Client(value('Url') as string, value('Credentials') as null, value('Opts') as ClientOptions | null)
}
