import { logError } from '@kit/log'
import { config } from '@packages/tavlo-core-app/config'

/**
 * On Android, offers to install a newer version of the app, as soon as `mayAsk()` has resolved. With `showLatest`, the
 * user is told on every device whether there is a newer version.
 */
export async function appUpdate(showLatest = false, mayAsk?: () => unknown) {
  const update = await import('@kit/app-update').catch(logError)
  return update?.checkForUpdate({ baseUrl: config.baseUrl, appName: 'qelt_app', showLatest, mayAsk })
}
