/*
 * Tests the requests with `fetch` replaced by a mock: the URLs and bodies it receives, the errors
 * made from failed replies, and the loading indicator. Each test starts with a mock that answers
 * at once and with waits of a few milliseconds, and replaces either where it needs to.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { configureHttp, http } from './http'
// `http` imports this module only when a reply takes long. On a busy machine the import takes seconds, so do it before the tests.
import './messages/feedback'

const fetched = vi.fn<typeof fetch>()

beforeEach(() => {
  // Builds a new `Response` per call, because a body can be read only once and one test sends two
  // requests.
  vi.stubGlobal('fetch', fetched.mockReset().mockImplementation(async () => new Response('{"data":[1]}')))
  // The settings are shared by all tests and keep their changes, so each value that a test alters
  // has to be set again here.
  configureHttp({ baseUrl: 'https://api.test', timeout: 30, loadingDelay: 10 })
})
afterEach(() => void vi.unstubAllGlobals())

it('encodes each query value once and leaves out missing ones', async () => {
  // The URL already has a query, so the values are joined with "&". Page 0 stays, as only null and
  // undefined are left out.
  expect(await http.get('/news?type=1', { query: { name: '王&李 100%', page: 0, area: undefined } })).toEqual({ data: [1] })
  expect(fetched.mock.calls[0]![0]).toBe('https://api.test/news?type=1&name=%E7%8E%8B%26%E6%9D%8E%20100%25&page=0')
})

it('sends an object as JSON and `URLSearchParams` as a form', async () => {
  await http.post('https://other.test/a', { name: '王' })
  await http.post('/b', new URLSearchParams({ key: '1', secret: '2' }))
  // `http` sets no content type for a form; building a `Request` from the same init shows the one
  // the platform derives from the body.
  expect(fetched.mock.calls.map(([url, init]) => [url, new Request('https://x.test', init).headers.get('content-type'), String(init!.body)])).toEqual([
    ['https://other.test/a', 'application/json', '{"name":"王"}'],
    ['https://api.test/b', expect.stringContaining('x-www-form-urlencoded'), 'key=1&secret=2'],
  ])
})

it.each([
  ['status 403', async () => new Response('{"message":"x"}', { status: 403 }), { status: 403, body: { message: 'x' }, message: '服务暂时不可用（403）', mayHaveArrived: false }],
  ['status 500', async () => new Response('{"message":"x"}', { status: 500 }), { status: 500, body: { message: 'x' }, message: '服务暂时不可用（500）', mayHaveArrived: true }],
  ['no network', async () => { throw new TypeError('Failed to fetch') }, { message: '网络连接失败，请检查网络', mayHaveArrived: true }],
  ['a timeout', (_: unknown, init?: RequestInit) => new Promise<never>((_, fail) => {
    // This promise settles only through the abort signal, which fires after the 30 ms set above.
    init!.signal!.addEventListener('abort', () => fail(new DOMException('aborted', 'AbortError')))
  }), { message: '请求超时，请稍后重试', mayHaveArrived: true }],
])('rejects with a message for users: %s', async (_, answer, failure) => {
  fetched.mockImplementation(answer)
  await expect(http.get('/a', { quiet: true })).rejects.toMatchObject(failure)
})

it('shows a loading indicator if the reply takes long', async () => {
  let answer!: (response: Response) => void
  fetched.mockReturnValue(new Promise(resolve => answer = resolve))
  configureHttp({ timeout: 5000 })
  const reply = http.get('/slow')
  await vi.waitFor(() => expect(document.body.textContent).toContain('加载中'), 5000)
  answer(new Response('{}'))
  await reply
  // The mask is removed before `reply` settles, so no further waiting is needed.
  expect(document.body.textContent).not.toContain('加载中')
})
