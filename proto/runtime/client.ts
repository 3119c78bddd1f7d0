/**
 * Creates the clients that the app uses to call the services, on top of the library grpc-web. They add:
 * - the messages of a service are loaded with its first call,
 * - timeouts, and a higher limit for the size of replies,
 * - all failures are a `CallFailure`: also those of gateways and of the connection, which the library reports as texts.
 */
import type { ClientReadableStream, GrpcWebClientBaseOptions, Metadata } from 'grpc-web'
import type * as grpc from 'grpc-web'
import type { Message, MessageType } from './message'
import { GrpcWebClientBase, MethodDescriptor, MethodType, RpcError, StatusCode } from 'grpc-web'

export type { ClientReadableStream, Metadata }
export type UnaryInterceptor = grpc.UnaryInterceptor<unknown, unknown>
export type StreamInterceptor = grpc.StreamInterceptor<unknown, unknown>
/** The options of a client: `unaryInterceptors` and `streamInterceptors`. */
export type ClientOptions = GrpcWebClientBaseOptions

/** The class of a service's client. Creating one opens no connection. */
export interface ClientType<T> {
  new(baseUrl: string, credentials?: unknown, options?: ClientOptions | null): T
}

/** The error of a failed call. `message` contains only the service's own text. If it is empty, interceptors can add one for the code. */
export interface CallFailure {
  code: number
  message: string
  /** True if the request was sent but no reply arrived: the service may have carried it out. */
  mayHaveArrived?: boolean
  /** Only if `mayHaveArrived` is true: sends the same request again. */
  again?: () => Promise<unknown>
}

/** The class of a reply, or a function that loads the messages of its package, with the name of the class. */
type ReplyType = MessageType<any> | [load: () => Promise<object>, name: string]

/** With `open`, a reply that cannot be decoded counts as an empty message, not as a failure. */
type Reply = ReplyType | { open: ReplyType }

/** The library's type calls this method `thenableCall`, but at run time its name is `unaryCall`. */
const Rpc = GrpcWebClientBase as unknown as new (options: ClientOptions) => Omit<GrpcWebClientBase, 'unaryCall'> & { unaryCall: GrpcWebClientBase['thenableCall'] }

const unaryDeadline = 60_000
/** Longer than for other calls, since a stream may transfer a large file over a slow connection. */
const streamDeadline = 600_000
/** In bytes. The library's default of 4 MB is too small for a long list of villagers. */
const largestMessage = 64 * 1024 * 1024

class Method extends MethodDescriptor<Message, Message> {
  private type: ReplyType
  private isOpen: boolean

  constructor(path: string, kind: string, reply: Reply) {
    super(path, kind, Object as never, Object as never, (request: Message) => request.serializeBinary(), (bytes: Uint8Array) => this.read(bytes))
    this.isOpen = 'open' in reply
    this.type = 'open' in reply ? reply.open : reply
  }

  /** Loads the class of the reply. In the built app it is already there, since the build adds a service's messages to the pages that use it. */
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

/** The library's own error texts, with the status code that each of them stands for. */
const libraryTexts: [RegExp, StatusCode][] = [
  [/^(?:Aborted$|Request timed out)/, StatusCode.DEADLINE_EXCEEDED],
  [/^Error when deserializing/, StatusCode.INTERNAL],
  [/^Received message larger than max receive/, StatusCode.RESOURCE_EXHAUSTED],
  // There was no reply, or one that is not gRPC. The HTTP status of a gateway or a Wi-Fi login page says nothing about the request.
  [/^(?:Http response at|Unknown Content-type|Error in parsing|Incomplete response|Request was aborted|An exception occurred)/, StatusCode.UNAVAILABLE],
]

function tidy(error: CallFailure): CallFailure {
  const [, code] = libraryTexts.find(([text]) => text.test(error.message)) ?? []
  if (code)
    Object.assign(error, { code, message: '' })
  // A proxy also sends these two codes if it loses the connection to the service.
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

/** Creates the class of a service's client. `unary` and `streams` contain the type of each method's reply. */
export function client<T>(service: string, unary: Record<string, Reply>, streams: Record<string, MessageType<any>> = {}): ClientType<T> {
  class Client {
    [method: string]: unknown
    rpc: InstanceType<typeof Rpc>

    constructor(public baseUrl: string, _credentials?: unknown, options?: ClientOptions | null) {
      this.rpc = new Rpc({
        maxReceiveMessageSize: largestMessage,
        ...options,
        format: 'text',
        // Our interceptor is the innermost one, so that the caller's interceptors already get a `CallFailure`.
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
        // Interceptors read the user's token. Start them after the caller's synchronous code, so that a computed value or watcher around the call does not track the token.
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
