/*
 * Holds one shared client per service for other modules to import. The exports are empty until
 * `appInstall` has run; as imports are live bindings, modules loaded earlier see the clients from
 * then on. So read them when a request is made, as `findArticles` does, and never copy them while
 * a module loads.
 */
import type { Configuration } from './config'
import { BmfwPromiseClient } from '@proto/bmfw/client'
import { CmsPromiseClient } from '@proto/cms/client'
import { CollectivePromiseClient } from '@proto/collective/client'
import { DictPromiseClient } from '@proto/dict/client'
import { FlsPromiseClient } from '@proto/fls/client'
import { MessagePromiseClient } from '@proto/message/client'
import { PlaguePromiseClient } from '@proto/plague/client'
import { TravelPromiseClient } from '@proto/travel/client'
import { ZaraPromiseClient } from '@proto/zara/client'
import { makeClient } from './config'

/** The service clients for the pages in the folder `app`. `appInstall` creates them when the app starts. */
export let bmfwPromiseClient: BmfwPromiseClient
export let cmsPromiseClient: CmsPromiseClient
export let flsPromiseClient: FlsPromiseClient
export let noticePromiseClient: MessagePromiseClient
/**
 * Speaks to the `collective` service, in spite of its name.
 */
export let qeltPromiseClient: CollectivePromiseClient
export let dictClient: DictPromiseClient
export let travelPromiseClient: TravelPromiseClient
export let zaraPromiseClient: ZaraPromiseClient
export let plaguePromiseClient: PlaguePromiseClient

/** `'dict'` is the platform's own address, unless the configuration has a `dictBaseUrl`. */
export function appInstall(config: Configuration) {
  // The URL is read from `config` now, so that has to be filled in before: a later change of
  // `baseUrl` reaches no client until `appInstall` runs again.
  bmfwPromiseClient = makeClient(config, 'dict', BmfwPromiseClient)
  cmsPromiseClient = makeClient(config, 'dict', CmsPromiseClient)
  flsPromiseClient = makeClient(config, 'dict', FlsPromiseClient)
  noticePromiseClient = makeClient(config, 'dict', MessagePromiseClient)
  qeltPromiseClient = makeClient(config, 'dict', CollectivePromiseClient)
  dictClient = makeClient(config, 'dict', DictPromiseClient)
  travelPromiseClient = makeClient(config, 'dict', TravelPromiseClient)
  zaraPromiseClient = makeClient(config, 'dict', ZaraPromiseClient)
  plaguePromiseClient = makeClient(config, 'dict', PlaguePromiseClient)
  // The same instances as the exports; a second call replaces those, but not what an earlier
  // caller has kept.
  return {
    bmfwPromiseClient,
    cmsPromiseClient,
    flsPromiseClient,
    noticePromiseClient,
    qeltPromiseClient,
    dictClient,
    travelPromiseClient,
    zaraPromiseClient,
    plaguePromiseClient,
  }
}
