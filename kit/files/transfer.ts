type Progress = (done: number, total: number) => void

interface UploadOptions {
  /** The name of the part that carries the file. */
  part?: string
  headers?: Record<string, string>
  /** In ms; without it the upload takes as long as it takes. */
  timeout?: number
  onProgress?: Progress
}

/** Posts the file with its fields as a multipart form. Any HTTP status is an answer; only a broken connection fails. */
export async function upload(url: string, file: Blob, fields: Record<string, string> = {}, { part = 'file', headers, timeout = 0, onProgress }: UploadOptions = {}) {
  const form = new FormData()
  Object.entries(fields).forEach(([name, value]) => form.append(name, value))
  form.append(part, file, file instanceof File ? file.name : 'file')
  const request = await send('POST', url, { body: form, headers, prepare: (request) => {
    request.timeout = timeout
    // Only where it is wanted: a listener here makes the browser ask another host for leave first, which not every server answers.
    if (onProgress)
      request.upload.onprogress = event => onProgress(event.loaded, event.total)
  } })
  return { status: request.status, body: request.responseText }
}

/**
 * Fetches a file. With status 200 `url` shows or plays it until `URL.revokeObjectURL(url)`; any other status is an answer without a file.
 * `onProgress` is first called with 0 bytes, when the server answers; `total` is 0 while unknown.
 */
export async function download(url: string, onProgress?: Progress) {
  const request = await send('GET', url, { prepare: (request) => {
    request.responseType = 'blob'
    endWhenStill(request)
    request.onreadystatechange = () => request.readyState === XMLHttpRequest.HEADERS_RECEIVED && onProgress?.(0, 0)
    request.onprogress = event => onProgress?.(event.loaded, event.total)
  } })
  const blob: Blob = request.response
  return { status: request.status, blob, url: request.status === 200 ? URL.createObjectURL(blob) : '' }
}

/** A download may take long, but one that brings nothing more would keep its user waiting for ever. */
function endWhenStill(request: XMLHttpRequest) {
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
