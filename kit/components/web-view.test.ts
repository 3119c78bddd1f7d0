/*
 * Checks which addresses `WebView` loads in an iframe, how that iframe is confined, and when the
 * app asks the user to open a page in the browser instead. Each case mounts the component in a
 * detached element and looks at the result right after mounting.
 */
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import WebView from './WebView.vue'

// `undefined` means that there is no iframe at all. Paths of the app must stay below /hybrid/,
// also when "%2f" is read as a slash; other addresses need http or https.
it.each([
  ['https://www.example.com/a?b=%2F', 'https://www.example.com/a?b=%2F'],
  ['http://www.example.com', 'http://www.example.com/'],
  ['/hybrid/html/policy.html', new URL('hybrid/html/policy.html', document.baseURI).href],
  ['/hybrid/../index.html', undefined],
  ['/hybrid/..%2fupload/1.html', undefined],
  ['javascript:alert(1)', undefined],
  [' JavaScript:alert(1)', undefined],
  ['data:text/html,<script>alert(1)</script>', undefined],
  ['www.example.com', undefined],
])('for the URL %s, the iframe loads %s', (url, shown) => {
  const home = document.createElement('div')
  createApp(WebView, { url }).mount(home)
  expect(home.querySelector('iframe')?.src).toBe(shown)
})

it.each(['/policy.html', '/hybrid/..%2fupload/1.html'])('the document %s on the app\'s own host cannot read the user\'s token', (path) => {
  const home = document.createElement('div')
  createApp(WebView, { url: location.origin + path }).mount(home)
  // Without `allow-same-origin` the document gets an origin of its own, and so no access to the
  // app's storage.
  expect(home.querySelector('iframe')!.getAttribute('sandbox')).not.toMatch(/same-origin|escape/)
  expect(home.querySelector('button')).toBeNull()
})

const foreign = { url: 'https://www.example.com/' }
it.each([
  ['ios', undefined, foreign, false],
  ['ios', undefined, { ...foreign, confidential: true }, true],
  ['ios', undefined, { url: '/hybrid/html/policy.html' }, true],
  ['ios', undefined, { url: 'capacitor://localhost/policy.html' }, true],
  ['android', { addEventListener() {} }, foreign, true],
  // The bridge of an old web view, which answers to all frames.
  ['android', { postMessage() {} }, foreign, false],
])('in the package for %s with the bridge %o, the app shows the page %o itself: %s', (system, androidBridge, props, isShown) => {
  vi.stubGlobal('Capacitor', { getPlatform: () => system })
  vi.stubGlobal('androidBridge', androidBridge)
  // On iOS the app's own pages have the scheme `capacitor:`, so they count as its own only in
  // comparison with this location.
  vi.stubGlobal('location', new URL(system === 'ios' ? 'capacitor://localhost/' : 'https://localhost/'))
  const home = document.createElement('div')
  createApp(WebView, props).mount(home)
  // Comes before the checks, so that a failed one does not leave the stubs to later tests.
  vi.unstubAllGlobals()
  expect(!!home.querySelector('iframe')).toBe(isShown)
  expect(/请用浏览器打开这个网页.*用浏览器打开/.test(home.textContent!)).toBe(!isShown)
})
