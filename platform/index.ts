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
import { lastRequests, otherAnswers } from './serve'
import { inbox } from './sms'
import { upgrade } from './sockets'
import { changes } from './table'

// A run of one area's checks names its folders: what is half written elsewhere does not stop it.
const needed = process.env.AREA_FOLDERS?.split(',')

// Every file in a folder beside this one serves something.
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

/** The platform as a middleware, for Vite's server or a plain one. There is one in a process. */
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
      const { type, body, status } = reply instanceof Content ? reply : new Content('application/json', JSON.stringify(reply))
      response.writeHead(status, { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff' }).end(body)
    }
    catch (error) {
      const isKnown = error instanceof Failure
      if (!isKnown)
        options.log(`${pathname}: ${error instanceof Error ? error.stack : error}`)
      response.writeHead(isKnown ? error.code === 5 ? 404 : 400 : 500, { 'Content-Type': 'application/json' }).end(JSON.stringify({ message: isKnown ? error.message : '' }))
    }
  }

  return {
    handle,
    upgrade,
    options,
    /** Who to sign in as. All may also sign in with a code from the inbox. */
    accounts: cast.map(({ label, roles, userName = '', hasPassword = true, person }) => ({
      label,
      roles,
      phone: person.mobilePhone,
      userName,
      password: hasPassword ? password : '',
    })),
    /** The codes sent by SMS, the latest last. */
    inbox,
    /** Makes the next calls of a method fail: so many, or the one whose request has these values. */
    trouble(method: string, trouble: Trouble, which: number | Record<string, unknown> = 1) {
      troubles.set(method, typeof which === 'number' ? { trouble, calls: which, asked: {} } : { trouble, calls: 1, asked: which })
    },
    /** Answers these methods otherwise until the next reset, as another platform might. */
    answer<S extends Service>(service: S, handlers: Handlers<S>) {
      for (const [name, handler] of Object.entries(handlers))
        otherAnswers.set(`/${service.name}/${name}`, handler)
    },
    /** The plain record of the last request that this method has got. */
    lastRequest<S extends Service, Name extends keyof S['methods'] & string>(service: S, name: Name) {
      return lastRequests.get(`/${service.name}/${name}`) as PlainOf<S['methods'][Name]['request']> | undefined
    },
    /** What has been written since then, in words that two runs share. */
    changes,
    /** All records as at the start. */
    reset() {
      troubles.clear()
      resetAll()
    },
  }
}

export type Platform = ReturnType<typeof createPlatform>
