/*
 * Holds the service clients that modules such as market.ts share. Each is undefined until
 * TddpAppInstall has run, so that must come before the first request.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import { DictPromiseClient } from '@proto/dict/client'
import { TddpPromiseClient } from '@proto/tddp/client'
import { ZaraPromiseClient } from '@proto/zara-older/client'

export let TddpAppPromiseClient: TddpPromiseClient
export let dictClient: DictPromiseClient
export let zaraPromiseClient: ZaraPromiseClient

/**
 * Importers see the new clients at once, because exports are live bindings.
 */
export function TddpAppInstall(config: Configuration) {
  TddpAppPromiseClient = makeClient(config, 'dict', TddpPromiseClient)
  dictClient = makeClient(config, 'dict', DictPromiseClient)
  zaraPromiseClient = makeClient(config, 'dict', ZaraPromiseClient)
  return { TddpAppPromiseClient, dictClient, zaraPromiseClient }
}
