import { logError } from '@kit/log'
import { config } from '@packages/tavlo-core-app/config'

/** Checks for a newer version of the app. If there is none, the user is told so only with `showLatest`. The update is offered once `mayAsk()` has resolved. */
export async function appUpdate(showLatest = false, mayAsk?: () => unknown) {
  const update = await import('@kit/app-update').catch(logError)
  return update?.checkForUpdate({ baseUrl: config.baseUrl, appName: 'qelt_app', showLatest, mayAsk })
}
