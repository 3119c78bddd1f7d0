import { options } from './options'

export interface Addresses {
  /** The URL of the app: "http://127.0.0.1:5173". */
  site: string
  /** The URL of the services. The same as `site`, unless a test serves them at another origin. */
  api: string
  /** The URL for WebSockets: "ws://127.0.0.1:5173". */
  sockets: string
  /**
   * The URL of simulated external websites. As in reality, it has another origin than the app:
   * "http://localhost:5173/outside" if the app is at 127.0.0.1.
   */
  otherSite: string
}

type Values = Record<string, unknown>

const givers: ((addresses: Addresses) => Values)[] = []
const scripts: string[] = []
const printers: ((site: string) => string)[] = []

/** Overrides some settings of docs/settings.js when the app runs with this platform. */
export function setSettings(values: Values | ((addresses: Addresses) => Values)) {
  givers.push(typeof values === 'function' ? values : () => values)
}

/** Adds a script that the browser runs after the settings and before the app. */
export function runBeforeApp(script: string) {
  scripts.push(script)
}

/** Adds lines that `npm start` prints below the accounts, such as the address of a page without any link to it. */
export function printAtStart(lines: (site: string) => string) {
  printers.push(lines)
}

export const startLines = (site: string) => printers.map(lines => lines(site))

/**
 * Returns the settings that override those in docs/settings.js. Their URLs depend on the host at which the browser
 * has opened the app.
 */
export function settingsFor(host: string, api = `http://${host}`): Values {
  const otherHost = host.replace(/^[^:]+/, name => name === 'localhost' ? '127.0.0.1' : 'localhost')
  const addresses = { site: `http://${host}`, api, sockets: `ws://${host}`, otherSite: `http://${otherHost}/outside` }
  return Object.assign({}, ...givers.map(give => give(addresses)), options.settings)
}

/** The script that runs after docs/settings.js: it overrides settings, then runs the scripts of `runBeforeApp`. */
export function settingsScript(host: string, api?: string) {
  return [`Object.assign(window.qeltiaSettings, ${JSON.stringify(settingsFor(host, api))})`, ...scripts].join(';\n')
}
