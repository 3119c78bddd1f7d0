import type { PlainOf, Service } from '@proto/runtime'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Trouble } from './grpc'
import type { Options } from './options'
import type { Handlers } from './serve'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import process from 'node:process'
import { setTimeout as wait } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { cast, password } from './cast'
import { Failure } from './failure'
import { answer, troubles } from './grpc'
import { Content, findRoute, readBody } from './http'
import { options } from './options'
import { resetAll } from './reset'
import { lastRequests, otherAnswers, toJson } from './serve'
import { inbox } from './sms'
import { upgrade } from './sockets'
import { changes } from './table'

// The area's folders, if `npm test` or `npm run shots` runs for a single area of the app. Broken files in other folders
// are then skipped with a warning.
const needed = process.env.AREA_FOLDERS?.split(',')

// Import every file in the subfolders, so that they register their handlers.
for (const file of readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' }).sort()) {
  if (!/[\\/].+(?<!\.test)\.ts$/.test(file))
    continue
  await import(/* @vite-ignore */ pathToFileURL(join(import.meta.dirname, file)).href).catch((error) => {
    const path = `platform/${file.replaceAll('\\', '/')}`
    if (!needed || needed.some(folder => `${path}/`.startsWith(`${folder}/`)))
      throw error
    process.stderr.write(`Warning: going on without ${path}: ${String(error).split('\n')[0]}\n`)
  })
}

type Next = (error?: unknown) => void

/**
 * Creates the platform as a middleware for Vite's or Node's server. All platforms of a process share their
 * records and options.
 */
export function createPlatform(given: Partial<Options> = {}) {
  Object.assign(options, given)

  async function handle(request: IncomingMessage, response: ServerResponse, next: Next) {
    const { pathname, searchParams } = new URL(`http://here${request.url}`)
    const isCall = pathname.startsWith('/tavlo.')
    const route = isCall ? undefined : findRoute(request.method, pathname)
    if (!isCall && !route)
      return next()
    if (options.isDown(pathname))
      return void response.writeHead(503).end()
    if (options.latency)
      await wait(options.latency)
    if (isCall)
      return answer(pathname, request, response)
    try {
      const reply = await route!.handler({
        query: Object.fromEntries(searchParams),
        rest: decodeURIComponent(route!.rest),
        headers: request.headers,
        body: () => readBody(request),
      })
      const { type, body, status } = reply instanceof Content
        ? reply
        : new Content('application/json', JSON.stringify(reply))
      response.writeHead(status, { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff' }).end(body)
    }
    catch (error) {
      const isKnown = error instanceof Failure
      if (!isKnown)
        options.log(`${pathname}: ${error instanceof Error ? error.stack : error}`)
      response
        .writeHead(isKnown ? error.code === 5 ? 404 : 400 : 500, { 'Content-Type': 'application/json' })
        .end(JSON.stringify({ message: isKnown ? error.message : '' }))
    }
  }

  return {
    handle,
    upgrade,
    options,
    /** The accounts that `npm start` prints. All can also sign in with an SMS code from `inbox`. */
    accounts: cast.map(({ label, roles, userName = '', hasPassword = true, person }) => ({
      label,
      roles,
      phone: person.mobilePhone,
      userName,
      password: hasPassword ? password : '',
    })),
    /** The SMS codes that were sent, the latest last. */
    inbox,
    /**
     * Makes the next calls of a method fail. `which` is how many calls fail, or the field values of the one request
     * that fails, such as `{ curPage: 2 }`.
     */
    trouble(method: string, trouble: Trouble, which: number | Record<string, unknown> = 1) {
      troubles.set(
        method,
        typeof which === 'number' ? { trouble, calls: which, asked: {} } : { trouble, calls: 1, asked: which },
      )
    },
    /** Replaces the handlers of these methods until the next reset. */
    answer<S extends Service>(service: S, handlers: Handlers<S>) {
      for (const [name, handler] of Object.entries(handlers))
        otherAnswers.set(`/${service.name}/${name}`, handler)
    },
    /** The last request that this method received, as a plain object. */
    lastRequest<S extends Service, Name extends keyof S['methods'] & string>(service: S, name: Name) {
      return lastRequests.get(`/${service.name}/${name}`) as PlainOf<S['methods'][Name]['request']> | undefined
    },
    /** The last requests of up to ten methods as JSON, the latest last. */
    describeRequests: () =>
      [...lastRequests]
        .slice(-10)
        .map(([path, request]) => `${path.split('/').at(-1)} ${toJson(request)}`)
        .join('\n'),
    /** Lists the differences between the records and the seed data. */
    changes,
    /** Restores the seed data and clears all simulated faults. */
    reset() {
      troubles.clear()
      resetAll()
    },
  }
}

export type Platform = ReturnType<typeof createPlatform>
