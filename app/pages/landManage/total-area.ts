import Big from 'big.js'

/** The sum of the parcels' areas in mu, with 2 decimals. An area that is not a number counts as 0. */
export function totalArea(parcels: { landArea: string }[]) {
  return parcels.reduce((sum, { landArea }) => sum.plus(Number.isFinite(Number(landArea)) ? Number(landArea) : 0), new Big(0)).toFixed(2)
}
