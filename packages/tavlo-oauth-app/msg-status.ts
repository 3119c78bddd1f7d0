import type { CallFailure } from '@proto/runtime'
import { messageOf } from '@kit/messages'

/** The status names and messages for calls that fail without a server message. The index is the gRPC status code. */
const table = [
  ['OK', '成功'],
  ['CANCELLED', '取消'],
  ['UNKNOWN', '未知错误'],
  ['INVALID_ARGUMENT', '不合法的参数'],
  ['DEADLINE_EXCEEDED', '超时'],
  ['NOT_FOUND', '404找不到'],
  ['ALREADY_EXISTS', '已经存在'],
  ['PERMISSION_DENIED', '没有访问权限'],
  ['RESOURCE_EXHAUSTED', '资源耗尽'],
  ['FAILED_PRECONDITION', '失败前提条件'],
  ['ABORTED', '忽略'],
  ['OUT_OF_RANGE', '超出范围'],
  ['UNIMPLEMENTED', '未实现'],
  ['INTERNAL', '系统网络错误'],
  ['UNAVAILABLE', '不可获得'],
  ['DATA_LOSS', '数据传输丢失'],
  ['UNAUTHENTICATED', '未认证'],
] as const

export const INVALID_ARGUMENT = 3
export const DEADLINE_EXCEEDED = 4
export const NOT_FOUND = 5
export const ALREADY_EXISTS = 6
export const PERMISSION_DENIED = 7
export const FAILED_PRECONDITION = 9
const UNIMPLEMENTED = 12
export const UNAVAILABLE = 14
export const UNAUTHENTICATED = 16

export interface StatusEntry { message: string, statusCode: string, code: number }

export const MsgStatus = new Map<number, StatusEntry>(
  table.map(([statusCode, message], code) => [code, { message, statusCode, code }]),
)

/** Whether a call failed with one of these status codes. */
export function hasCode(failure: unknown, ...codes: unknown[]) {
  return codes.includes((failure as CallFailure | undefined)?.code)
}

/**
 * Whether a call failed because the service was unreachable, too slow, lacked the method (as while a new release is
 * installed) or sent an unreadable reply, and not because the service refused it.
 */
export function isOutage(failure: unknown): boolean {
  return hasCode(failure, DEADLINE_EXCEEDED, UNIMPLEMENTED, UNAVAILABLE)
    || !!(failure as CallFailure | undefined)?.mayHaveArrived
}

/**
 * The text that the service itself has sent for the user. Returns `fallback` if it has sent none: `message` then comes
 * from `MsgStatus`.
 */
export function serviceText(failure: unknown, fallback: string) {
  return (failure as Partial<StatusEntry> | undefined)?.statusCode ? fallback : messageOf(failure, fallback)
}
