import type { Point } from './gcj02'
import type { Position } from './position'
import { log, logError } from '../log'
import { alert } from '../messages/feedback'
import { distanceText } from './distance'
import { call } from './open-url'
import { currentPosition, mayReadPosition } from './position'
import { openSettings } from './runtime'

/** The current position or, with a `target`, the distance to it as a text ("350m"). */
export async function getLocation(target?: Partial<Point>): Promise<Position | string> {
  const position = await currentPosition()
  log('当前经纬度信息：', position)
  if (!target || !Object.keys(target).length)
    return position
  const text = distanceText(position, target as Point)
  if (!text)
    throw new Error('计算错误')
  log('距离：', text)
  return text
}

/** Writes the phone's position to the log. If the user does not let the app read it, opens the phone's settings. */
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
