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
