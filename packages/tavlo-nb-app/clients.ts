import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import { nbAppPromiseClient } from '@proto/nbapp'

export let appPromiseClient: nbAppPromiseClient
/** Sends no token: for what anybody may read. */
export let appPromiseClient2: nbAppPromiseClient

export function nbAppInstall(config: Configuration) {
  appPromiseClient = makeClient(config, 'nb', nbAppPromiseClient)
  appPromiseClient2 = makeClient({ ...config, nbBaseOpts: null, baseOpts: null }, 'nb', nbAppPromiseClient)
  return { appPromiseClient, appPromiseClient2 }
}
