/** Ends a call with a gRPC status code. Without a message the app shows its own text for the code. */
export class Failure extends Error {
  constructor(readonly code: number, message = '') {
    super(message)
  }
}
