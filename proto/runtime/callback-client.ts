import type { ClientType, Metadata } from './client'

/** The methods of a promise client, with a callback instead of a promise. Those that return a stream are unchanged. */
export type CallbackClient<T> = {
  [Name in keyof T]: T[Name] extends (request: infer Request, metadata?: Metadata) => Promise<infer Reply>
    ? (
        request: Request,
        metadata: Metadata | undefined,
        callback: (error: { code: number, message: string } | null, reply: Reply | null) => void,
      ) => Call
    : T[Name]
}

export interface Call {
  /** Makes the client ignore the reply, so that the callback is not called. */
  cancel: () => void
}

export function callbackClient<T>(PromiseClient: ClientType<T>): ClientType<CallbackClient<T>> {
  const promiseMethods = (PromiseClient as any).prototype
  class Client extends (PromiseClient as any) {}
  for (const name of Object.keys(promiseMethods)) {
    (Client.prototype as any)[name] = function (
      request: object,
      metadata: Metadata | undefined,
      callback: (error: unknown, reply: unknown) => void,
    ) {
      const result = promiseMethods[name].call(this, request, metadata)
      if (!(result instanceof Promise))
        return result
      let isCancelled = false
      result.then(reply => isCancelled || callback(null, reply), error => isCancelled || callback(error, null))
      return { cancel: () => isCancelled = true }
    }
  }
  return Client as unknown as ClientType<CallbackClient<T>>
}
