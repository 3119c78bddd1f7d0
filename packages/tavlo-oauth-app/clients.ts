/*
 * Holds two service clients that other modules import as live bindings. Each is undefined until
 * its install function has run with the configuration, so read them when making a call, not while
 * modules load.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import { makeClient } from '@packages/tavlo-core-app/config'
import { OauthUserPromiseClient } from '@proto/oauth-user/client'
import { OauthPromiseClient } from '@proto/oauth/client'

export let oauthClient: OauthPromiseClient
export let oauthUserClient: OauthUserPromiseClient

export function oauthInstall(config: Configuration) {
  oauthClient = new OauthPromiseClient(config.oauthUrl, null, config.oauthOpts)
  return { oauthClient }
}

export function oauthUserInstall(config: Configuration) {
  oauthUserClient = makeClient(config, 'ucenter', OauthUserPromiseClient)
  return { oauthUserClient }
}
