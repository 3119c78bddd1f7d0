export const isRecord = (value: unknown): value is Record<string, unknown> => !!value && typeof value === 'object' && !Array.isArray(value)

/** Of plain data, as the services give it. */
export const isSame = (one: unknown, other: unknown) => one === other || JSON.stringify(one) === JSON.stringify(other)

/** What stays the same of a record while it changes; "" of a new one. */
export function idOf(record: unknown) {
  const ids = isRecord(record) ? Object.entries(record).filter(([name, value]) => /^id$|Id$/.test(name) && (isRecord(value) ? value.value : value)) : []
  return ids.length ? JSON.stringify(ids) : ''
}

/** A key for each row, also where several are alike. */
export function keysOf<Row>(rows: Row[], keyOf: (row: Row) => string = idOf) {
  const known = new Map<string, number>()
  return rows.map((row) => {
    const key = keyOf(row)
    const twins = known.get(key) ?? 0
    known.set(key, twins + 1)
    return `${key}${twins}`
  })
}
