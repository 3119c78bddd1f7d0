import type { Reading } from './readings'
import { log, logError } from '@kit/log'
import { toast } from '@kit/messages'
import { openSocket } from '@kit/socket'
import { onScopeDispose, reactive } from 'vue'
import { group, isOf, isOn, isReading } from './readings'
import { settings } from './settings'

/** Of an output, with the moment at which it was so. */
export interface State { isOn: boolean, at: number }

/* The one connection to the device platform, shared by the pages that are open. */

export const line = reactive({
  /** "refused": the sign-in has failed, or is overdue. */
  state: 'closed' as 'closed' | 'connecting' | 'signedIn' | 'refused',
  token: '',
  /** What the connections have told of each output. */
  outputs: new Map<string, State>(),
})

const signInDeadline = 15_000

let socket: ReturnType<typeof openSocket> | undefined
const listeners = new Set<(reading: Reading) => void>()

/** Connects and signs in, unless that is done or under way. */
export function handshake() {
  if (!settings.greenhouseLayerId || !settings.deviceSocketUrl || line.state === 'connecting' || line.state === 'signedIn')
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
  line.state = 'connecting'
  // A socket may take minutes to notice that the network has gone.
  addEventListener('offline', logout)
  // A platform that stays silent must not pass for a live one. A late answer still signs in.
  setTimeout(() => {
    if (own === socket && line.state === 'connecting')
      line.state = 'refused'
  }, signInDeadline)

  own.onOpen(() => {
    log('WebSocket连接打开成功')
    own.send({ type: 'LOGIN', from: 'USER', userid: settings.deviceUserId, passwd: settings.devicePassword, secpasswd: settings.devicePassword })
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
    Object.assign(line, { state: isIn ? 'signedIn' : 'refused', token: isIn ? message.token ?? '' : '' })
  }
  else if (isReading(message)) {
    if (isOf(message, group.output))
      line.outputs.set(message.devname, { isOn: isOn(message), at: performance.now() })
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
  Object.assign(line, { state: 'closed', token: '' })
}

/** Gives a page the readings; the connection ends with the last page that does so. */
export function useDeviceSocket(listener: (reading: Reading) => void) {
  listeners.add(listener)
  handshake()
  onScopeDispose(() => {
    listeners.delete(listener)
    if (listeners.size)
      return
    logout()
    line.outputs.clear()
  })
}
