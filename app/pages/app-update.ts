import { logError } from '@kit/log'
import { config } from '@packages/tavlo-core-app/config'

/** Asks whether a newer app is out; says so when it is not only if the user asked. `mayAsk` ends when he can be offered it. */
export async function appUpdate(showLatest = false, mayAsk?: () => unknown) {
  const update = await import('@kit/app-update').catch(logError)
  return update?.checkForUpdate({ baseUrl: config.baseUrl, appName: 'qelt_app', showLatest, mayAsk })
}
