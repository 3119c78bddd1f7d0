import { version } from '../package.json'

/** How this run of the platform behaves. Tests change it as they go. */
export const options = {
  /** Milliseconds since 1970. */
  clock: () => Date.now(),
  /** Seconds. The app renews a token that has less than 300 left. */
  tokenLifetime: 7200,
  /** Milliseconds before each answer. */
  latency: 0,
  /** The credential that the app brings for sign-in calls. */
  clientId: 'qelt-app',
  clientSecret: 'development',
  /** What the update check offers; the app updates itself when its own is another. */
  appVersion: `${version}.0`,
  log: (line: string) => console.log(line),
}

export type Options = typeof options
