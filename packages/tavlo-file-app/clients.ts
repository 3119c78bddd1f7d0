/*
 * Creates the clients for uploading, downloading and verifying files and shares them as module
 * variables. They are undefined until `clientInstall` has run, so it must come before the first
 * call. Running it again replaces all four: importers see the new clients, while an object
 * returned earlier keeps the old ones.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import {
  FileBasicDownloadPromiseClient,
  FileBasicUploadPromiseClient,
  FileBasicVerifyPromiseClient,
} from '@proto/rpc/client'

export let fileBasicUploadPromiseClient: FileBasicUploadPromiseClient
export let fileBasicDownloadPromiseClient: FileBasicDownloadPromiseClient
export let fileBasicVerifyPromiseClient: FileBasicVerifyPromiseClient
export let fileBasicVerifyPromiseClients: FileBasicVerifyPromiseClient

export function clientInstall(config: Configuration) {
  // The captcha is fetched before the user signs in, so its clients send the app's credentials, not the user's token.
  const signInConfig = { ...config, fileBaseOpts: config.oauthOpts }
  fileBasicUploadPromiseClient = makeClient(config, 'file', FileBasicUploadPromiseClient)
  fileBasicDownloadPromiseClient = makeClient(config, 'file', FileBasicDownloadPromiseClient)
  fileBasicVerifyPromiseClient = makeClient(signInConfig, 'file', FileBasicVerifyPromiseClient)
  // Differs from the client above only in its base URL. `fileBaseUrl` must follow the spread, or
  // the copied value would override it.
  fileBasicVerifyPromiseClients = makeClient(
    { ...signInConfig, fileBaseUrl: config.fileBaseUrls as string },
    'file',
    FileBasicVerifyPromiseClient,
  )
  return {
    fileBasicUploadPromiseClient,
    fileBasicDownloadPromiseClient,
    fileBasicVerifyPromiseClient,
    fileBasicVerifyPromiseClients,
  }
}
