import type { Reading } from './readings'
import { log, logError } from '@kit/log'
import { toast } from '@kit/messages'
import { openSocket } from '@kit/socket'
import { onScopeDispose, reactive } from 'vue'
import { group, isOf, isOn, isReading } from './readings'
import { settings } from './settings'

/** Whether a device such as a fan was on, and at what time (`performance.now()`). */
export interface State { isOn: boolean, at: number }

/* The connection to the device platform. All open pages share it. */

export const connection = reactive({
  /** "refused": the sign-in has failed or timed out. */
  state: 'closed' as 'closed' | 'connecting' | 'signedIn' | 'refused',
  token: '',
  /** The last state received from each device that can be switched on and off (fan, pump, lamp), by its `devname`. */
  outputs: new Map<string, State>(),
})

const signInTimeout = 15_000

let socket: ReturnType<typeof openSocket> | undefined
const listeners = new Set<(reading: Reading) => void>()

/** Connects and signs in, unless already connected or connecting. */
export function handshake() {
  const isConfigured = settings.greenhouseLayerId && settings.deviceSocketUrl
  if (!isConfigured || connection.state === 'connecting' || connection.state === 'signedIn')
    return
  logout()
  try {
    connect()
  }
  catch (error) {
    logError('WebSocket连接打开失败，请检查！', error)
  }
}

function connect() {
  const own = socket = openSocket(settings.deviceSocketUrl)
  let hasComplained = false
  connection.state = 'connecting'
  // Log out at once when the phone goes offline: the socket may take minutes to notice it.
  addEventListener('offline', logout)
  // If the platform does not reply to the sign-in in time, set "refused": the page then says that its data are not
  // live. A late reply still signs in.
  setTimeout(() => {
    if (own === socket && connection.state === 'connecting')
      connection.state = 'refused'
  }, signInTimeout)

  own.onOpen(() => {
    log('WebSocket连接打开成功')
    own.send({
      type: 'LOGIN',
      from: 'USER',
      userid: settings.deviceUserId,
      passwd: settings.devicePassword,
      secpasswd: settings.devicePassword,
    })
  })
  own.onError(error => own === socket && logError('WebSocket连接打开失败，请检查！', error))
  own.onClose(() => {
    log('WebSocket 已关闭！')
    if (own === socket)
      logout()
  })
  own.onMessage((text) => {
    const message = parse(text)
    if (message) {
      receive(message)
    }
    else if (!hasComplained) {
      hasComplained = true
      toast('收到无法识别的设备数据，已忽略')
    }
  })
}

interface Message { type?: string, code?: number | string, token?: string }

function parse(text: string): Message | undefined {
  try {
    return JSON.parse(text)
  }
  catch {}
}

function receive(message: Message) {
  if (message.type === 'LOGIN') {
    const isIn = String(message.code) === '0'
    Object.assign(connection, { state: isIn ? 'signedIn' : 'refused', token: isIn ? message.token ?? '' : '' })
  }
  else if (isReading(message)) {
    if (isOf(message, group.output))
      connection.outputs.set(message.devname, { isOn: isOn(message), at: performance.now() })
    listeners.forEach(listener => listener(message))
  }
}

export function control(token: string, id: string | number) {
  socket?.send({ type: 'CONTROL', from: 'USER', id, token })
}

function logout() {
  removeEventListener('offline', logout)
  socket?.close()
  socket = undefined
  Object.assign(connection, { state: 'closed', token: '' })
}

/** Calls `listener` with each reading while the page is open. The connection closes with the last page that uses it. */
export function useDeviceSocket(listener: (reading: Reading) => void) {
  listeners.add(listener)
  handshake()
  onScopeDispose(() => {
    listeners.delete(listener)
    if (listeners.size)
      return
    logout()
    connection.outputs.clear()
  })
}
