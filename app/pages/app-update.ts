import { logError } from '@kit/log'
import { config } from '@packages/tavlo-core-app/config'

/** Offers the user a newer version of the app, if there is one, as soon as `mayAsk()` has resolved. With `showLatest`, a message also tells them if there is none. */
export async function appUpdate(showLatest = false, mayAsk?: () => unknown) {
  const update = await import('@kit/app-update').catch(logError)
  return update?.checkForUpdate({ baseUrl: config.baseUrl, appName: 'qelt_app', showLatest, mayAsk })
}
