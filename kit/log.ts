/** Writes a line that ends with its place in the source: the build hands the place over as `this`. */
export function log(this: unknown, ...values: unknown[]) {
  console.log(...values, ...place(this))
}

export function logError(this: unknown, ...values: unknown[]) {
  console.error(...values, ...place(this))
}

function place(source: unknown) {
  return typeof source === 'string' ? [`at ${source}`] : []
}
