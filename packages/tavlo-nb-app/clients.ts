/*
 * Creates two clients of one service, with and without the configured options. Both are undefined
 * until `nbAppInstall` has run; importers then see them, because exports are live bindings.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { log } from '@kit/log'
import { makeClient } from '@packages/tavlo-core-app/config'
import { nbAppPromiseClient } from '@proto/nbapp/client'

export let appPromiseClient: nbAppPromiseClient
/** Sends no token, so it also works without a sign-in. */
export let appPromiseClient2: nbAppPromiseClient

export function nbAppInstall(config: Configuration) {
  log(config.nbBaseUrl || config.baseUrl)
  log(config.fileBaseUrl)
  appPromiseClient = makeClient(config, 'nb', nbAppPromiseClient)
  // Overrides the options in a copy, so `config` keeps its own.
  appPromiseClient2 = makeClient({ ...config, nbBaseOpts: null, baseOpts: null }, 'nb', nbAppPromiseClient)
  return { appPromiseClient, appPromiseClient2 }
}
