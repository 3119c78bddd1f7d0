import Big from 'big.js'

/**
 * Amount times count, with two decimals and without rounding errors: `money(2.5, 3)` is "7.50". Text that is not a
 * number counts as 0.
 */
export const money = (amount: string | number = 0, times = 1) => new Big(Number(amount) || 0).times(times).toFixed(2)

export function sumOf(amounts: (string | number)[]) {
  return amounts.reduce((sum: Big, amount) => sum.plus(amount), new Big(0)).toFixed(2)
}

export function totalOf(lines: { price: number, tradeNum: number }[]) {
  return sumOf(lines.map(line => money(line.price, line.tradeNum)))
}
