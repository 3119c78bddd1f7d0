/*
 * Creates the three loan clients from one configuration and keeps them as module-level exports.
 * They are undefined until `xyloanInstall` has run, so it must come before the first request.
 * Importing modules see the assigned clients, because ES module exports are live bindings.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import { XyloanActivitiPromiseClient, XyloanExtraPromiseClient, XyloanPromiseClient } from '@proto/xyloan/client'

export let xyloanClient: XyloanPromiseClient
export let xyloanExtraClient: XyloanExtraPromiseClient
export let xyloanActivitiClient: XyloanActivitiPromiseClient

export function xyloanInstall(config: Configuration) {
  xyloanClient = makeClient(config, 'dict', XyloanPromiseClient)
  xyloanExtraClient = makeClient(config, 'dict', XyloanExtraPromiseClient)
  xyloanActivitiClient = makeClient(config, 'dict', XyloanActivitiPromiseClient)
  return { xyloanClient, xyloanExtraClient, xyloanActivitiClient }
}
