import type { App } from 'vue'
import { formatValue, objectEmpty, timestampToTime, tuominToIdcard, tuominToPhone } from '@kit/format'
import { config } from '@packages/tavlo-core-app/config'
import { addressGet, checkToken, tokenGet } from '@packages/tavlo-core-app/video-service'
import { hasPermission, hasRole, lacksPermission, lacksRole } from '@packages/tavlo-oauth-app/permission'
import * as loanFilters from '@packages/tavlo-xyloan-app/filters'
import { reactive } from 'vue'

/**
 * The sizes of the window and of the bars above a page, in px. `CustomBar` is the height of the status bar and the
 * title bar together. All are 0 until they have been measured.
 */
export const screenMetrics = reactive({ sHeight: 0, sWidth: 0, StatusBar: 0, CustomBar: 0 })

/** Properties that every template can use without an import. */
const members = {
  $config: config,
  formatValue,
  objectEmpty,
  timestampToTime,
  tuominToIdcard,
  tuominToPhone,
  ...loanFilters,
  /** Returns "2021/10/01 08:30:00" or, with the format "YYYY-MM-DD", only "2021/10/01 ". */
  tampToTime: (value: number, format = 'YYYY-MM-DD HH:mm:ss') => timestampToTime(value, format),
  hasPermission,
  lacksPermission,
  hasRole,
  lacksRole,
  checkToken,
  tokenGet,
  addressGet,
}

type Members = typeof members & typeof screenMetrics
declare module 'vue' {
  interface ComponentCustomProperties extends Members {}
}

export const globals = {
  install(app: App) {
    const { globalProperties } = app.config
    Object.assign(globalProperties, members)
    for (const name of Object.keys(screenMetrics) as (keyof typeof screenMetrics)[])
      Object.defineProperty(globalProperties, name, { get: () => screenMetrics[name], enumerable: true })
  },
}
