import { Failure } from '../failure'

export class Refusal extends Error {}

/** Ends a write inside `refusable`. */
export function refuse(message: string): never {
  throw new Refusal(message)
}

/** This service says no in its reply, by `code` and `message`; the call itself succeeds. */
export function refusable<Reply>(write: () => Reply) {
  try {
    return write()
  }
  catch (error) {
    if (error instanceof Refusal)
      return { code: '500', message: error.message }
    throw error
  }
}

/** Fails the call of somebody who touches what is not his. */
export function allow(isAllowed: boolean) {
  if (!isAllowed)
    throw new Failure(7, '没有访问权限')
}
