export function isRecord(value: unknown): value is Record<string, unknown> {
  return !!value && typeof value === 'object' && !Array.isArray(value)
}

/** Whether two values are equal. Only for plain data, because they are compared as JSON. */
export const isSame = (one: unknown, other: unknown) => one === other || JSON.stringify(one) === JSON.stringify(other)

/** All ids in a record as one text, to recognise it after its other fields have changed. "" for a new record. */
export function idOf(record: unknown) {
  const ids = isRecord(record)
    ? Object.entries(record).filter(([name, value]) => /^id$|Id$/.test(name) && (isRecord(value) ? value.value : value))
    : []
  return ids.length ? JSON.stringify(ids) : ''
}

/** A unique key for each row, even if several rows have the same id. */
export function keysOf<Row>(rows: Row[], keyOf: (row: Row) => string = idOf) {
  const known = new Map<string, number>()
  return rows.map((row) => {
    const key = keyOf(row)
    const twins = known.get(key) ?? 0
    known.set(key, twins + 1)
    return `${key}${twins}`
  })
}
