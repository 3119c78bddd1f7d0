interface UploadOptions {
  /** The name of the form field that contains the file. */
  part?: string
  headers?: Record<string, string>
  /** In ms; by default there is no timeout. */
  timeout?: number
}

/** Posts the file and fields as a multipart form. Resolves with any HTTP status; rejects only if no reply arrives. */
export async function upload(
  url: string,
  file: Blob,
  fields: Record<string, string> = {},
  { part = 'file', headers, timeout = 0 }: UploadOptions = {},
) {
  const form = new FormData()
  Object.entries(fields).forEach(([name, value]) => form.append(name, value))
  form.append(part, file, file instanceof File ? file.name : 'file')
  const request = await send('POST', url, { body: form, headers, prepare: request => request.timeout = timeout })
  return { status: request.status, body: request.responseText }
}

/**
 * Downloads a file. With status 200, `url` is an object URL: release it by `URL.revokeObjectURL(url)`. With any other
 * status it is "".
 * `onProgress` is first called with 0 bytes, when the server responds; `total` is 0 while it is unknown. `signal`
 * cancels the download.
 */
export async function download(url: string, onProgress?: (done: number, total: number) => void, signal?: AbortSignal) {
  const request = await send('GET', url, { prepare: (request) => {
    request.responseType = 'blob'
    abortWhenStalled(request)
    signal?.addEventListener('abort', () => request.abort())
    request.onreadystatechange = () => request.readyState === XMLHttpRequest.HEADERS_RECEIVED && onProgress?.(0, 0)
    request.onprogress = event => onProgress?.(event.loaded, event.total)
  } })
  const blob: Blob = request.response
  return { status: request.status, blob, url: request.status === 200 ? URL.createObjectURL(blob) : '' }
}

function abortWhenStalled(request: XMLHttpRequest) {
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(() => request.abort(), 30_000)
  }
  request.addEventListener('loadstart', wait)
  request.addEventListener('progress', wait)
  request.addEventListener('loadend', () => clearTimeout(timer))
}

interface Request { body?: FormData, headers?: Record<string, string>, prepare: (request: XMLHttpRequest) => void }

function send(method: string, url: string, { body, headers = {}, prepare }: Request) {
  return new Promise<XMLHttpRequest>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open(method, url)
    Object.entries(headers).forEach(([name, value]) => request.setRequestHeader(name, value))
    request.onload = () => resolve(request)
    request.onerror = () => reject(new Error('网络连接失败，请检查网络'))
    request.ontimeout = request.onabort = () => reject(new Error('网络太慢，请稍后重试'))
    prepare(request)
    request.send(body)
  })
}
