/**
 * Creates the clients that the app uses to call the services. They use the library grpc-web, but differ from
 * its own clients:
 * - They load the message classes of a service only when the service is called for the first time.
 * - They have timeouts, and accept larger replies.
 * - Every error is a `CallFailure`. If a gateway or the connection fails, the error has the code UNAVAILABLE. The
 *   library itself would use various codes, with English texts.
 */
import type { ClientReadableStream, GrpcWebClientBaseOptions, Metadata } from 'grpc-web'
import type * as grpc from 'grpc-web'
import type { Message, MessageType } from './message'
import { GrpcWebClientBase, MethodDescriptor, MethodType, RpcError, StatusCode } from 'grpc-web'

export type { ClientReadableStream, Metadata }
export type UnaryInterceptor = grpc.UnaryInterceptor<unknown, unknown>
export type StreamInterceptor = grpc.StreamInterceptor<unknown, unknown>
export type ClientOptions = GrpcWebClientBaseOptions

/** The class of a service's client. Creating a client opens no connection. */
export interface ClientType<T> {
  new(baseUrl: string, credentials?: unknown, options?: ClientOptions | null): T
}

/**
 * The error of a failed call. `message` is the text that the service has sent. If the service has sent none,
 * interceptors can add a text for the `code`.
 */
export interface CallFailure {
  code: number
  message: string
  /**
   * Whether the service may have carried out the request although the call failed, for example because the connection
   * was lost before the reply arrived.
   */
  mayHaveArrived?: boolean
  /** Sends the same request again. Exists only if `mayHaveArrived` is true. */
  again?: () => Promise<unknown>
}

/**
 * The class of a reply. If the class still has to be loaded: a function that loads all messages of its package,
 * followed by the name of the class.
 */
type ReplyType = MessageType<any> | [load: () => Promise<object>, name: string]

/**
 * With `open`, a reply that cannot be decoded counts as an empty message, not as a failure. This is for writes whose
 * reply has no field for reporting a failure, and for methods whose reply type we have only assumed.
 */
type Reply = ReplyType | { open: ReplyType }

/**
 * In the library's types, `unaryCall` lacks its last parameter, the options. Give it the type of `thenableCall`, which
 * has the same parameters and the options.
 */
const Rpc = GrpcWebClientBase as unknown as new (
  options: ClientOptions,
) => Omit<GrpcWebClientBase, 'unaryCall'> & { unaryCall: GrpcWebClientBase['thenableCall'] }

const unaryDeadline = 60_000
/**
 * The timeout of a stream. It is longer than that of other calls, since a stream may transfer a large file over a
 * slow connection.
 */
const streamDeadline = 600_000
/** The maximum size of a reply in bytes. The library's default of 4 MB is too small for a long list of villagers. */
const largestMessage = 64 * 1024 * 1024

class Method extends MethodDescriptor<Message, Message> {
  private type: ReplyType
  private isOpen: boolean

  constructor(path: string, kind: string, reply: Reply) {
    super(
      path,
      kind,
      Object as never,
      Object as never,
      (request: Message) => request.serializeBinary(),
      (bytes: Uint8Array) => this.read(bytes),
    )
    this.isOpen = 'open' in reply
    this.type = 'open' in reply ? reply.open : reply
  }

  /**
   * Loads the class of the reply. In the built app this downloads nothing, because the build bundles a service's
   * messages with the pages that call the service.
   */
  async load() {
    if (!Array.isArray(this.type))
      return
    const [load, name] = this.type
    const messages = await load().catch(() => {
      throw new RpcError(StatusCode.UNAVAILABLE, '', {})
    })
    this.type = (messages as Record<string, MessageType>)[name]!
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
  // No complete reply arrived, or something else than the service replied, such as a Wi-Fi login page.
  [
    /^(?:Http response at|Unknown Content-type|Error in parsing|Incomplete response|Request was aborted|An exception occurred)/,
    StatusCode.UNAVAILABLE,
  ],
]

function tidy(error: CallFailure): CallFailure {
  const [, code] = libraryTexts.find(([text]) => text.test(error.message)) ?? []
  if (code)
    Object.assign(error, { code, message: '' })
  // The codes DEADLINE_EXCEEDED and UNAVAILABLE may come from a proxy that has passed the request on to the service and
  // then lost the connection.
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
export function client<T>(
  service: string,
  unary: Record<string, Reply>,
  streams: Record<string, MessageType<any>> = {},
): ClientType<T> {
  class Client {
    [method: string]: unknown
    rpc: InstanceType<typeof Rpc>

    constructor(public baseUrl: string, _credentials?: unknown, options?: ClientOptions | null) {
      this.rpc = new Rpc({
        maxReceiveMessageSize: largestMessage,
        ...options,
        format: 'text',
        // Our interceptor comes first, to change an error to a `CallFailure` before the caller's interceptors get it.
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
        // Interceptors read the user's token. Without this `await`, a `watchEffect` that makes a call would depend on
        // the token, and run again when the token changes.
        await undefined
        const method = new Method(path, MethodType.UNARY, reply)
        return await this.rpc.unaryCall(this.baseUrl + path, request, metadata, method, { signal: deadline.signal })
      }
      catch (failure) {
        if ((failure as CallFailure | undefined)?.mayHaveArrived) {
          Object.defineProperty(failure, 'again', {
            value: () => (this[name] as (...args: unknown[]) => unknown)(request, metadata),
          })
        }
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
      return this.rpc.serverStreaming(
        this.baseUrl + path,
        request,
        { deadline: String(Date.now() + streamDeadline), ...metadata },
        method,
      )
    }
  }
  return Client as unknown as ClientType<T>
}
