/*
 * Runs `saveDownloaded` on both of its paths: a download link in the browser and `savePhoto` in
 * the native app. The picture's type becomes `image/jpeg` on both if the type sent does not start
 * with `image/`.
 */
import { expect, it, vi } from 'vitest'
import { saveDownloaded } from './save'

const savePhoto = vi.hoisted(() => vi.fn())
vi.mock('./in-package', () => ({ savePhoto }))

it.each([
  ['image/png', 'image/png', 'png'],
  ['image/svg+xml', 'image/svg+xml', 'svg'],
  ['application/octet-stream', 'image/jpeg', 'jpeg'],
  ['', 'image/jpeg', 'jpeg'],
])('saves a picture that is sent as "%s" with the type %s', async (sent, type, extension) => {
  const file = { url: 'blob:1', blob: new Blob(['x'], { type: sent }) }
  // The link is never added to the document, so the test reaches it through the mocked `click`.
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  await saveDownloaded(file)
  expect((click.mock.contexts[0] as HTMLAnchorElement).download).toMatch(new RegExp(`^\\d+\\.${extension}$`))
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  await saveDownloaded(file)
  expect(savePhoto.mock.lastCall![0].type).toBe(type)
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

it('refuses an error page that is sent in place of a picture', async () => {
  await expect(saveDownloaded({ url: 'blob:1', blob: new Blob(['<html>'], { type: 'text/html' }) })).rejects.toThrow('图片下载失败')
})
