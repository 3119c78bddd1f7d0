import type { Given, Message, PlainOf, Service } from '@proto/runtime'
import type { AddressInfo } from 'node:net'
import { createServer } from 'node:http'
import { createPlatform } from './index'
import { options } from './options'
import { dropSockets } from './sockets'
import { issueToken } from './tokens'
import { accountOf } from './users'

/** Requests to a service, by method. */
export type Requests<S extends Service> = { [Name in keyof S['methods']]?: Given<PlainOf<S['methods'][Name]['request']>> }

/** Sends each request through the client; gives by method the reply's plain record, or the status with which the call failed. */
export async function outcomes<S extends Service>(client: object, service: S, requests: Requests<S>) {
  const calls = client as Record<string, (request: unknown) => Promise<Message>>
  const got: Record<string, unknown> = {}
  for (const [name, request] of Object.entries(requests))
    got[name] = await calls[name](service.methods[name].request.from(request)).then(reply => reply.toObject(), error => error.code)
  return got
}

/** What `outcomes` gives when the caller has the right to none of the requests. */
export const allDenied = (requests: object) => Object.fromEntries(Object.keys(requests).map(name => [name, 7]))

interface ClientType<Client> { new(baseUrl: string, credentials?: unknown, options?: any): Client }

/**
 * Serves the platform on a free port for tests, with the app's own clients:
 * `const { as, close } = await startPlatform()`, then `as('test3', ZaraPromiseClient).findCountryFarmerPage(…)`.
 */
export async function startPlatform() {
  // The test's window lets a page call only its own server.
  const settings = (globalThis as any).happyDOM?.settings.fetch
  if (settings)
    settings.disableSameOriginPolicy = true
  const platform = createPlatform({ log: () => {} })
  const server = createServer((request, response) => platform.handle(request, response, () => response.writeHead(404).end()))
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
    /** A client for the user of this account name, phone number or label. */
    as<Client>(name: string, Type: ClientType<Client>) {
      return client(`Bearer ${issueToken(accountOf(name).userId).accessToken}`, Type)
    },
    /** A client with the app's own credential, for signing in. */
    app: <Client>(Type: ClientType<Client>) => client(`basic ${options.clientId}:${options.clientSecret}`, Type),
    /** A client that brings any other "Authorization". */
    client,
    close() {
      dropSockets()
      return new Promise(resolve => server.close(resolve).closeAllConnections())
    },
  }
}
