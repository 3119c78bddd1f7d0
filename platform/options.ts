import { buildNumber, version } from '../package.json'

/** How this run of the platform behaves. Tests change it as they go. */
export const options = {
  /** Milliseconds since 1970. */
  clock: () => Date.now(),
  /** Seconds. The app renews a token that has less than 300 left. */
  tokenLifetime: 7200,
  /** Milliseconds before each answer. */
  latency: 0,
  /** Whether what lies at this path is out of reach, as behind a gateway that answers 503. */
  isDown: (_path: string) => false,
  /** The credential that the app brings for sign-in calls. */
  clientId: 'qelt-app',
  clientSecret: 'development',
  /** What the update check offers; the app updates itself when its own is another. */
  appVersion: `${version}.${buildNumber}`,
  /** Laid over the app's settings, as an operator's own. */
  settings: {} as Record<string, unknown>,
  log: (line: string) => console.log(line),
}

export type Options = typeof options
