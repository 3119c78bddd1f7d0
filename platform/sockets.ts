import type { Buffer } from 'node:buffer'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import { options } from './options'
import { onReset } from './reset'

/** The app's end of one connection. */
export interface Peer {
  query: Record<string, string>
  /** A record goes out as JSON. */
  send: (message: string | object) => void
  onMessage: (listener: (text: string) => unknown) => void
  onClose: (listener: () => unknown) => void
  close: () => void
}

const handlers = new Map<string, (peer: Peer) => unknown>()
const server = new WebSocketServer({ noServer: true })

/** Cuts every connection, as a lost line does. */
export const dropSockets = () => server.clients.forEach(socket => socket.terminate())

onReset(dropSockets)

/** Answers a WebSocket: `serveSocket('/outside/devices', peer => peer.onMessage(text => peer.send(text)))`. */
export function serveSocket(path: string, handler: (peer: Peer) => unknown) {
  if (handlers.has(path))
    throw new Error(`${path} is served twice`)
  handlers.set(path, handler)
}

/** Listens to a server's "upgrade". Sockets of other paths are left alone: Vite has one of its own. */
export function upgrade(request: IncomingMessage, line: Duplex, head: Buffer) {
  const { pathname, searchParams } = new URL(`http://here${request.url}`)
  const handler = handlers.get(pathname)
  if (!handler)
    return
  if (options.isDown(pathname))
    return void line.destroy()
  server.handleUpgrade(request, line, head, (socket) => {
    // A frame that a stand-in cannot read ends its connection, not the platform.
    function fail(error: unknown) {
      options.log(`${pathname}: ${error instanceof Error ? error.stack : error}`)
      socket.close(1011)
    }
    const attempt = (step: () => unknown) => void Promise.resolve().then(step).catch(fail)
    socket.on('error', fail)
    attempt(() => handler({
      query: Object.fromEntries(searchParams),
      send: message => socket.send(typeof message === 'string' ? message : JSON.stringify(message)),
      onMessage: listener => socket.on('message', data => attempt(() => listener(String(data)))),
      onClose: listener => socket.on('close', () => attempt(listener)),
      close: () => socket.close(),
    }))
  })
}
