import { logError } from './log'

/** Opens a WebSocket connection. If it breaks, it does not reconnect by itself. */
export function openSocket(url: string) {
  const socket = new WebSocket(url)
  return {
    onOpen: (listener: () => void) => socket.addEventListener('open', listener),
    onMessage: (listener: (text: string) => void) => socket.addEventListener('message', event => listener(event.data)),
    onError: (listener: (error: Event) => void) => socket.addEventListener('error', listener),
    onClose: (listener: () => void) => socket.addEventListener('close', listener),
    /** Sends an object as JSON. If the connection is not open, it only logs an error. */
    send(message: string | object) {
      if (socket.readyState !== WebSocket.OPEN)
        return logError('WebSocket 未连接，消息未发送')
      socket.send(typeof message === 'string' ? message : JSON.stringify(message))
    },
    close: () => socket.close(),
  }
}
