import { expect, it } from 'vitest'
import { createApp } from 'vue'
import WebView from './WebView.vue'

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
  expect(home.querySelector('iframe')!.getAttribute('sandbox')).not.toMatch(/same-origin|escape/)
  expect(home.querySelector('button')).toBeNull()
})
