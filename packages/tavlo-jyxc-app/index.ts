/*
 * Vue plugin that passes one configuration to two installers, `nbAppInstall` and then
 * `JyxcAppInstall`, which creates this package's clients.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import type { App } from 'vue'
import { nbAppInstall } from '@packages/tavlo-nb-app/clients'
import { JyxcAppInstall } from './clients'

export default {
  version: '0.1.0',
  install(_app: App, config: Configuration) {
    nbAppInstall(config)
    JyxcAppInstall(config)
  },
}
