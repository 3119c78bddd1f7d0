import type { ClientOptions } from '@proto/runtime'

/** The app's configuration, filled at the start and read by the pages and the `install` function of each package. */
export interface Configuration {
  title: string
  baseUrl: string
  baseOpts: ClientOptions | null
  baseStreamOpts: ClientOptions | null
  baseCredentials: null
  oauthUrl: string
  oauthOpts: ClientOptions | null
  fileBaseUrl: string
  /** The URL of a stored file is this URL plus the file's id. */
  uploadFileBaseUrl: string
  nbBaseUrl: string
  yktBaseUrl: string
  policy: string
  agreement: string
  /** Values for one service, such as `dictBaseUrl`. If a service has no URL of its own, `makeClient` uses `baseUrl`. */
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

/**
 * Creates the client of a service from the values whose keys begin with `prefix`. For "dict", the URL is `dictBaseUrl`
 * or, if that is empty, `baseUrl`.
 */
export function makeClient<T>(from: Configuration, prefix: string, Client: ClientClass<T>): T {
  const keys = from as unknown as Record<string, unknown>
  const value = (key: string) => keys[`${prefix}Base${key}`] || keys[`base${key}`]
  return new Client(value('Url') as string, value('Credentials') as null, value('Opts') as ClientOptions | null)
}
