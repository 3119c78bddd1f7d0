export class Refusal extends Error {}

/** Refuses a write. May only be called inside `refusable`. */
export function refuse(message: string): never {
  throw new Refusal(message)
}

/**
 * Runs a write. If the write calls `refuse`, returns a reply with the `code` "500" and the reason as `message`, because
 * this service does not use gRPC errors for refusals.
 */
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
