import type { Configuration } from '@packages/tavlo-core-app/config'
import type { App } from 'vue'
import { appInstall } from '@packages/tavlo-core-app/clients'
import { JyxcAppInstall } from '@packages/tavlo-jyxc-app/clients'
import { nbAppInstall } from '@packages/tavlo-nb-app/clients'
import { xyloanInstall } from '@packages/tavlo-xyloan-app/clients'
import { yktAppInstall } from '@packages/tavlo-ykt-app/clients'

/**
 * `appInstall` creates the service clients for the pages in `app`. The other four calls only repeat what the plugins of
 * the feature packages do.
 */
export default {
  version: '0.1.0',
  install(_app: App, config: Configuration) {
    appInstall(config)
    nbAppInstall(config)
    yktAppInstall(config)
    JyxcAppInstall(config)
    xyloanInstall(config)
  },
}
