/** A number from the services. It may be a text, or missing. */
export type Figure = number | string | null | undefined

export const text = { color: '#16191d', fontSize: 14 }
export const LINE_HEIGHT = 17

/**
 * Rounds a value to 4 decimals, because sums have errors (7.500000000000001). Returns null if the value is not a
 * number: the chart then has a gap.
 */
export function toNumber(figure: Figure): number | null {
  const value = figure === '' ? Number.NaN : Number(figure ?? Number.NaN)
  return Number.isFinite(value) ? Number(value.toFixed(4)) : null
}

/** The width of the widest text in px, slightly overestimated. */
export function widthOf(...texts: Figure[]) {
  const widths = texts.map(one => [...String(one ?? '')].reduce((width, sign) => width + (sign > '~' ? 14 : 9), 0))
  return Math.max(0, ...widths)
}

/** The number of lines that the longest text needs. */
export function linesOf(texts: string[], width: number) {
  return Math.max(1, Math.ceil(widthOf(...texts) / (width - width % 14)))
}

/** Shortens a number for the labels of a chart: 1200000000 becomes "12亿". */
export function shortFigure(value: number) {
  const [size, unit] = Math.abs(value) >= 1e8 ? [1e8, '亿'] : Math.abs(value) >= 1e4 ? [1e4, '万'] : [1, '']
  return `${toNumber(value / size)}${unit}`
}
