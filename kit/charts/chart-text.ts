/** A figure as the services give it: also as text, and also missing. */
export type Figure = number | string | null | undefined

export const text = { color: '#16191d', fontSize: 14 }
export const LINE_HEIGHT = 17

/** What is no number leaves a gap. A chart tells 4 decimals, as `formatValue` does: no quotient nor the noise of a sum (7.500000000000001) in full. */
export function toNumber(figure: Figure): number | null {
  const value = figure === '' ? Number.NaN : Number(figure ?? Number.NaN)
  return Number.isFinite(value) ? Number(value.toFixed(4)) : null
}

/** How many px the widest of these texts takes at most. */
export function widthOf(...texts: Figure[]) {
  return Math.max(0, ...texts.map(one => [...String(one ?? '')].reduce((width, sign) => width + (sign > '~' ? 14 : 9), 0)))
}

/** In how many lines the longest of these texts breaks. */
export const linesOf = (texts: string[], width: number) => Math.max(1, Math.ceil(widthOf(...texts) / (width - width % 14)))

/** For the marks of an axis: 1200000000 is "12亿". */
export function shortFigure(value: number) {
  const [size, unit] = Math.abs(value) >= 1e8 ? [1e8, '亿'] : Math.abs(value) >= 1e4 ? [1e4, '万'] : [1, '']
  return `${toNumber(value / size)}${unit}`
}
