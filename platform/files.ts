import { Buffer } from 'node:buffer'
import { Failure } from './failure'
import { freshId, stableId } from './ids'
import { table } from './table'

interface StoredFile {
  fileId: string
  fileName: string
  contentType: string
  body: Uint8Array
}

export const files = table<StoredFile>('files')

/** The types of pictures that users may upload, with the first bytes of each. */
const kinds: [contentType: string, extension: string, start: RegExp][] = [
  ['image/png', 'png', /^\x89PNG/],
  ['image/jpeg', 'jpg', /^\xFF\xD8\xFF/],
  ['image/gif', 'gif', /^GIF8/],
  ['image/webp', 'webp', /^RIFF.{4}WEBP/s],
]

/** Stores a picture under a new id. Its type is detected from the content, not from the file name. */
export function storePicture(body: Uint8Array, fileName = '') {
  const start = Buffer.from(body.subarray(0, 16)).toString('latin1')
  const kind = kinds.find(([,, pattern]) => pattern.test(start))
  if (!kind)
    throw new Failure(3, '只能上传图片')
  const fileId = freshId()
  return files.add({ fileId, fileName: fileName || `${fileId}.${kind[1]}`, contentType: kind[0], body })
}

const drawings = new Map<string, { title: string, draw: () => string }>()

/** Returns the id of an SVG picture. `draw` is called when the picture is requested. */
export function drawnPicture(title: string, draw: () => string) {
  const fileId = stableId('picture', title)
  drawings.set(fileId, { title, draw })
  return fileId
}

/** Returns the id of a picture for seed data: `picUrl: picture('杏花节')`. */
export const picture = (title: string) => drawnPicture(title, () => landscape(title))

/** Finds a file by its id. Slashes before the id are ignored. */
export function findFile(path: string): StoredFile {
  const fileId = path.replace(/^\/+/, '')
  const drawing = drawings.get(fileId)
  return drawing
    ? { fileId, fileName: `${drawing.title}.svg`, contentType: 'image/svg+xml', body: Buffer.from(drawing.draw()) }
    : files.get(fileId)
}

/** Draws a landscape as SVG. The title decides the colours. */
function landscape(title: string) {
  const hue = [...title].reduce((sum, letter) => sum + letter.codePointAt(0)!, 0) % 360
  const text = title.replace(/[<>&]/g, '')
  // Shrink long titles, so that they stay visible where lists crop the picture at the sides.
  const size = Math.min(30, 390 / [...title].length)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 400">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${200 + hue % 40} 70% 70%)"/><stop offset="1" stop-color="hsl(45 80% 90%)"/></linearGradient>
<path fill="url(#sky)" d="M0 0h600v400H0z"/><circle cx="${120 + hue}" cy="90" r="38" fill="#fff6d5"/>
<path fill="hsl(${110 + hue % 50} 30% 55%)" d="M0 230Q${100 + hue % 90} 110 260 210T600 190V400H0z"/>
<path fill="hsl(${70 + hue % 60} 45% 48%)" d="M0 290Q170 220 330 275T600 255V400H0z"/>
<path fill="hsl(${hue % 60 + 30} 60% 52%)" d="M0 340Q220 290 600 330V400H0z"/>
<style>@media(max-width:${Math.ceil(5400 / size)}px){text{display:none}}</style>
<text x="300" y="310" fill="#fff" font-family="sans-serif" font-size="${size}" text-anchor="middle">${text}</text></svg>`
}

export const extension = (fileName: string) => fileName.split('.').at(-1)

/** Splits a file into the messages of a stream. */
export function* inChunks({ fileName, contentType, body }: Omit<StoredFile, 'fileId'>, size = 64 * 1024) {
  for (let start = 0; start < body.length; start += size) {
    yield {
      body: Buffer.from(body.subarray(start, start + size)).toString('base64'),
      fileName,
      contentType,
      fileExt: extension(fileName),
      fileSize: body.length,
      filePart: start / size + 1,
    }
  }
}
