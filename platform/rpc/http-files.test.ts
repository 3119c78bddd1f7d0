/*
 * Uploads a picture to a running platform over HTTP and reads it back, byte for byte, from each
 * download address. It also checks that content which is no picture gets 400, and a path outside
 * the store 404.
 */
import { Buffer } from 'node:buffer'
import { afterAll, expect, it } from 'vitest'
import { png } from '../png'
import { startPlatform } from '../testing'

const { url, close } = await startPlatform()

afterAll(close)

async function upload(content: Uint8Array, fileName: string) {
  const body = new FormData()
  body.append('anyfile', new Blob([new Uint8Array(content)]), fileName)
  // Left empty, so the server falls back to the name of the file part.
  body.append('anyfileFileName', '')
  body.append('fileDir', 'app')
  return fetch(`${url}/qelt/uploadcloud.jhtml`, { method: 'POST', body })
}

it('stores uploaded pictures and refuses other files', async () => {
  const picture = png(20, 10, x => x * 10)
  const { anyfileTempPathName: id } = await (await upload(picture, '../../etc/passwd')).json()
  // A width or a doubled slash must not change the result.
  for (const path of [`/download/${id}?width=80`, `/private/preview/${id}`, `/private/preview//${id}?width=100`]) {
    const reply = await fetch(url + path)
    expect(reply.headers.get('content-type')).toBe('image/png')
    expect(Buffer.from(await reply.arrayBuffer()).equals(picture)).toBe(true)
  }
  expect((await upload(Buffer.from('<script>'), 'a.png')).status).toBe(400)
  expect((await fetch(`${url}/private/preview/..%2F..%2Fpackage.json`)).status).toBe(404)
})
