// @vitest-environment node
import { once } from 'node:events'
import { afterAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { serveSocket } from './sockets'
import { startPlatform } from './testing'

const { url, close } = await startPlatform()
afterAll(close)

serveSocket('/outside/double', peer => peer.onMessage(text => peer.send({ [peer.query.name!]: JSON.parse(text) * 2 })))

it('answers messages, and after an invalid one closes only that connection', async () => {
  const [good, bad] = [1, 2].map(() => new WebSocket(`${url.replace('http', 'ws')}/outside/double?name=twice`))
  await Promise.all([once(good, 'open'), once(bad, 'open')])
  bad.send('{half')
  expect((await once(bad, 'close'))[0]).toBe(1011)
  good.send('21')
  expect(String((await once(good, 'message'))[0])).toBe('{"twice":42}')
})
