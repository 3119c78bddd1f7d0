import type { Method, Partly, PlainOf, Service } from '@proto/runtime'
import type { User } from './users'
import { onReset } from './reset'

export interface Call {
  /** Who calls, from the token. */
  user: User
}

/** A reply's plain record, of which any part may be missing. A reply of one value may be that value alone. */
type Reply<Plain> = Partly<Plain>
  | (keyof Plain extends 'value' ? Plain extends { value: infer Value } ? Value : void : never)

type Answer<M extends Method> = Reply<PlainOf<M['reply']>>

type Handler<M extends Method> = (request: PlainOf<M['request']>, call: Call) => M['stream'] extends true
  ? Iterable<Answer<M>> | AsyncIterable<Answer<M>>
  : Answer<M> | Promise<Answer<M>>

export type Handlers<S extends Service> = { [Name in keyof S['methods']]?: Handler<S['methods'][Name]> }

/** What a call must bring: a user's token, the app's own credential, or nothing. */
export type Access = 'user' | 'app' | 'anyone'

interface Served extends Method {
  handler: (request: any, call: Call) => any
  access: Access
}

const served = new Map<string, Served>()

/** Answers methods of a service. Several files may each serve a part of one service. */
export function serve<S extends Service>(service: S, handlers: Handlers<S>, access: Access = 'user') {
  for (const [name, handler] of Object.entries(handlers) as [string, Served['handler']][]) {
    const path = `/${service.name}/${name}`
    if (served.has(path))
      throw new Error(`${path} is served twice`)
    served.set(path, { ...service.methods[name], handler, access })
  }
  return handlers
}

/** For tests, by path: what methods were asked last, and handlers that stand in for their own. */
export const lastRequests = new Map<string, unknown>()
export const otherAnswers = new Map<string, Served['handler']>()

onReset(() => [lastRequests, otherAnswers].forEach(kept => kept.clear()))

/** A method as it was written, which no test replaces or listens to: for seeds that come about through the services. */
export const ownMethod = (path: string) => served.get(path)

export function findServed(path: string): Served | undefined {
  const method = served.get(path)
  return method && {
    ...method,
    handler(request, call) {
      // A handler may keep the record and change it.
      lastRequests.set(path, structuredClone(request))
      return (otherAnswers.get(path) ?? method.handler)(request, call)
    },
  }
}

/** The reply of a write that succeeded: `saveOffer: req => done(offers.save(req), '发布成功')`. */
export function done(_written?: unknown, message = '操作成功') {
  return { code: '200', message }
}
