/*
 * Runs the generated clients against a local HTTP server that plays the gRPC-Web service, and
 * checks how replies, failures, timeouts and streams reach the caller. A test first puts a
 * function into the shared variable `answer` and then makes a call; the server decodes the request
 * and hands it to that function. Since all tests share this one variable, they must run one after
 * another. The helpers build replies from Base64 frames, so a test can also send a reply that is
 * damaged, cut off or split.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { CallFailure, Message } from '.'
import console from 'node:console'
import { createServer } from 'node:http'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { MessagePromiseClient, WorkMsgDetailReq } from '../gen/message'
import { FileBasicVerifyPromiseClient } from '../gen/rpc'
import { CountryFarmerDto, CountryFarmerDtoPage, CountryFarmerReq, CountryPersonGroup, ZaraClient, ZaraPromiseClient } from '../gen/zara'
import { Empty } from '../types'

type Answer = (response: ServerResponse, request: IncomingMessage, body: Buffer) => void

/**
 * Must be set before a call starts, because the server reads it only when the request has arrived
 * completely.
 */
let answer: Answer
let baseUrl: string
const server = createServer(async (request, response) => {
  response.setHeader('Access-Control-Allow-Origin', '*')
  // The wildcard does not cover `Authorization` in CORS, so this header needs its own entry.
  response.setHeader('Access-Control-Allow-Headers', '*, Authorization')
  // Without this, the client could not read a status that the service sends in the HTTP headers.
  response.setHeader('Access-Control-Expose-Headers', 'grpc-status, grpc-message')
  // Preflight requests end here, so `answer` sees only real calls.
  if (request.method === 'OPTIONS')
    return response.end()
  const chunks: Buffer[] = []
  for await (const chunk of request)
    chunks.push(chunk as Buffer)
  // Only a default: the answers that imitate a gateway or an HTML page replace it.
  response.setHeader('Content-Type', 'application/grpc-web-text')
  answer(response, request, Buffer.from(Buffer.concat(chunks).toString(), 'base64'))
})

beforeAll(async () => {
  vi.spyOn(console, 'error').mockReturnValue() // hides the messages of happy-dom, the simulated browser, about failed requests
  // Port 0 lets the system choose a free port, so `baseUrl` is known only after the server
  // listens.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  // `close` alone would wait for requests that are still unanswered, such as the one in the
  // timeout test.
  server.closeAllConnections()
  server.close()
})

/** Encodes one frame of a reply as Base64. */
function frame(flag: number, content: Uint8Array | string): string {
  const body = Buffer.from(content as string)
  // A frame starts with one flag byte and the length as four big-endian bytes. For the trailers
  // "grpc-status:0\r\n", which have 15 bytes, the head is 80 00 00 00 0f.
  const head = Buffer.alloc(5)
  head.writeUInt8(flag)
  head.writeUInt32BE(body.length, 1)
  return Buffer.concat([head, body]).toString('base64')
}
const data = (bytes: Uint8Array) => frame(0, bytes)
const trailers = (text: string) => frame(0x80, text)

const page = new CountryFarmerDtoPage().setCurPage(1).setRecordCount(1868).serializeBinary()

/** Calls a service. If the call fails, the promise is rejected with a plain object that the tests can compare. */
function find() {
  const unaryInterceptors = [{
    // Copies three fields to a plain object, so that `toEqual` compares exactly these. The
    // client's own interceptor has already changed the error to a `CallFailure` at this point.
    intercept: (request: any, invoke: any) => invoke(request).catch(({ code, message, mayHaveArrived }: any) => Promise.reject({ code, message, mayHaveArrived })), // eslint-disable-line prefer-promise-reject-errors
  }]
  return new ZaraPromiseClient(baseUrl, null, { unaryInterceptors }).findCountryFarmerPage(new CountryFarmerReq())
}

describe('a call', () => {
  it('sends the header that an interceptor adds, and decodes a reply that arrives in parts', async () => {
    const seen: unknown[] = []
    answer = async (response, { url, headers }, body) => {
      seen.push(url, headers.authorization, headers['content-type'], body.toString('hex'))
      const text = data(page) + trailers('grpc-status:0\r\n')
      // Seven is not a multiple of four, so the parts cut through the Base64 groups and the client
      // has to join them again.
      for (let i = 0; i < text.length; i += 7) {
        response.write(text.slice(i, i + 7))
        await new Promise(resolve => setTimeout(resolve, 2))
      }
      response.end()
    }
    const client = new ZaraPromiseClient(baseUrl, null, {
      unaryInterceptors: [{
        intercept(request, invoke) {
          request.getMetadata().Authorization = 'Bearer 1'
          return invoke(request)
        },
      }],
    })
    const reply = await client.findCountryFarmerPage(new CountryFarmerReq().setCurPage(1).setPageSize(20))
    expect(reply.toObject()).toEqual({ resultsList: [], curPage: 1, pageSize: 0, recordCount: 1868 })
    // The body is flag 00, length 00000004, then 08 01 for field 1 with the value 1, and 10 14 for
    // field 2 with the value 20.
    expect(seen).toEqual(['/tavlo.zara.Zara/findCountryFarmerPage', 'Bearer 1', 'application/grpc-web-text', '000000000408011014'])
  })

  // The result whenever no complete reply comes from the service. The request did reach the
  // server, so `mayHaveArrived` is true.
  const outage = { code: 14, message: '', mayHaveArrived: true }

  // Codes 5 and 7 come from the service itself, so the request counts as refused. The damaged
  // reply announces 127 bytes for field 1 but contains one, which gives code 13.
  it.each<[string, Answer, CallFailure]>([
    ['the service sends an error in the HTTP headers', response => response.writeHead(200, { 'grpc-status': '5', 'grpc-message': encodeURIComponent('没有这个人') }).end(), { code: 5, message: '没有这个人', mayHaveArrived: false }],
    ['the service sends an error in the trailers', response => response.end(trailers(`grpc-status:7\r\ngrpc-message:${encodeURIComponent('无权限 100%')}\r\n`)), { code: 7, message: '无权限 100%', mayHaveArrived: false }],
    ['the service sends a status code without a message', response => response.end(trailers('grpc-status:14\r\n')), outage],
    ['an HTML page arrives instead of the reply', response => response.setHeader('Content-Type', 'text/html').end('<h1>Welcome to the hotel</h1>'), outage],
    ['the gateway does not reach the service', response => response.writeHead(502, { 'Content-Type': 'text/html' }).end('<h1>Bad Gateway</h1>'), outage],
    ['the gateway is overloaded', response => response.writeHead(429, { 'Content-Type': 'text/html' }).end('<h1>Too Many Requests</h1>'), outage],
    ['the gateway asks for a password', response => response.writeHead(401).end(), outage],
    ['the reply is cut off', response => response.end(data(page).slice(0, 8)), outage],
    ['the reply is damaged', response => response.end(data(new Uint8Array([0x0A, 0x7F, 1]))), { code: 13, message: '', mayHaveArrived: true }],
    ['the connection is lost', response => response.destroy(), outage],
  ])('fails when %s', async (_, given, failure) => {
    answer = given
    await expect(find()).rejects.toEqual(failure)
  })

  it.each<[string, () => Promise<Message>]>([
    ['a method marked "reply type assumed"', () => new ZaraPromiseClient(baseUrl).addCountryPersonGroup(new CountryPersonGroup())],
    ['a method whose reply has no field for failures', () => new MessagePromiseClient(baseUrl).updateWorkMsgDetailReadStatusById(new WorkMsgDetailReq())],
  ])('succeeds despite a damaged reply of %s', async (_, write) => {
    // The same damaged bytes as above, but with a successful status. Both methods are declared as
    // `open`, so the client returns an empty message, which serializes to zero bytes.
    answer = response => response.end(data(new Uint8Array([0x0A, 0x7F, 1])) + trailers('grpc-status:0\r\n'))
    expect((await write()).serializeBinary()).toHaveLength(0)
  })

  it('reads a reply of more than 4 MB', async () => {
    // Each of these characters takes three bytes in UTF-8, so the reply has about 6 MB.
    const long = new CountryFarmerDtoPage().addResults(new CountryFarmerDto().setRealName('王'.repeat(2_000_000)))
    answer = response => response.end(data(long.serializeBinary()) + trailers('grpc-status:0\r\n'))
    expect((await find()).getResultsList()[0]?.getRealName()).toHaveLength(2_000_000)
  })

  it('fails after a timeout if there is no reply', async () => {
    // Must come before `find()`, so that the client's deadline uses the simulated clock. Only
    // `setTimeout` is replaced; network traffic goes on as usual.
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    const asked = new Promise<void>(resolve => answer = () => resolve())
    const reply = expect(find()).rejects.toEqual({ code: 4, message: '', mayHaveArrived: true })
    // Waits until the server has the request, so that the deadline passes during the wait for a
    // reply.
    await asked
    vi.advanceTimersByTime(60_000)
    vi.useRealTimers()
    await reply
  })
})

it('calls the callback of a callback client, unless the call is cancelled', async () => {
  answer = response => response.end(data(page) + trailers('grpc-status:0\r\n'))
  const client = new ZaraClient(baseUrl)
  const cancelled = vi.fn()
  // `cancel` does not stop the request; it only keeps the callback from being called.
  client.findCountryFarmerPage(new CountryFarmerReq(), {}, cancelled).cancel()
  const reply = await new Promise((resolve, reject) => {
    client.findCountryFarmerPage(new CountryFarmerReq(), {}, (error, reply) => error ? reject(error) : resolve(reply?.getRecordCount()))
  })
  expect(reply).toBe(1868)
  expect(cancelled).not.toHaveBeenCalled()
})

describe('a stream', () => {
  const events = () => new Promise<unknown[]>((resolve) => {
    const seen: unknown[] = []
    // Records the events in their order. The promise resolves at the error or the end, whichever
    // comes first.
    new FileBasicVerifyPromiseClient(baseUrl).verifyCode(new Empty()).on('data', part => seen.push(part.getFileName())).on('status', status => seen.push(status.code)).on('error', error => resolve([...seen, error.code, error.message])).on('end', () => resolve([...seen, 'end']))
  })

  it('emits each message, the status and the end', async () => {
    // 12 01 61 is field 2 with a text of one byte, "a"; the second message contains "b".
    answer = response => response.end(data(new Uint8Array([0x12, 1, 0x61])) + data(new Uint8Array([0x12, 1, 0x62])) + trailers('grpc-status:0\r\n'))
    expect(await events()).toEqual(['a', 'b', 0, 'end'])
  })

  it('fails with code 14 (UNAVAILABLE) if a gateway answers instead of the service', async () => {
    answer = response => response.writeHead(503, { 'Content-Type': 'text/html' }).end()
    expect(await events()).toEqual([14, ''])
  })
})
