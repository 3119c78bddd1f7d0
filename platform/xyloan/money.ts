import Big from 'big.js'
import { Failure } from '../failure'

type Decimal = { value: string } | undefined

/** Converts a stored decimal for calculations. An empty one is 0. */
export const big = (decimal: Decimal) => new Big(decimal?.value || 0)

export const sum = (decimals: Decimal[]) => decimals.reduce((total, decimal) => total.plus(big(decimal)), new Big(0))

export const decimal = (number: Big) => ({ value: number.toFixed() })

export const cents = (number: Big) => ({ value: number.toFixed(2) })

/**
 * Checks a number in a request: it must not be negative and may have at most `decimals` decimals. `name` is used
 * in the error text.
 */
export function numberIn(given: Decimal, name: string, decimals = 2) {
  const number = /^\d{1,12}(?:\.\d+)?$/.test(given?.value ?? '') ? big(given) : undefined
  if (!number?.round(decimals).eq(number))
    throw new Failure(3, `${name}格式错误`)
  return number
}

/** Checks an amount in a request: it must be above 0 and not exceed the limit. */
export function amountIn(given: Decimal, name: string, limit?: { most: Decimal, name: string }) {
  const amount = numberIn(given, name)
  if (amount.eq(0))
    throw new Failure(3, `${name}必须大于0`)
  if (limit && amount.gt(big(limit.most)))
    throw new Failure(3, `${name}不能超过${limit.name}`)
  return amount
}
