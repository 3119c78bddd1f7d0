/**
 * Thrown by a handler to end the call with a gRPC status code, such as 7 (no permission). Without a message, the app
 * shows its own text for the code.
 */
export class Failure extends Error {
  constructor(readonly code: number, message = '') {
    super(message)
  }
}

export const denied = () => new Failure(7, '没有访问权限')

/** Refuses the call if the condition is false. */
export function allowIf(isAllowed: unknown): asserts isAllowed {
  if (!isAllowed)
    throw denied()
}

/** Refuses the call if the condition is false, because a value in the request is missing or wrong. */
export function validIf(isValid: unknown) {
  if (!isValid)
    throw new Failure(3, '数据填写有误，请重新核对')
}
