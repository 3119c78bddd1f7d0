import type { App } from 'vue'
import { formatValue, objectEmpty, timestampToTime, tuominToIdcard, tuominToPhone } from '@kit/format'
import { config } from '@packages/tavlo-core-app/config'

/** What templates use without an import. */
const members = {
  $config: config,
  formatValue,
  objectEmpty,
  timestampToTime,
  tuominToIdcard,
  tuominToPhone,
  /** A date and time, or the date alone with the format "YYYY-MM-DD". */
  tampToTime: (value: number, format = 'YYYY-MM-DD HH:mm:ss') => timestampToTime(value, format),
}

type Members = typeof members
declare module 'vue' {
  interface ComponentCustomProperties extends Members {}
}

export const globals = {
  install(app: App) {
    Object.assign(app.config.globalProperties, members)
  },
}
