import { options } from './options'

export interface Addresses {
  /** Where the app is served: "http://127.0.0.1:5173". */
  site: string
  /** Where its services are reached; the same, unless they are tried at an origin of their own. */
  api: string
  /** The site for sockets: "ws://127.0.0.1:5173". */
  sockets: string
  /** "/outside" under this machine's other name: web pages of others lie on a site of their own, as they do for a deployment. */
  otherSite: string
}

type Values = Record<string, unknown>

const givers: ((addresses: Addresses) => Values)[] = []
const scripts: string[] = []
const printers: ((site: string) => string)[] = []

/** Fills in settings of docs/settings.js for the app that runs with this platform. */
export function setSettings(values: Values | ((addresses: Addresses) => Values)) {
  givers.push(typeof values === 'function' ? values : () => values)
}

/** A script that runs in the browser after the settings and before the app. */
export function runBeforeApp(script: string) {
  scripts.push(script)
}

/** Lines that `npm start` prints below the accounts, such as the address of a page that no link reaches. */
export function printAtStart(lines: (site: string) => string) {
  printers.push(lines)
}

export const startLines = (site: string) => printers.map(lines => lines(site))

/** The settings for a browser that has reached the platform under this host. */
export function settingsFor(host: string, api = `http://${host}`): Values {
  const otherHost = host.replace(/^[^:]+/, name => name === 'localhost' ? '127.0.0.1' : 'localhost')
  const addresses = { site: `http://${host}`, api, sockets: `ws://${host}`, otherSite: `http://${otherHost}/outside` }
  return Object.assign({}, ...givers.map(give => give(addresses)), options.settings)
}

/** What follows the deployment's own settings.js. */
export const settingsScript = (host: string, api?: string) => [`Object.assign(window.qeltiaSettings, ${JSON.stringify(settingsFor(host, api))})`, ...scripts].join(';\n')
