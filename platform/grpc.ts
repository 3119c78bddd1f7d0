import type { Message, MessageType, Method } from '@proto/runtime'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Call } from './serve'
import { Buffer } from 'node:buffer'
import process from 'node:process'
import { message } from '@proto/runtime'
import { Failure } from './failure'
import { readBody } from './http'
import { options } from './options'
import { frameworkText, isRough, roughReply } from './rough'
import { done, findServed, toJson } from './serve'
import { userFrom } from './tokens'

/**
 * A simulated fault for the next calls of a method. The platform carries out the request only if the fault is 'lost' or
 * 'status record'.
 */
export type Trouble
  = | number // ends the call with this gRPC status code
    | 'hang' // never responds
    | 'damaged' // sends bytes that cannot be decoded
    | 'refuse' // sends a reply that reports a failure
    | 'status record' // reports success, but with a message of another type than the schema says
    | 'lost' // carries the request out, but its reply is lost
    | { http: number } // sends an HTML page, as a gateway or a Wi-Fi login page does

export const refusalText = '平台拒绝了本次操作'

/** Creates a reply that reports a failure. Messages have different fields for this: `code`, `success`, `result`, … */
function refusal(Reply: MessageType<any>): Message {
  const empty = new Reply().toObject()
  const hasFlag = Object.keys(empty).some(key => /^(?:(?:is)?success|result|value)$/i.test(key) && empty[key] === false)
  // If the message has no field for a failure, the service uses the gRPC status instead.
  if (!hasFlag && !('code' in empty))
    throw new Failure(9, refusalText)
  return Reply.from({ code: '500', message: refusalText, msg: refusalText })
}

const StatusRecord = message<Message<{ code: string, message: string }>>('code, message')

/** Planned faults by method name. If `asked` is not empty, only requests with these field values fail. */
export const troubles = new Map<string, { trouble: Trouble, calls: number, asked: Record<string, unknown> }>()

/** A frame of gRPC-Web in text mode: Base64 of a flag byte, the length and the content. */
function frame(flag: number, content: Uint8Array) {
  const head = Buffer.alloc(5)
  head.writeUInt8(flag)
  head.writeUInt32BE(content.length, 1)
  return Buffer.concat([head, content]).toString('base64')
}

function trailer(code: number, message = '') {
  return frame(0x80, Buffer.from(`grpc-status:${code}\r\ngrpc-message:${encodeURIComponent(message)}\r\n`))
}

/** Decodes the message in a request. The body may consist of several Base64 parts, each with its own padding. */
function unframe(body: Buffer) {
  const bytes = Buffer.concat(
    (body.toString('latin1').match(/[^=]+=*/g) ?? []).map(piece => Buffer.from(piece, 'base64')),
  )
  if (bytes.length < 5 || bytes.length < 5 + bytes.readUInt32BE(1))
    throw new Failure(3, '请求不完整')
  return bytes.subarray(5, 5 + bytes.readUInt32BE(1))
}

function recordOf(method: Method, body: Buffer) {
  return method.request.deserializeBinary(unframe(body)).toObject() as Record<string, unknown>
}

function troubleOf(path: string, body: Buffer) {
  const planned = troubles.get(path.split('/').at(-1)!)
  if (!planned?.calls)
    return undefined
  const asked = Object.entries(planned.asked)
  const record = asked.length ? recordOf(findServed(path)!, body) : {}
  if (asked.some(([field, value]) => record[field] !== value))
    return undefined
  planned.calls--
  return planned.trouble
}

/** With `CALLS=1 npm start`, prints the request (`←`) and the reply (`→`) of each call. */
function logCall(path: string, direction: '←' | '→', content: unknown) {
  if (process.env.CALLS)
    options.log(`${path.split('/').at(-1)} ${direction} ${toJson(content)}`)
}

/** Handles a gRPC call: `path` is "/<service>/<method>". */
export async function answer(path: string, request: IncomingMessage, response: ServerResponse) {
  response.setHeader('Content-Type', 'application/grpc-web-text')
  try {
    const body = await readBody(request)
    const trouble = troubleOf(path, body)
    if (trouble === 'hang')
      return
    if (typeof trouble === 'object') {
      return response
        .writeHead(trouble.http, { 'Content-Type': 'text/html' })
        .end(`<html><h1>${trouble.http}</h1></html>`)
    }
    if (trouble === 'damaged')
      return response.end(frame(0, Buffer.from([0x0A, 0x7F, 0x01])) + trailer(0))
    if (typeof trouble === 'number')
      throw new Failure(trouble)
    for await (const reply of replies(path, request, body, trouble === 'refuse')) {
      // For the fault 'lost', send an error page instead of the reply. If the connection were closed, browsers would
      // silently repeat the request.
      if (trouble === 'lost')
        return response.writeHead(504, { 'Content-Type': 'text/html' }).end('<html><h1>504</h1></html>')
      response.write(frame(0, (trouble === 'status record' ? StatusRecord.from(done()) : reply).serializeBinary()))
    }
    response.end(trailer(0))
  }
  catch (error) {
    if (!(error instanceof Failure))
      options.log(`${path}: ${error instanceof Error ? error.stack : error}`)
    const { code, message } = error instanceof Failure ? error : new Failure(13)
    logCall(path, '→', { code, message })
    response.end(trailer(code, message || frameworkText))
  }
}

async function* replies(
  path: string,
  request: IncomingMessage,
  body: Buffer,
  refuses: boolean,
): AsyncGenerator<Message> {
  const method = findServed(path)
  if (!method)
    throw new Failure(12)
  const { authorization } = request.headers
  if (method.access === 'app' && authorization !== `basic ${options.clientId}:${options.clientSecret}`)
    throw new Failure(16, '客户端凭证无效')
  const user = method.access === 'user' ? userFrom(authorization) : undefined
  const record = recordOf(method, body)
  logCall(path, '←', record)
  if (refuses)
    return yield refusal(method.reply)
  const answer = await method.handler(record, { user } as Call)
  for await (const reply of method.stream ? answer : [answer]) {
    const tidy = method.reply.from(typeof reply === 'object' ? reply : { value: reply })
    const message = isRough ? await roughReply(method.reply, tidy, path, body) : tidy
    logCall(path, '→', message.toObject())
    yield message
  }
}
