import Big from 'big.js'

/** The total cost of a lease, with 2 decimals; undefined if one of the values is not a number. */
export function estimate(mu: number | string, years: number | string, unitPrice: number | string) {
  try {
    return new Big(mu).times(years).times(unitPrice).toFixed(2)
  }
  catch {
    return undefined
  }
}
