/** "9,999元" below 10000, from there on "2.50万元". What the service has left empty stays so; what is no number is shown as it came. */
export function formatValue(value: string | number, unit = '', isLarge = Number(value) >= 10_000) {
  const number = Number(value)
  if (value === '' || !Number.isFinite(number))
    return String(value)
  return (isLarge ? `${(number / 10_000).toFixed(2)}万` : number.toLocaleString('en-US')) + unit
}

/** Columns of a table with one unit for all their figures, told in the headings: tens of thousands where no figure is smaller. */
export function columnsIn<Row>(unit: string, rows: Row[], figures: Record<string, (row: Row) => string | number>) {
  const values = rows.flatMap(row => Object.values(figures).map(figure => Number(figure(row)))).filter(Boolean)
  const isLarge = !!values.length && values.every(value => value >= 10_000)
  return Object.fromEntries(Object.entries(figures).map(([name, figure]) =>
    [`${name}(${isLarge ? '万' : ''}${unit})`, (row: Row) => formatValue(figure(row), '', isLarge).replace('万', '')]))
}

/** Yuan or mu, of a figure that the service may count in tens of thousands ("万元"). */
export const inSingles = (value: string | number, unit: string) => unit.startsWith('万') && Number(value) ? Number((Number(value) * 10_000).toPrecision(15)) : value

function scaleOf(value: string | number): [size: number, sign: string] {
  const { length } = String(value)
  return length >= 9 ? [1e8, '亿'] : length >= 4 ? [1e4, '万'] : [1, '']
}

/** Scales by the length of the text, so it is for whole numbers only. */
export const moneyFormat = (value: string | number) => (Number(value) / scaleOf(value)[0]).toFixed(2)

/** A whole total for <Figures>: 12345 yuan are 1.23 "万元". */
export const scaled = (total: string | number, unit: string) => ({ value: moneyFormat(total), unit: scaleOf(total)[1] + unit })

export const percent = (ratio: string) => ratio && `${ratio.replace(/%$/, '')}%`

export const maskCard = (card: string) => card && `${card.slice(0, 6)}**********${card.slice(-3)}`

/** A portrait that was uploaded twice is stored with both ids. */
export const lastId = (ids = '') => ids.split(',').at(-1)
