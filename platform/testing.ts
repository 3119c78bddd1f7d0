import type { Given, Message, PlainOf, Service } from '@proto/runtime'
import type { AddressInfo } from 'node:net'
import { createServer } from 'node:http'
import { createPlatform } from './index'
import { options } from './options'
import { dropSockets } from './sockets'
import { issueToken } from './tokens'
import { accountOf } from './users'

/** Requests to a service, each under the name of its method. */
export type Requests<S extends Service> = {
  [Name in keyof S['methods']]?: Given<PlainOf<S['methods'][Name]['request']>>
}

/**
 * Sends each request through the client. Returns for each method the reply as a plain object, or the status code if
 * the call failed.
 */
export async function outcomes<S extends Service>(client: object, service: S, requests: Requests<S>) {
  const calls = client as Record<string, (request: unknown) => Promise<Message>>
  const got: Record<string, unknown> = {}
  for (const [name, request] of Object.entries(requests)) {
    got[name] = await calls[name]!(service.methods[name]!.request.from(request)).then(
      reply => reply.toObject(),
      error => error.code,
    )
  }
  return got
}

/** The result of `outcomes` if every request is refused with status 7. */
export const allDenied = (requests: object) => Object.fromEntries(Object.keys(requests).map(name => [name, 7]))

interface ClientType<Client> { new(baseUrl: string, credentials?: unknown, options?: any): Client }

/**
 * Serves the platform on a free port for tests, and creates clients for it:
 * `const { as, close } = await startPlatform()`, then `as('test3', ZaraPromiseClient).findCountryFarmerPage(…)`.
 */
export async function startPlatform() {
  // Allow requests to other origins, which happy-dom blocks by default.
  const settings = (globalThis as any).happyDOM?.settings.fetch
  if (settings)
    settings.disableSameOriginPolicy = true
  const platform = createPlatform({ log: () => {} })
  const server = createServer((request, response) =>
    platform.handle(request, response, () => response.writeHead(404).end()),
  )
  server.on('upgrade', platform.upgrade)
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const client = <Client>(authorization: string, Type: ClientType<Client>) => new Type(url, null, {
    unaryInterceptors: [{
      intercept(request: any, invoker: any) {
        request.getMetadata().Authorization = authorization
        return invoker(request)
      },
    }],
  })
  return {
    platform,
    url,
    /**
     * Creates a client that is signed in as a user. `name` is a user name ("test3"), a phone number, or a label ("村长")
     * or first role ("villagehead") in cast.ts.
     */
    as<Client>(name: string, Type: ClientType<Client>) {
      return client(`Bearer ${issueToken(accountOf(name).userId).accessToken}`, Type)
    },
    /** Creates a client with the app's own credentials, as used for sign-in. */
    app: <Client>(Type: ClientType<Client>) => client(`basic ${options.clientId}:${options.clientSecret}`, Type),
    /** Creates a client with any other "Authorization" header. */
    client,
    close() {
      dropSockets()
      return new Promise(resolve => server.close(resolve).closeAllConnections())
    },
  }
}
