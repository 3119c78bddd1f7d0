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

/** How a call fails. `message` holds only what the service said, so that interceptors can put a text of their own for the code. */
export interface CallFailure {
  code: number
  message: string
  /** The call was sent and has ended without the service's answer: what it asked for may have been done. */
  mayHaveArrived?: boolean
  /** Then: makes the same call once more. */
  again?: () => Promise<unknown>
}

/** A message's class, or its package's messages and its name there. */
type ReplyType = MessageType<any> | [load: () => Promise<object>, name: string]

/** An open reply cannot fail its call: bytes that do not fit its class are read as the empty message. */
type Reply = ReplyType | { open: ReplyType }

/** What the library calls `thenableCall` in its types is there as `unaryCall`. */
const Rpc = GrpcWebClientBase as unknown as new (options: ClientOptions) => Omit<GrpcWebClientBase, 'unaryCall'> & { unaryCall: GrpcWebClientBase['thenableCall'] }

const unaryDeadline = 60_000
/** A stream may carry a large file over a slow line. */
const streamDeadline = 600_000
/** In bytes. The library's own limit of 4 MB is less than a long register. */
const largestMessage = 64 * 1024 * 1024

class Method extends MethodDescriptor<Message, Message> {
  private type: ReplyType
  private isOpen: boolean

  constructor(path: string, kind: string, reply: Reply) {
    super(path, kind, Object as never, Object as never, (request: Message) => request.serializeBinary(), (bytes: Uint8Array) => this.read(bytes))
    this.isOpen = 'open' in reply
    this.type = 'open' in reply ? reply.open : reply
  }

  /** In the built app the messages are there already: they come with every page that names the method. */
  async load() {
    if (!Array.isArray(this.type))
      return
    const [load, name] = this.type
    const messages = await load().catch(() => {
      throw new RpcError(StatusCode.UNAVAILABLE, '', {})
    })
    this.type = (messages as Record<string, MessageType>)[name]
  }

  private read(bytes: Uint8Array): Message {
    const Type = this.type as MessageType
    try {
      return Type.deserializeBinary(bytes)
    }
    catch (error) {
      if (this.isOpen)
        return new Type()
      throw error
    }
  }
}

/** What the library says of a failure on its own account, and the status that it stands for. */
const libraryTexts: [RegExp, StatusCode][] = [
  [/^(?:Aborted$|Request timed out)/, StatusCode.DEADLINE_EXCEEDED],
  [/^Error when deserializing/, StatusCode.INTERNAL],
  [/^Received message larger than max receive/, StatusCode.RESOURCE_EXHAUSTED],
  // No answer, or one that is not gRPC: a gateway's or a captive portal's status says nothing of the user or his request.
  [/^(?:Http response at|Unknown Content-type|Error in parsing|Incomplete response|Request was aborted|An exception occurred)/, StatusCode.UNAVAILABLE],
]

function tidy(error: CallFailure): CallFailure {
  const [, code] = libraryTexts.find(([text]) => text.test(error.message)) ?? []
  if (code)
    Object.assign(error, { code, message: '' })
  // These two also come from a proxy that has lost the service halfway.
  error.mayHaveArrived = !!code || error.code === StatusCode.DEADLINE_EXCEEDED || error.code === StatusCode.UNAVAILABLE
  return error
}

const unaryFailures: UnaryInterceptor = {
  async intercept(request, invoke) {
    await (request.getMethodDescriptor() as Method).load()
    const wasOffline = globalThis.navigator?.onLine === false
    try {
      return await invoke(request)
    }
    catch (error) {
      const failure = tidy(error as CallFailure)
      failure.mayHaveArrived &&= !wasOffline
      throw failure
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
      catch (failure) {
        if ((failure as CallFailure | undefined)?.mayHaveArrived)
          Object.defineProperty(failure, 'again', { value: () => (this[name] as (...args: unknown[]) => unknown)(request, metadata) })
        throw failure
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
