import Big from 'big.js'

const least = 10000
const isFigure = (text: string) => /^-?\d+(?:\.\d+)?$/.test(text)

/** A further drawdown is offered once a part of the line has been drawn, while some of it is left. */
export function canDrawAgain(usable: string, total: string) {
  return isFigure(usable) && isFigure(total) && new Big(usable).gt(0) && new Big(usable).lt(total)
}

/** Why the typed amount in yuan cannot be drawn, if it cannot. */
export function obstacleTo(typed: string, usable: string) {
  const amount = typed || '0'
  if (!isFigure(amount) || new Big(amount).gt(usable))
    return '使用金额不能超过可借金额'
  return new Big(amount).lt(least) && `使用金额不能低于${least}元`
}
