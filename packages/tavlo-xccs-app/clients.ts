import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import { DictPromiseClient } from '@proto/dict'
import { XccsPromiseClient } from '@proto/xccs'

export let XccsAppPromiseClient: XccsPromiseClient
export let dictClient: DictPromiseClient

export function xccsAppInstall(config: Configuration) {
  XccsAppPromiseClient = makeClient(config, 'dict', XccsPromiseClient)
  return { XccsAppPromiseClient }
}

export function dictInstall(config: Configuration) {
  dictClient = makeClient(config, 'dict', DictPromiseClient)
  return { dictClient }
}
