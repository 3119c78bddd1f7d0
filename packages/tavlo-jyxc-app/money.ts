import Big from 'big.js'

/** Amount times count, with two decimals and without rounding errors: `money(2.5, 3)` is "7.50". Text that is not a number counts as 0. */
export const money = (amount: string | number = 0, times = 1) => new Big(Number(amount) || 0).times(times).toFixed(2)

export const sumOf = (amounts: (string | number)[]) => amounts.reduce((sum: Big, amount) => sum.plus(amount), new Big(0)).toFixed(2)

export const totalOf = (lines: { price: number, tradeNum: number }[]) => sumOf(lines.map(line => money(line.price, line.tradeNum)))
