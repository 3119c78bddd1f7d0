import type { Configuration } from '@packages/tavlo-core-app/config'
import { log } from '@kit/log'
import { makeClient } from '@packages/tavlo-core-app/config'
import { YktAppPromiseClient } from '@proto/yktapp/client'

export let yktAppPromiseClient: YktAppPromiseClient

/** The service has a URL of its own, `yktBaseUrl`, but the options of the dictionary service. */
export function yktAppInstall(config: Configuration) {
  const dictBaseUrl = config.yktBaseUrl || config.baseUrl
  log(dictBaseUrl)
  log(config.fileBaseUrl)
  yktAppPromiseClient = makeClient({ ...config, dictBaseUrl }, 'dict', YktAppPromiseClient)
  return { yktAppPromiseClient }
}
