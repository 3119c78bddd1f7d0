interface Options {
  query?: Record<string, unknown>
  headers?: Record<string, string>
  /** Shows no loading indicator. For requests in the background, and for pages that show an indicator of their own. */
  quiet?: boolean
}

const settings = {
  /** The prefix of URLs without a host. */
  baseUrl: '',
  /** In ms: how long a request may take before the loading indicator appears. */
  loadingDelay: 800,
  timeout: 30_000,
}

export class HttpError extends Error {
  /** `mayHaveArrived`: the service may have done what was requested, although no valid reply has arrived. */
  constructor(message: string, readonly mayHaveArrived: boolean, readonly status = 0, readonly body?: unknown) {
    super(message)
  }
}

export function configureHttp(changes: Partial<typeof settings>) {
  Object.assign(settings, changes)
}

/**
 * Plain HTTP requests. They resolve to the JSON of the reply, or to its text if it is not JSON. They reject with an
 * `HttpError`, whose message can be shown to users.
 */
export const http = {
  get: <T = any>(url: string, options?: Options) => request<T>('GET', url, undefined, options),
  /** Sends an object as JSON, and `new URLSearchParams({...})` as a form. */
  post: <T = any>(url: string, body?: object, options?: Options) => request<T>('POST', url, body, options),
}

async function request<T>(
  method: string,
  url: string,
  body: object | undefined,
  { query, headers, quiet }: Options = {},
) {
  const isForm = body instanceof URLSearchParams || body instanceof FormData
  const work = send<T>(fullUrl(url, query), {
    method,
    headers: body && !isForm ? { 'content-type': 'application/json', ...headers } : headers,
    body: isForm ? body : body && JSON.stringify(body),
  })
  return quiet ? work : showLoading(work)
}

async function send<T>(url: string, init: RequestInit): Promise<T> {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), settings.timeout)
  const wasOnline = navigator.onLine
  try {
    const response = await fetch(url, { ...init, signal: abort.signal })
    const reply = parse(await response.text())
    if (!response.ok)
      throw new HttpError(`服务暂时不可用（${response.status}）`, response.status >= 500, response.status, reply)
    return reply
  }
  catch (error) {
    if (error instanceof HttpError)
      throw error
    throw new HttpError(abort.signal.aborted ? '请求超时，请稍后重试' : '网络连接失败，请检查网络', wasOnline)
  }
  finally {
    clearTimeout(timer)
  }
}

function fullUrl(url: string, query: Options['query'] = {}) {
  const start = /^(?:[a-z]+:)?\/\//i.test(url) ? url : settings.baseUrl + url
  const values = Object.entries(query)
    .filter(([, value]) => value != null)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
  return values.length ? `${start}${start.includes('?') ? '&' : '?'}${values.join('&')}` : start
}

function parse(text: string) {
  try {
    return JSON.parse(text)
  }
  catch {
    return text
  }
}

async function showLoading<T>(work: Promise<T>) {
  let close: (() => void) | undefined
  let ended = false
  const timer = setTimeout(async () => {
    const { loading } = await import('./messages/feedback')
    if (!ended)
      close = loading('加载中')
  }, settings.loadingDelay)
  try {
    return await work
  }
  finally {
    ended = true
    clearTimeout(timer)
    close?.()
  }
}
