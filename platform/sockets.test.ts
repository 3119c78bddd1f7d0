// @vitest-environment node
import { once } from 'node:events'
import { afterAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { serveSocket } from './sockets'
import { startPlatform } from './testing'

const { url, close } = await startPlatform()
afterAll(close)

// The reply's key comes from the connection's query, so `name=twice` and the text 21 give
// {"twice":42}.
serveSocket('/outside/double', peer => peer.onMessage(text => peer.send({ [peer.query.name!]: JSON.parse(text) * 2 })))

it('closes only the connection that has sent an invalid message', async () => {
  const [good, bad] = [1, 2].map(() => new WebSocket(`${url.replace('http', 'ws')}/outside/double?name=twice`)) as [WebSocket, WebSocket]
  await Promise.all([once(good, 'open'), once(bad, 'open')])
  // JSON.parse throws at this text inside the listener. `upgrade` catches that and closes this
  // socket alone with 1011.
  bad.send('{half')
  expect((await once(bad, 'close'))[0]).toBe(1011)
  good.send('21')
  expect(String((await once(good, 'message'))[0])).toBe('{"twice":42}')
})
