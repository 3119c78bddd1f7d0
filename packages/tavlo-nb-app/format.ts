/** 9999 becomes "9,999元", 25000 "2.50万元". An empty text, or one that is no number ("--"), stays as it is. */
export function formatValue(value: string | number, unit = '', isLarge = Number(value) >= 10_000) {
  const number = Number(value)
  if (value === '' || !Number.isFinite(number))
    return String(value)
  return (isLarge ? `${(number / 10_000).toFixed(2)}万` : number.toLocaleString('en-US')) + unit
}

/**
 * Returns table columns whose headings show one shared unit: "金额(万元)" if all figures are at least 10000, otherwise
 * "金额(元)". Zeros and texts such as "--" are not counted as figures.
 */
export function columnsIn<Row>(unit: string, rows: Row[], figures: Record<string, (row: Row) => string | number>) {
  const values = rows.flatMap(row => Object.values(figures).map(figure => Number(figure(row)))).filter(Boolean)
  const isLarge = !!values.length && values.every(value => value >= 10_000)
  return Object.fromEntries(Object.entries(figures).map(([name, figure]) =>
    [`${name}(${isLarge ? '万' : ''}${unit})`, (row: Row) => formatValue(figure(row), '', isLarge).replace('万', '')]))
}

/** Converts 2.5 with the unit "万元" to 25000. A figure with the unit "元" stays as it is. */
export function inSingles(value: string | number, unit: string) {
  return unit.startsWith('万') && Number(value) ? Number((Number(value) * 10_000).toPrecision(15)) : value
}

/** Returns the value and the unit to show for a total: "1.23" and "万元" for 12345 with the unit "元". */
export function scaled(total: string | number, unit: string) {
  const number = Number(total)
  const [size, sign] = number >= 1e8 ? [1e8, '亿'] as const : number >= 1e4 ? [1e4, '万'] as const : [1, ''] as const
  return { value: (number / size).toFixed(2), unit: sign + unit }
}

export const percent = (ratio: string) => ratio && `${ratio.replace(/%$/, '')}%`

export const maskCard = (card: string) => card && `${card.slice(0, 6)}**********${card.slice(-3)}`

/** Returns the id of the current portrait. The services may return earlier ones as well, as "old,new". */
export const lastId = (ids = '') => ids.split(',').at(-1)
