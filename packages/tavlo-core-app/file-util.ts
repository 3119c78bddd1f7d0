// No page uses this file yet. It is for packages that are added later.
import type { FileDownloadResp } from '@proto/protobuf'
import type { ClientReadableStream } from '@proto/runtime'
import { offer } from '@kit/files'
import { log } from '@kit/log'

type Stream = ClientReadableStream<FileDownloadResp>

/**
 * Content types that are safe to open in the app. Others, such as HTML and SVG, may contain scripts that could read
 * the user's token.
 */
const viewable = /^(?:image\/(?!svg)|video\/|audio\/|text\/plain|application\/pdf)/

/** Helpers for file names, MIME types and files that arrive as a stream. */
export class FileUtil {
  MimeTypeTextList = {
    doc: 'application/msword',
    docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    ppt: 'application/vnd.ms-powerpoint',
    pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
    xls: 'application/vnd.ms-excel',
    xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    txt: 'text/plain',
    pdf: 'application/pdf',
    rtf: 'application/rtf',
    xml: 'application/xml',
  }

  MimeTypeVideoList = {
    'mp4': 'video/mp4',
    'swf': 'application/x-shockwave-flash',
    '3gp': 'video/3gpp',
    'wmv': 'video/x-ms-wmv',
    'mov': 'video/quicktime',
    'avi': 'video/x-msvideo',
  }

  MimeTypeImageList = {
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    bmp: 'image/bmp',
    gif: 'image/gif',
    png: 'image/png',
    tif: 'image/tiff',
  }

  MimeTypeAudioList = {
    mp3: 'audio/mpeg',
    wav: 'audio/x-wav',
    wma: 'audio/x-ms-wma',
  }

  MimeTypeZipList = {
    'zip': 'application/zip',
    'rar': 'application/x-rar-compressed',
    '7z': 'application/x-7z-compressed',
    'gz': 'application/x-gzip',
    'tar': 'application/x-tar',
  }

  MimeTypeList: Record<string, Record<string, string>> = {
    text: this.MimeTypeTextList,
    video: this.MimeTypeVideoList,
    image: this.MimeTypeImageList,
    audio: this.MimeTypeAudioList,
    zip: this.MimeTypeZipList,
  }

  static FileUtilInstance() {
    return new FileUtil()
  }

  /** Converts "10KB", "1.5M" or "2GB" to bytes. A text without a unit is returned unchanged. */
  static convertFileSize(text: string): number | string {
    const power = ['K', 'M', 'G'].findIndex(unit => text.includes(unit)) + 1
    if (!power)
      return text
    const unit = 'KMG'[power - 1]!
    return Number(text.replace(`${unit}B`, '').replace(unit, '')) * 1024 ** power
  }

  /**
   * Passes the object URL of the received file to `callback`, which has to revoke it. Without a callback, opens the
   * file if its type is `viewable`, otherwise downloads it.
   */
  static downloadStream(stream: Stream, callback?: (url: string, fileName: string) => void) {
    join(stream, (bytes, fileName, type) => {
      const url = URL.createObjectURL(new Blob([bytes], { type }))
      if (callback)
        callback(url, fileName)
      else if (viewable.test(type))
        window.open(url)
      else
        offer(url, fileName)
    })
  }

  static downloadStreamUint8Array(stream: Stream, callback: (bytes: Uint8Array, fileName: string) => void) {
    join(stream, callback)
  }

  static downloadStreamBase64(stream: Stream, callback: (base64: string, fileName: string) => void) {
    join(stream, (bytes, fileName) => {
      const text = Array.from(bytes, byte => String.fromCharCode(byte)).join('')
      callback(btoa(text), fileName)
    })
  }

  /** Converts categories and extensions, such as "image|pdf", to a list of MIME types joined by ",". */
  static acceptMimeType(names: string): string {
    const wanted = names.split('|')
    const categories = FileUtil.FileUtilInstance().MimeTypeList
    return [
      ...wanted.flatMap(name => Object.values(categories[name] ?? {})),
      ...Object.values(categories)
        .flatMap(Object.entries)
        .filter(([extension]) => wanted.includes(extension))
        .map(([, type]) => type),
    ].join(',')
  }

  static getFileName(name: string) {
    return name.slice(0, Math.max(0, name.lastIndexOf('.')))
  }

  /** The extension with its dot; the whole name if there is no dot. */
  static getExtension(name: string) {
    return name.slice(Math.max(0, name.lastIndexOf('.')))
  }

  static getExtensionName(name: string) {
    return name.slice(name.lastIndexOf('.') + 1)
  }
}

/** Joins the chunks of a stream and calls `done`, unless the stream has failed. */
function join(stream: Stream, done: (bytes: Uint8Array<ArrayBuffer>, fileName: string, contentType: string) => void) {
  const chunks: FileDownloadResp[] = []
  stream.on('data', chunk => chunks.push(chunk))
  // Remember a failure, because the event `end` follows even then.
  let failed = false
  stream.on('error', () => failed = true)
  stream.on('status', ({ code }) => {
    log(code)
    failed ||= code !== 0
  })
  stream.on('end', async () => {
    if (failed)
      return
    const last = chunks.at(-1)
    const file = new Blob(chunks.map(chunk => chunk.getBody() as Uint8Array<ArrayBuffer>))
    const bytes = new Uint8Array(await file.arrayBuffer())
    done(bytes, last?.getFileName() ?? '', last?.getContentType() ?? '')
  })
}
