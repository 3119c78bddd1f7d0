import type { ClientReadableStream, GrpcWebClientBaseOptions, Metadata } from 'grpc-web'
import type * as grpc from 'grpc-web'
import type { Message, MessageType } from './message'
import { GrpcWebClientBase, MethodDescriptor, MethodType, RpcError, StatusCode } from 'grpc-web'

export type { ClientReadableStream, Metadata }
export type UnaryInterceptor = grpc.UnaryInterceptor<unknown, unknown>
export type StreamInterceptor = grpc.StreamInterceptor<unknown, unknown>
/** What callers give: `unaryInterceptors` and `streamInterceptors`. */
export type ClientOptions = GrpcWebClientBaseOptions

/** The class of a service's client. Building one costs nothing and opens no connection. */
export interface ClientType<T> {
  new(baseUrl: string, credentials?: unknown, options?: ClientOptions | null): T
}

/** A reply's class, or its module and its name there: loaded with the first call that needs it. */
type Reply = MessageType<any> | [load: () => Promise<object>, name: string]

/** What the library calls `thenableCall` in its types is there as `unaryCall`. */
const Rpc = GrpcWebClientBase as unknown as new (options: ClientOptions) => Omit<GrpcWebClientBase, 'unaryCall'> & { unaryCall: GrpcWebClientBase['thenableCall'] }

const unaryDeadline = 60_000
/** A stream may carry a large file over a slow line. */
const streamDeadline = 600_000
/** In bytes. The library's own limit of 4 MB is less than a long register. */
const largestMessage = 64 * 1024 * 1024

class Method extends MethodDescriptor<Message, Message> {
  private type?: MessageType

  constructor(path: string, kind: string, private reply: Reply) {
    super(path, kind, Object as never, Object as never, (request: Message) => request.serializeBinary(), (bytes: Uint8Array) => this.type!.deserializeBinary(bytes))
    if (!Array.isArray(reply))
      this.type = reply
  }

  async load() {
    if (!Array.isArray(this.reply))
      return
    const [load, name] = this.reply
    const family = await load().catch(() => {
      throw new RpcError(StatusCode.UNAVAILABLE, '', {})
    })
    this.type = (family as Record<string, MessageType>)[name]
  }
}

/** What the library says of a failure on its own account. */
const libraryTexts = /^(?:Http response at|Unknown Content-type|Error (?:in parsing|when deserializing)|Incomplete response|Received message larger|Request (?:was aborted|timed out)|An exception occurred|Aborted)/

/** Leaves in `message` only what the service said, so that interceptors can put a text of their own for the code. */
function tidy(error: RpcError): RpcError {
  const text = error.message
  if (libraryTexts.test(text))
    error.message = ''
  if (text === 'Aborted') // by the deadline
    error.code = StatusCode.DEADLINE_EXCEEDED
  else if (/http status code: (?:0|502)$/.test(text))
    error.code = StatusCode.UNAVAILABLE
  return error
}

const unaryFailures: UnaryInterceptor = {
  async intercept(request, invoke) {
    try {
      await (request.getMethodDescriptor() as Method).load()
      return await invoke(request)
    }
    catch (error) {
      throw tidy(error as RpcError)
    }
  },
}

const streamFailures: StreamInterceptor = {
  intercept: (request, invoke) => invoke(request).on('error', tidy),
}

/** Makes the class of a service's client; `unary` and `streams` hold the reply of each method. */
export function client<T>(service: string, unary: Record<string, Reply>, streams: Record<string, MessageType<any>> = {}): ClientType<T> {
  class Client {
    [method: string]: unknown
    rpc: InstanceType<typeof Rpc>

    constructor(public baseUrl: string, _credentials?: unknown, options?: ClientOptions | null) {
      this.rpc = new Rpc({
        maxReceiveMessageSize: largestMessage,
        ...options,
        format: 'text',
        // The first one stands next to the call: the caller's own see its failures already in order.
        unaryInterceptors: [unaryFailures, ...options?.unaryInterceptors ?? []],
        streamInterceptors: [streamFailures, ...options?.streamInterceptors ?? []],
      })
    }
  }

  for (const [name, reply] of Object.entries(unary)) {
    const path = `/${service}/${name}`
    Client.prototype[name] = async function (this: Client, request: Message, metadata: Metadata = {}) {
      const deadline = new AbortController()
      const timer = setTimeout(() => deadline.abort(), unaryDeadline)
      try {
        // Interceptors start when the caller's code is through: else a reactive caller would depend on the token that they read.
        await undefined
        const method = new Method(path, MethodType.UNARY, reply)
        return await this.rpc.unaryCall(this.baseUrl + path, request, metadata, method, { signal: deadline.signal })
      }
      finally {
        clearTimeout(timer)
      }
    }
  }

  for (const [name, reply] of Object.entries(streams)) {
    const path = `/${service}/${name}`
    Client.prototype[name] = function (this: Client, request: Message, metadata: Metadata = {}) {
      const method = new Method(path, MethodType.SERVER_STREAMING, reply)
      return this.rpc.serverStreaming(this.baseUrl + path, request, { deadline: String(Date.now() + streamDeadline), ...metadata }, method)
    }
  }
  return Client as unknown as ClientType<T>
}
