/*
 * Gives the app the greenhouse's readings, switches and cameras over HTTP, and then keeps the
 * readings moving over a socket. Both paths build their messages with `measure` and `stateOf`, so
 * a reading looks the same whichever way it arrives. A connection must sign in before it receives
 * anything further or can switch a device. The set `running` holds the switch states for all
 * connections, and a reset restores it to its first state.
 */
import type { HttpCall } from '../http'
import type { Peer } from '../sockets'
import { dateText, now } from '../clock'
import { COUNTY } from '../county'
import { serveHttp } from '../http'
import { freshId } from '../ids'
import { onReset } from '../reset'
import { setSettings } from '../settings'
import { serveSocket } from '../sockets'
import { channels } from './video-cloud'

/*
 * Simulates two services: the greenhouse's back end, and the device platform, which sends the readings to the app and
 * switches the devices.
 */

const greenhouseLayerId = `${COUNTY}_0013_01`
const account = { deviceUserId: 'greenhouse', devicePassword: 'development' }
setSettings(({ sockets }) => ({ greenhouseLayerId, deviceSocketUrl: `${sockets}/outside/devices`, ...account }))

type Sensor = [
  monid: string,
  devname: string,
  usual: number,
  unitname: string,
  min: number,
  max: number,
  advice?: string,
]

function soil(point: string, wetness: number): Sensor[] {
  return [
    [`${point}_01`, '土壤温度', 19.5, '°C', 15, 25],
    [`${point}_02`, '土壤湿度', wetness, '%RH', 40, 70],
    [`${point}_03`, '土壤氮', 126, 'mg/kg', 90, 200],
    [`${point}_04`, '电导率', 860, 'us/cm', 400, 1500],
  ]
}
const sensors: Sensor[] = [
  ['01_01_01', '空气温度', 24.6, '°C', 18, 30],
  ['01_01_02', '空气湿度', 68, '%RH', 50, 80],
  ['01_01_03', '光照', 16400, 'Lux', 20000, 50000, '收起卷帘，或打开补光灯'],
  ['01_01_04', '二氧化碳', 2910, 'ppm', 400, 1500, '打开风机通风'],
  ...soil('01_02', 56),
  ...soil('01_03', 47),
  ['01_03_05', '信号强度', -67, 'dbm', -90, -40],
]

/**
 * Rounds to a whole number if the usual value is whole, and to one decimal otherwise: 24.6 with a
 * drift of 0.025 becomes 25.2. `eventlevel` is 1 outside the range from `min` to `max`, so light
 * at 16400 Lux, below 20000, raises an alarm.
 */
function measure([monid, devname, usual, unitname, min, max, issure = '']: Sensor, drift = 0) {
  const figure = Number((usual * (1 + drift)).toFixed(Number.isInteger(usual) ? 0 : 1))
  const eventlevel = Number(figure < min || figure > max)
  return {
    type: 'DEVDATA',
    monid,
    devname,
    devcode: monid.replaceAll('_', ''),
    value: figure + unitname,
    unitname,
    min,
    max,
    eventlevel,
    issure,
    date: dateText(),
  }
}

const outputs = ['风机', '卷帘', '补光灯', '水泵']
const controls = outputs.flatMap((output, index) =>
  ['关', '开'].map((action, on) => ({ id: `02_0${index + 1}_${on}`, name: `${output}-${action}` })),
)

/** The devices that are switched on. */
export const running = new Set(['水泵'])
/** The connections that have signed in. They receive the readings. */
export const listeners = new Set<Peer>()

onReset(() => {
  running.clear()
  running.add('水泵')
})

/**
 * Borrows the shape of a reading. The zeros keep `eventlevel` at 0, and the switch state then
 * replaces the value. The first output, 风机, gets the id `02_01`, which is also the start of its
 * control ids.
 */
function stateOf(devname: string) {
  const monid = `02_0${outputs.indexOf(devname) + 1}`
  return { ...measure([monid, devname, 0, '', 0, 0]), value: running.has(devname) ? '开' : '关' }
}

/**
 * Splits the control's name to find the device and the action: `02_04_0` is "水泵-关", which removes
 * 水泵 from `running`. An unknown id changes nothing.
 */
function operate(id: string) {
  const [output, action] = controls.find(entry => entry.id === id)?.name.split('-') ?? []
  if (!output)
    return
  running[action === '开' ? 'add' : 'delete'](output)
  // Send the new state after a second, because a real device also needs a moment to switch.
  setTimeout(() => listeners.forEach(peer => peer.send(stateOf(output))), 1000).unref()
}

serveSocket('/outside/devices', (peer) => {
  const token = freshId()
  let turn = 0
  // `turn` advances only while the connection is signed in, so the first reading sent is the first
  // sensor's. The sine keeps the drift within 2.5 percent either way.
  const sendNext = () =>
    listeners.has(peer) && peer.send(measure(sensors[turn++ % sensors.length]!, Math.sin(now() / 60_000) / 40))
  const timer = setInterval(sendNext, 5000).unref()

  peer.onMessage((text) => {
    const message = JSON.parse(text)
    if (message.type === 'LOGIN') {
      const isKnown = message.userid === account.deviceUserId
        && [message.passwd, message.secpasswd].every(given => given === account.devicePassword)
      peer.send(isKnown ? { type: 'LOGIN', code: 0, token } : { type: 'LOGIN', code: 1 })
      if (isKnown)
        listeners.add(peer)
    }
    // The token belongs to this connection and is sent only after a successful sign-in, so a token
    // from another connection switches nothing.
    if (message.type === 'CONTROL' && message.token === token)
      operate(message.id)
  })
  // Without this, the timer would go on running and `operate` would still send to the closed
  // connection.
  peer.onClose(() => {
    clearInterval(timer)
    listeners.delete(peer)
  })
})

function ofGreenhouse(answer: () => object) {
  return ({ query }: HttpCall) => query.layerid === greenhouseLayerId ? answer() : { code: 404, msg: '大棚不存在' }
}

export default serveHttp({
  'GET /greenhouse/getmonitorData': ofGreenhouse(() => [
    ...sensors.map(sensor => measure(sensor)),
    ...outputs.map(stateOf),
  ]),
  'GET /greenhouse/getControllist': ofGreenhouse(() => ({ code: 200, data: controls })),
  'GET /greenhouse/getCarmeraList': ofGreenhouse(() => [{ data: channels }]),
})
