/*
 * Vue plugin whose install step only hands the app configuration to `yktAppInstall`.
 */
import type { Configuration } from '@packages/tavlo-core-app/config'
import type { App } from 'vue'
import { yktAppInstall } from './clients'

export default {
  version: '0.1.0',
  install(_app: App, config: Configuration) {
    yktAppInstall(config)
  },
}
