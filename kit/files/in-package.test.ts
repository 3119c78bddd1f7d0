/*
 * Checks `openFile` against a mocked file system that keeps a list of pieces: `writeFile` starts
 * it anew, `appendFile` adds to it, and `open` copies what is there at that moment.
 */
import { Buffer } from 'node:buffer'
import { randomBytes } from 'node:crypto'
import { expect, it, vi } from 'vitest'
import { openFile } from './in-package'

const phone = vi.hoisted(() => ({ file: [] as string[], opened: [] as string[] }))

vi.mock('@capacitor-community/media', () => ({ Media: {} }))
vi.mock('@capacitor-community/file-opener', () => ({ FileOpener: { open: async () => phone.opened = [...phone.file] } }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: {
    async writeFile({ data }: { data: string }) {
      phone.file = [data]
      return { uri: 'file:///cache/app.apk' }
    },
    appendFile: async ({ data }: { data: string }) => phone.file.push(data),
  },
}))

// The sizes give one short piece; exactly one full piece, so no append; and three pieces, the last
// half full.
it.for([10, 2 ** 20, 2.5 * 2 ** 20])('writes all %i bytes of a file before it opens the file, and overwrites an older file of the same name', async (size) => {
  const bytes = randomBytes(size)
  phone.file = ['b2xk']
  await openFile(new Blob([bytes]), 'app.apk', 'application/vnd.android.package-archive')
  // Each piece is decoded by itself, as a full one ends in Base64 padding: 2 ** 20 is not
  // divisible by 3.
  expect(Buffer.concat(phone.opened.map(piece => Buffer.from(piece, 'base64'))).equals(bytes)).toBe(true)
})
