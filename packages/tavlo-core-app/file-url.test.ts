/*
 * Checks `thumbUrl` with a fixed base URL: the first non-empty id gets the resize parameters, a
 * missing height is left out, and full URLs stay unchanged.
 */
import { expect, it, vi } from 'vitest'
import { thumbUrl } from './file-url'

vi.mock('./config', () => ({ config: { uploadFileBaseUrl: '/download/' } }))

it.each([
  ['a,b', 100, '/download/a?width=200&height=100&thumbType=resize'],
  [',b', undefined, '/download/b?width=200&thumbType=resize'],
  ['https://example.com/a.png', 100, 'https://example.com/a.png'],
  ['', 100, ''],
  [undefined, 100, ''],
])('returns the thumbnail URL of %j, with the height %s: "%s"', (ids, height, url) => {
  expect(thumbUrl(ids, 200, height)).toBe(url)
})
