import { buildNumber, version } from '../package.json'

/** The options of the running platform. Tests may change them at any time. */
export const options = {
  /** The platform's current time in ms since 1970. */
  clock: () => Date.now(),
  /** How long a new token is valid, in seconds. The app renews a token that expires in less than 300 seconds. */
  tokenLifetime: 7200,
  /** The delay before each response, in ms. */
  latency: 0,
  /** Whether the service at this path is down. The response is then HTTP 503. */
  isDown: (_path: string) => false,
  /** The credentials of the app itself, which it sends to sign users in. */
  clientId: 'qelt-app',
  clientSecret: 'development',
  /** The latest version according to the update check. The app offers an update if its own version differs. */
  appVersion: `${version}.${buildNumber}`,
  /** Overrides the app's settings, as an operator would in settings.js. */
  settings: {} as Record<string, unknown>,
  log: (line: string) => console.log(line),
}

export type Options = typeof options
