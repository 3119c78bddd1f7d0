import type { Message } from '@proto/runtime'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Call } from './serve'
import { Buffer } from 'node:buffer'
import { fromObject } from '@proto/runtime'
import { Failure } from './failure'
import { readBody } from './http'
import { options } from './options'
import { findServed } from './serve'
import { userFrom } from './tokens'

/** What the next calls of a method meet instead of their answer: a status code, no end, or bytes that are none of ours. */
export type Trouble = number | 'hang' | 'damaged'

export const troubles = new Map<string, { trouble: Trouble, calls: number }>()

function troubleOf(method: string) {
  const planned = troubles.get(method)
  return planned && planned.calls-- > 0 ? planned.trouble : undefined
}

/** A frame of gRPC-Web in text mode: Base64 of a mark, the length and the content. */
function frame(mark: number, content: Uint8Array) {
  const head = Buffer.alloc(5)
  head.writeUInt8(mark)
  head.writeUInt32BE(content.length, 1)
  return Buffer.concat([head, content]).toString('base64')
}

const trailer = (code: number, message = '') => frame(0x80, Buffer.from(`grpc-status:${code}\r\ngrpc-message:${encodeURIComponent(message)}\r\n`))

/** The request's message. Each padded piece of Base64 stands for itself. */
function unframe(body: Buffer) {
  const bytes = Buffer.concat((body.toString('latin1').match(/[^=]+=*/g) ?? []).map(piece => Buffer.from(piece, 'base64')))
  if (bytes.length < 5 || bytes.length < 5 + bytes.readUInt32BE(1))
    throw new Failure(3, '请求不完整')
  return bytes.subarray(5, 5 + bytes.readUInt32BE(1))
}

/** Answers a call of a service. */
export async function answer(path: string, request: IncomingMessage, response: ServerResponse) {
  response.setHeader('Content-Type', 'application/grpc-web-text')
  const trouble = troubleOf(path.split('/').at(-1)!)
  if (trouble === 'hang')
    return
  if (trouble === 'damaged')
    return response.end(frame(0, Buffer.from([0x0A, 0x7F, 0x01])) + trailer(0))
  try {
    if (trouble !== undefined)
      throw new Failure(trouble)
    for await (const reply of replies(path, request))
      response.write(frame(0, reply.serializeBinary()))
    response.end(trailer(0))
  }
  catch (error) {
    if (!(error instanceof Failure))
      options.log(`${path}: ${error instanceof Error ? error.stack : error}`)
    response.end(error instanceof Failure ? trailer(error.code, error.message) : trailer(13))
  }
}

async function* replies(path: string, request: IncomingMessage): AsyncGenerator<Message> {
  const body = await readBody(request)
  const method = findServed(path)
  if (!method)
    throw new Failure(12)
  const { authorization } = request.headers
  if (method.access === 'app' && authorization !== `basic ${options.clientId}:${options.clientSecret}`)
    throw new Failure(16, '客户端凭证无效')
  const user = method.access === 'user' ? userFrom(authorization) : undefined
  const record = method.request.deserializeBinary(unframe(body)).toObject()
  const answer = await method.handler(record, { user } as Call)
  for await (const reply of method.stream ? answer : [answer])
    yield fromObject(method.reply, typeof reply === 'object' ? reply : { value: reply })
}
