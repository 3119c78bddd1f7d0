import type { Buffer } from 'node:buffer'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import { options } from './options'
import { onReset } from './reset'

/** A WebSocket connection to the app. `serveSocket` passes it to the handler. */
export interface Peer {
  query: Record<string, string>
  /** Objects are sent as JSON. */
  send: (message: string | object) => void
  onMessage: (listener: (text: string) => unknown) => void
  onClose: (listener: () => unknown) => void
  close: () => void
}

const handlers = new Map<string, (peer: Peer) => unknown>()
const server = new WebSocketServer({ noServer: true })

/** Cuts all connections, as a network failure does. */
export const dropSockets = () => server.clients.forEach(socket => socket.terminate())

onReset(dropSockets)

/**
 * Registers a handler for WebSocket connections:
 * `serveSocket('/outside/devices', peer => peer.onMessage(text => peer.send(text)))`.
 */
export function serveSocket(path: string, handler: (peer: Peer) => unknown) {
  if (handlers.has(path))
    throw new Error(`${path} is served twice`)
  handlers.set(path, handler)
}

/**
 * Opens a WebSocket at a server's "upgrade" event. Ignores paths without a handler, because Vite's own WebSocket may
 * use the same server.
 */
export function upgrade(request: IncomingMessage, stream: Duplex, head: Buffer) {
  const { pathname, searchParams } = new URL(`http://here${request.url}`)
  const handler = handlers.get(pathname)
  if (!handler)
    return
  if (options.isDown(pathname))
    return void stream.destroy()
  server.handleUpgrade(request, stream, head, (socket) => {
    // If a handler throws, for example at invalid JSON, close only its connection.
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
