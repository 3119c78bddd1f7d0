/** Parameters for a page. Those that are undefined or null are not passed to it. */
export type Query = Record<string, string | number | boolean | null | undefined>

export interface Address {
  route: string
  /** The parameters as text, not URL-encoded. */
  query: Record<string, string>
  /** Route and query for the browser's address bar, without the `privateKeys`. */
  url: string
}

/** Parameters that are passed to the page but kept out of its URL, as URLs stay in the history. A reload loses them. */
const privateKeys = ['IDNum', 'idCard', 'oldphone', 'keyword']

/** Resolves a route with or without a leading "/", or relative to the folder of the route `from` ("./detail"). */
export function resolveAddress(to: string, query: Query = {}, from = '/'): Address {
  const [path, text] = split(to, '?')
  return address(resolveRoute(path, from), { ...Object.fromEntries(pairs(text)), ...query })
}

/**
 * Marks a link to a page that does not exist (yet): opening it shows "功能开发中" (in development). Lint reports any other
 * link to an unknown route.
 */
export const notBuilt = (route = '/notBuilt') => route

/** Restores an `Address` from its `url`, without the `privateKeys`. */
export function parseUrl(url: string): Address {
  const [path, text] = split(url, '?')
  return address(resolveRoute(path, '/'), Object.fromEntries(new URLSearchParams(text)))
}

function address(route: string, values: Query): Address {
  const query = Object.fromEntries(
    Object.entries(values).flatMap(([key, value]) => value == null ? [] : [[key, String(value)]]),
  )
  const text = new URLSearchParams(Object.entries(query).filter(([key]) => !privateKeys.includes(key))).toString()
  return { route, query, url: text ? `${route}?${text}` : route }
}

function resolveRoute(path: string, from: string) {
  const folder = /^\.\.?\//.test(path) ? from.split('/').slice(0, -1) : []
  const parts: string[] = []
  for (const part of [...folder, ...path.split('/')]) {
    if (part === '..')
      parts.pop()
    else if (part && part !== '.')
      parts.push(part)
  }
  return `/${parts.join('/')}`
}

function pairs(text: string) {
  return text.split('&').filter(Boolean).map(pair => split(pair, '='))
}

function split(text: string, mark: string): [string, string] {
  const at = text.indexOf(mark)
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at + 1)]
}
