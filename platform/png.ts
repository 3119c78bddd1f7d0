import { Buffer } from 'node:buffer'
import { crc32, deflateSync } from 'node:zlib'

/** Creates a grey PNG picture. `shade` returns the shade of each point, from 0 (black) to 255 (white). */
export function png(width: number, height: number, shade: (x: number, y: number) => number) {
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header[8] = 8
  // The first byte of each row is its filter type. 0 means none.
  const points = Buffer.alloc((width + 1) * height)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++)
      points[y * (width + 1) + x + 1] = shade(x, y)
  }
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1A\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(points)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function chunk(name: string, data: Buffer) {
  const content = Buffer.concat([Buffer.from(name), data])
  const size = Buffer.alloc(4)
  size.writeUInt32BE(data.length)
  const check = Buffer.alloc(4)
  check.writeUInt32BE(crc32(content))
  return Buffer.concat([size, content, check])
}
