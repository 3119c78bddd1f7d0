import type { Point } from './gcj02'
import type { Position } from './position'
import { alert } from '../feedback'
import { log, logError } from '../log'
import { call } from './open-url'
import { currentPosition, mayReadPosition } from './position'
import { openSettings } from './runtime'

/** The current position or, with a target, the distance to it as a text. */
export async function getLocation(target?: Partial<Point>): Promise<Position | string> {
  const position = await currentPosition()
  log('当前经纬度信息：', position)
  if (!target || !Object.keys(target).length)
    return position
  const km = distance(position, target as Point)
  if (Number.isNaN(km))
    throw new Error('计算错误')
  const text = km < 1 ? `${Math.round(km * 10000) / 10}m` : `${km.toFixed(1)}km`
  log('距离：', text)
  return text
}

/** Reads the position where the user allows it, else leads him to the settings. */
export async function getLocation1(target?: Partial<Point>) {
  if (await mayReadPosition())
    return void getLocation(target).catch(logError)
  if (await mayReadPosition({ ask: true }))
    return void getLocation().catch(logError)
  await alert('请授权位置', { title: '提示', confirmText: '确认授权' })
  await openSettings()
}

export async function callSeler(phone: string) {
  log(await call(phone) ? '调用成功!' : '调用失败!')
}

/** On the earth's surface, in km with 4 decimals. */
function distance(from: Point, to: Point) {
  const [latitude1, longitude1, latitude2, longitude2] = [from.latitude, from.longitude, to.latitude, to.longitude]
    .map(degrees => Number(degrees) * Math.PI / 180) as [number, number, number, number]
  const chord = Math.sin((latitude1 - latitude2) / 2) ** 2
    + Math.cos(latitude1) * Math.cos(latitude2) * Math.sin((longitude1 - longitude2) / 2) ** 2
  return Math.round(2 * Math.asin(Math.sqrt(chord)) * 6378.137 * 10000) / 10000
}
