import Big from 'big.js'

/** What a lease costs in all, with 2 decimals; undefined when one of the three is no number. */
export function estimate(mu: number | string, years: number | string, unitPrice: number | string) {
  try {
    return new Big(mu).times(years).times(unitPrice).toFixed(2)
  }
  catch {
    return undefined
  }
}
