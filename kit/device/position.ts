import type { PermissionState } from '@capacitor/core'
import type { Address } from './addresses'
import type { Point } from './gcj02'
import { logError } from '../log'
import { findAddress } from './addresses'
import { toGcj02 } from './gcj02'

export interface Position extends Point {
  altitude: number | null
  /** Only when it was asked for and found. */
  address?: Address
}

export type PositionFailure = keyof typeof messages

const messages = {
  refused: '没有位置权限，请在系统设置中允许访问位置信息',
  unavailable: '无法获取当前位置，请打开手机定位后重试',
  timeout: '获取当前位置超时，请到开阔处重试',
}

export class PositionError extends Error {
  constructor(readonly reason: PositionFailure) {
    super(messages[reason])
  }
}

/** Where the phone is, in GCJ-02. Fails with a `PositionError`; an address that cannot be found is no failure. */
export async function currentPosition({ address = false } = {}): Promise<Position> {
  const { Geolocation } = await import('@capacitor/geolocation')
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15_000, maximumAge: 30_000 })
    .catch((error) => { throw new PositionError(reasonOf(error.code)) })
  const point = toGcj02(coords)
  return {
    ...point,
    altitude: coords.altitude,
    address: address ? await findAddress(point).catch(error => void logError('地址查询失败', error)) : undefined,
  }
}

/** A browser tells the reason as a number, the phone as the end of a text. */
function reasonOf(code: number | string): PositionFailure {
  switch (String(code).replace('OS-PLUG-GLOC-', '')) {
    case '1':
    case '0003':
    case '0008':
      return 'refused'
    case '3':
    case '0010':
      return 'timeout'
    default:
      return 'unavailable'
  }
}

/** Whether the app may read the position; with `ask`, the user is asked when he has not decided yet. */
export async function mayReadPosition({ ask = false } = {}) {
  const { Geolocation } = await import('@capacitor/geolocation')
  const granted = ({ location }: { location: PermissionState }) => location === 'granted'
  try {
    return granted(await Geolocation.checkPermissions()) || (ask && granted(await Geolocation.requestPermissions()))
  }
  catch {
    // A browser cannot be asked but by reading the position.
    return ask && currentPosition().then(() => true, error => error.reason !== 'refused')
  }
}
