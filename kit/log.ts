/** Writes to the console and appends the source position, passed by the build as `this` (see build/log-source.ts). */
export function log(this: unknown, ...values: unknown[]) {
  console.log(...values, ...place(this))
}

export function logError(this: unknown, ...values: unknown[]) {
  console.error(...values, ...place(this))
}

function place(source: unknown) {
  return typeof source === 'string' ? [`at ${source}`] : []
}
