import { FileDownloadResp } from '@proto/protobuf'
import { expect, it } from 'vitest'
import { FileUtil } from './file-util'

it.each([
  ['10KB', 10240],
  ['10 K', 10240],
  ['1.5M', 1572864],
  ['2GB', 2147483648],
  ['500', '500'],
  ['10kb', '10kb'],
])('reads the size %s', (text, size) => {
  expect(FileUtil.convertFileSize(text)).toBe(size)
})

it('lists MIME types of categories first, then of extensions, doubles included', () => {
  expect(FileUtil.acceptMimeType('jpg|jpeg')).toBe('image/jpeg,image/jpeg')
  expect(FileUtil.acceptMimeType('pdf|zip|nonsense')).toBe('application/zip,application/x-rar-compressed,application/x-7z-compressed,application/x-gzip,application/x-tar,application/pdf,application/zip')
})

it.each([
  ['report.final.pdf', ['report.final', '.pdf', 'pdf']],
  ['report', ['', 'report', 'report']],
])('splits the name %s', (name, parts) => {
  expect([FileUtil.getFileName(name), FileUtil.getExtension(name), FileUtil.getExtensionName(name)]).toEqual(parts)
})

it('joins the chunks of a stream', async () => {
  const listeners: Record<string, (value?: any) => void> = {}
  const stream = { on: (event: string, listener: () => void) => listeners[event] = listener } as any
  const file = new Promise(resolve => FileUtil.downloadStreamBase64(stream, (...content) => resolve(content)))
  for (const [fileName, bytes] of [['a', [255, 1]], ['b', []], ['c', [2, 3, 4]]] as const)
    listeners.data!(new FileDownloadResp().setFileName(fileName).setBody(new Uint8Array(bytes)))
  listeners.end!()
  expect(await file).toEqual(['/wECAwQ=', 'c'])
})
