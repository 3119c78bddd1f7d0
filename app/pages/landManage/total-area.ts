import Big from 'big.js'

/** In mu, with 2 decimals. An area that is empty or no number counts as 0. */
export function totalArea(parcels: { landArea: string }[]) {
  return parcels.reduce((sum, { landArea }) => sum.plus(Number.isFinite(Number(landArea)) ? Number(landArea) : 0), new Big(0)).toFixed(2)
}
