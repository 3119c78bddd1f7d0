import Big from 'big.js'

/** The total size of the parcels in mu, with 2 decimals. A `landArea` that is not a number counts as 0. */
export function totalArea(parcels: { landArea: string }[]) {
  return parcels
    .reduce((sum, { landArea }) => sum.plus(Number.isFinite(Number(landArea)) ? Number(landArea) : 0), new Big(0))
    .toFixed(2)
}
