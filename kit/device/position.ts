import type { PermissionState } from '@capacitor/core'
import type { Address } from './addresses'
import type { Point } from './gcj02'
import { logError } from '../log'
import { findAddress } from './addresses'
import { toGcj02 } from './gcj02'

export interface Position extends Point {
  altitude: number | null
  /** The address of this position. Missing if it was not requested or not found. */
  address?: Address
}

export type PositionFailure = keyof typeof messages

const messages = {
  refused: '没有位置权限，请在系统设置中允许访问位置信息',
  unavailable: '无法获取当前位置，请打开手机定位后重试',
  notFound: '暂时无法获取当前位置，请到开阔处重试',
}

export class PositionError extends Error {
  constructor(readonly reason: PositionFailure) {
    super(messages[reason])
  }
}

/** Rounds to about 10 cm: map services need not know the position better. */
const round = (degrees: number) => Number(degrees.toFixed(6))

/**
 * The phone's position in GCJ-02, the coordinates of Chinese maps. Rejects with a `PositionError` if there is no
 * position. If only the address cannot be found, resolves to the position without an address.
 */
export async function currentPosition({ address = false } = {}): Promise<Position> {
  const { Geolocation } = await import('@capacitor/geolocation')
  const { coords } = await Geolocation.getCurrentPosition({
    enableHighAccuracy: true,
    timeout: 15_000,
    maximumAge: 30_000,
  }).catch(async (error) => {
    throw new PositionError(await reasonOf(error.code))
  })
  const { latitude, longitude } = toGcj02(coords)
  const point = { latitude: round(latitude), longitude: round(longitude) }
  return {
    ...point,
    altitude: coords.altitude,
    address: address ? await findAddress(point).catch(error => void logError('地址查询失败', error)) : undefined,
  }
}

/** Browsers give the reason as a number (1), the phone's plugin as a text ("OS-PLUG-GLOC-0003"). */
async function reasonOf(code: number | string): Promise<PositionFailure> {
  switch (String(code).replace('OS-PLUG-GLOC-', '')) {
    case '1':
    case '0003':
    case '0008':
      return 'refused'
    case '3':
    case '0002':
    case '0010':
      return await isLocationOff() ? 'unavailable' : 'notFound'
    default:
      return 'unavailable'
  }
}

/**
 * Whether the user has turned off the phone's location. Without Google's services, reading the position then ends with
 * a timeout, as it does indoors.
 */
async function isLocationOff() {
  const { Geolocation } = await import('@capacitor/geolocation')
  return Geolocation.checkPermissions().then(() => false, error => error.code === 'OS-PLUG-GLOC-0007')
}

/** Whether the app may read the position. With `ask`, users who have not decided yet are asked. */
export async function mayReadPosition({ ask = false } = {}) {
  const { Geolocation } = await import('@capacitor/geolocation')
  const granted = ({ location }: { location: PermissionState }) => location === 'granted'
  try {
    return granted(await Geolocation.checkPermissions()) || (ask && granted(await Geolocation.requestPermissions()))
  }
  catch {
    // Browsers have no `requestPermissions`. They ask the user when the app reads the position, so read it.
    return ask && currentPosition().then(() => true, error => error.reason !== 'refused')
  }
}
