/*
 * Holds the two service clients as live bindings. They are undefined until `JyxcAppInstall` has
 * run, so it must come before the first request.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import { DictPromiseClient } from '@proto/dict/client'
import { XccsPromiseClient } from '@proto/xccs/client'

export let JyxcAppPromiseClient: XccsPromiseClient
export let dictClient: DictPromiseClient

export function JyxcAppInstall(config: Configuration) {
  JyxcAppPromiseClient = makeClient(config, 'dict', XccsPromiseClient)
  dictClient = makeClient(config, 'dict', DictPromiseClient)
  return { JyxcAppPromiseClient, dictClient }
}
