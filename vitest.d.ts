import 'vitest'

declare module 'vitest' {
  /** Which part of a long test file a worker runs (`inShares` in vitest.config.ts). */
  interface ProvidedContext { share: number, shares: number }
}
