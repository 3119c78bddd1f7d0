import type { IncomingMessage } from 'node:http'
import { Buffer } from 'node:buffer'
import { Failure } from './failure'

export interface HttpCall {
  query: Record<string, string>
  /** The part of the path that matches the "*" of the route. */
  rest: string
  headers: IncomingMessage['headers']
  body: () => Promise<Buffer>
}

/** A response that is not JSON or has another status than 200. */
export class Content {
  constructor(readonly type: string, readonly body: Uint8Array | string, readonly status = 200) {}
}

type HttpHandler = (call: HttpCall) => object | Promise<object>

const routes = new Map<string, HttpHandler>()

/** Registers handlers for plain HTTP: `serveHttp({ 'GET /outside/weather/*': ({ query }) => ({ text: '晴' }) })`. */
export function serveHttp(handlers: Record<string, HttpHandler>) {
  for (const [route, handler] of Object.entries(handlers)) {
    if (routes.has(route))
      throw new Error(`${route} is served twice`)
    routes.set(route, handler)
  }
  return handlers
}

export function findRoute(method = 'GET', path: string) {
  for (const [route, handler] of routes) {
    const [verb, pattern] = route.split(' ') as [string, string]
    const isOpen = pattern.endsWith('*')
    const start = isOpen ? pattern.slice(0, -1) : pattern
    if (verb === method && (isOpen ? path.startsWith(start) : path === start))
      return { handler, rest: path.slice(start.length) }
  }
}

const LIMIT = 20 * 1024 * 1024

export async function readBody(request: IncomingMessage) {
  const parts: Buffer[] = []
  let size = 0
  for await (const part of request) {
    size += part.length
    if (size > LIMIT)
      throw new Failure(8, '文件过大')
    parts.push(part)
  }
  return Buffer.concat(parts)
}
