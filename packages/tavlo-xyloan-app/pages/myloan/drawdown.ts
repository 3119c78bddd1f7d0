import Big from 'big.js'

const least = 10000
const isFigure = (text: string) => /^-?\d+(?:\.\d+)?$/.test(text)

/** Whether to offer a further drawdown (再次支用): part of the credit line has been drawn, and some of it is left. */
export function canDrawAgain(usable: string, total: string) {
  return isFigure(usable) && isFigure(total) && new Big(usable).gt(0) && new Big(usable).lt(total)
}

/** Returns the error message if the typed amount (in yuan) cannot be drawn, otherwise false. */
export function obstacleTo(typed: string, usable: string) {
  if (typed.includes(','))
    return '请输入不带逗号的金额'
  const amount = typed || '0'
  if (!isFigure(amount) || new Big(amount).gt(usable))
    return '使用金额不能超过可借金额'
  return new Big(amount).lt(least) && `使用金额不能低于${least}元`
}
