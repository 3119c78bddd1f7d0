/*
 * Vue plugin that hands the app's configuration to `clientInstall` when it is installed.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import type { App } from 'vue'
import { clientInstall } from './clients'

export default {
  version: '0.0.4',
  install(_app: App, config: Configuration) {
    clientInstall(config)
  },
}
