/*
 * Checks the static helpers of `FileUtil` for sizes, MIME types and file names, and how it joins a
 * stream. The stream is a plain object that records listeners, which `download` then calls in the
 * order data, status or error, end.
 */
import { FileDownloadResp } from '@proto/protobuf'
import { expect, it, vi } from 'vitest'
import { FileUtil } from './file-util'

// Only capital units count: "1.5M" is 1.5 * 1024 ** 2 = 1572864, while "10kb" comes back as text.
it.each([
  ['10KB', 10240],
  ['10 K', 10240],
  ['1.5M', 1572864],
  ['2GB', 2147483648],
  ['500', '500'],
  ['10kb', '10kb'],
])('converts the file size %s to %s', (text, size) => {
  expect(FileUtil.convertFileSize(text)).toBe(size)
})

// "zip" is both a category and an extension, so application/zip appears twice; "nonsense" matches
// neither and adds nothing.
it('lists the MIME types of categories ("zip") before those of extensions ("pdf"), and keeps duplicates', () => {
  expect(FileUtil.acceptMimeType('jpg|jpeg')).toBe('image/jpeg,image/jpeg')
  expect(FileUtil.acceptMimeType('pdf|zip|nonsense')).toBe('application/zip,application/x-rar-compressed,application/x-7z-compressed,application/x-gzip,application/x-tar,application/pdf,application/zip')
})

it.each([
  ['report.final.pdf', ['report.final', '.pdf', 'pdf']],
  ['report', ['', 'report', 'report']],
])('splits the file name %s into name and extension', (name, parts) => {
  expect([FileUtil.getFileName(name), FileUtil.getExtension(name), FileUtil.getExtensionName(name)]).toEqual(parts)
})

/** Sends three chunks, the given events and the end of the stream to `downloadStreamBase64`. Returns the calls of its callback. */
function download(events: Record<string, { code: number }>) {
  const listeners: Record<string, (value?: unknown) => unknown> = {}
  const stream = { on: (event: string, listener: () => void) => listeners[event] = listener }
  const received = vi.fn()
  FileUtil.downloadStreamBase64(stream as never, received)
  // The middle chunk is empty and must not disturb the bytes 255, 1, 2, 3, 4. The file name comes
  // from the last chunk.
  for (const [fileName, bytes] of [['a', [255, 1]], ['b', []], ['c', [2, 3, 4]]] as const)
    listeners.data!(new FileDownloadResp().setFileName(fileName).setBody(new Uint8Array(bytes)))
  for (const [event, value] of Object.entries(events))
    listeners[event]?.(value)
  // The `end` listener is async, so the calls can only be read once its promise is fulfilled.
  return Promise.resolve(listeners.end!()).then(() => received.mock.calls)
}

it.each([
  ['joins the chunks of a stream', { status: { code: 0 } }, [['/wECAwQ=', 'c']]],
  ['does not call back if the service reports a failure', { status: { code: 13 } }, []],
  ['does not call back if the connection breaks', { error: { code: 14 } }, []],
])('%s', async (_, events, calls) => {
  expect(await download(events)).toEqual(calls)
})
