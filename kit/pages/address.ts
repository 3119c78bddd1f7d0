/** Values for a page; one that is undefined or null is left out. */
export type Query = Record<string, string | number | boolean | null | undefined>

export interface Address {
  route: string
  /** Raw text, as the opener gave it. */
  query: Record<string, string>
  /** Route and query as they stand in the browser's address. */
  url: string
}

/** These reach the page but not the address, which the browser keeps in its history: a reload loses them. */
const privateKeys = ['IDNum', 'idCard', 'oldphone', 'keyword']

/** The address that a page names: the route with or without a leading "/", or relative to the folder of `from`. */
export function resolveAddress(to: string, query: Query = {}, from = '/'): Address {
  const [path, text] = split(to, '?')
  return address(resolveRoute(path, from), { ...Object.fromEntries(pairs(text)), ...query })
}

/**
 * Marks a link that has no page, yet or for good: opened, it says "功能开发中".
 * Any other route that names no page fails the lint.
 */
export const notBuilt = (route = '/notBuilt') => route

/** Reads back what `url` holds. */
export function parseUrl(url: string): Address {
  const [path, text] = split(url, '?')
  return address(resolveRoute(path, '/'), Object.fromEntries(new URLSearchParams(text)))
}

function address(route: string, values: Query): Address {
  const query = Object.fromEntries(Object.entries(values).flatMap(([key, value]) => value == null ? [] : [[key, String(value)]]))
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
