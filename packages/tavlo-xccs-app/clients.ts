/*
 * Creates two clients in separate install functions: each stays undefined until its own function
 * has run, so installing one does not make the other usable.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { log } from '@kit/log'
import { makeClient } from '@packages/tavlo-core-app/config'
import { DictPromiseClient } from '@proto/dict/client'
import { XccsPromiseClient } from '@proto/xccs/client'

export let XccsAppPromiseClient: XccsPromiseClient
export let dictClient: DictPromiseClient

export function xccsAppInstall(config: Configuration) {
  // Logs baseUrl if dictBaseUrl is empty or missing.
  log(config.dictBaseUrl || config.baseUrl)
  log(config.fileBaseUrl)
  XccsAppPromiseClient = makeClient(config, 'dict', XccsPromiseClient)
  return { XccsAppPromiseClient }
}

export function dictInstall(config: Configuration) {
  log(config.dictBaseUrl || config.baseUrl)
  log(config.fileBaseUrl)
  dictClient = makeClient(config, 'dict', DictPromiseClient)
  log('服务', dictClient)
  return { dictClient }
}
