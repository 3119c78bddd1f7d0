import type { Method, Partly, PlainOf, Service } from '@proto/runtime'
import type { User } from './users'
import { onReset } from './reset'

export interface Call {
  /** The signed-in user who makes the call. Only set if the handler is served with the `access` "user". */
  user: User
}

/** What a handler returns: the reply (any field may be missing), or just the value if `value` is its only field. */
type Reply<Plain> = Partly<Plain>
  | (keyof Plain extends 'value' ? Plain extends { value: infer Value } ? Value : void : never)

type Answer<M extends Method> = Reply<PlainOf<M['reply']>>

type Handler<M extends Method> = (request: PlainOf<M['request']>, call: Call) => M['stream'] extends true
  ? Iterable<Answer<M>> | AsyncIterable<Answer<M>>
  : Answer<M> | Promise<Answer<M>>

export type Handlers<S extends Service> = { [Name in keyof S['methods']]?: Handler<S['methods'][Name]> }

/** The credentials that a call must send: a user's token, the app's own, or none. */
export type Access = 'user' | 'app' | 'anyone'

interface Served extends Method {
  handler: (request: any, call: Call) => any
  access: Access
}

const served = new Map<string, Served>()

/** Registers handlers for methods of a service. Several files may each serve some methods of the same service. */
export function serve<S extends Service>(service: S, handlers: Handlers<S>, access: Access = 'user') {
  for (const [name, handler] of Object.entries(handlers) as [string, Served['handler']][]) {
    const path = `/${service.name}/${name}`
    if (served.has(path))
      throw new Error(`${path} is served twice`)
    served.set(path, { ...service.methods[name]!, handler, access })
  }
  return handlers
}

/**
 * For tests: the last request of each method, the latest last, and handlers that replace the original ones. The keys
 * are paths such as "/tavlo.zara.Zara/findCountryFarmerPage".
 */
export const lastRequests = new Map<string, unknown>()
export const otherAnswers = new Map<string, Served['handler']>()

onReset(() => [lastRequests, otherAnswers].forEach(kept => kept.clear()))

/** A method's original handler, even if a test has replaced it. Seeds use it to create records through the services. */
export const ownMethod = (path: string) => served.get(path)

export function findServed(path: string): Served | undefined {
  const method = served.get(path)
  return method && {
    ...method,
    handler(request, call) {
      // Copied, because a handler may store the request and change it.
      lastRequests.delete(path)
      lastRequests.set(path, structuredClone(request))
      return (otherAnswers.get(path) ?? method.handler)(request, call)
    },
  }
}

/** A request or reply as JSON, without its empty fields: they are not sent either. */
export function toJson(content: unknown) {
  return JSON.stringify(content, (_, value) => value && (!Array.isArray(value) || value.length) ? value : undefined)
}

/**
 * Returns the reply to a successful write. The first argument is ignored: it is there so that a handler can write and
 * reply in one line, as in `saveOffer: req => done(offers.save(req), '发布成功')`.
 */
export function done(_written?: unknown, message = '操作成功') {
  return { code: '200', message }
}
