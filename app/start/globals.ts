import type { App } from 'vue'
import { formatValue, objectEmpty, timestampToTime, tuominToIdcard, tuominToPhone } from '@kit/format'
import { config } from '@packages/tavlo-core-app/config'
import { addressGet, checkToken, tokenGet } from '@packages/tavlo-core-app/video-service'
import { hasPermission, hasRole, lacksPermission, lacksRole } from '@packages/tavlo-oauth-app/permission'
import * as loanFilters from '@packages/tavlo-xyloan-app/filters'
import { reactive } from 'vue'

/** The window, and the bars above a page, in the kit's pixels; set once the phone has told them. */
export const screenMetrics = reactive({ sHeight: 0, sWidth: 0, StatusBar: 0, CustomBar: 0 })

/** What every page's template uses without an import. */
const members = {
  $config: config,
  formatValue,
  objectEmpty,
  timestampToTime,
  tuominToIdcard,
  tuominToPhone,
  ...loanFilters,
  /** A date and time, or the date alone with the format "YYYY-MM-DD". */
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
