/*
 * Creates the dictionary service's client. `dictInstall` must run before `useDictEntries` loads
 * anything, because `dictClient` is undefined until then.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import { DictPromiseClient } from '@proto/dict/client'

export let dictClient: DictPromiseClient

export function dictInstall(config: Configuration) {
  dictClient = makeClient(config, 'dict', DictPromiseClient)
  return { dictClient }
}
