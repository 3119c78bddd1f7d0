import Big from 'big.js'
import { Failure } from '../failure'

type Decimal = { value: string } | undefined

/** A stored decimal; one that is not set counts as 0. */
export const big = (decimal: Decimal) => new Big(decimal?.value || 0)

export const sum = (decimals: Decimal[]) => decimals.reduce((total, decimal) => total.plus(big(decimal)), new Big(0))

export const decimal = (number: Big) => ({ value: number.toFixed() })

export const cents = (number: Big) => ({ value: number.toFixed(2) })

/** A number that a request brings: not negative, with at most so many decimals. `name` is what the refusal calls it. */
export function numberIn(given: Decimal, name: string, decimals = 2) {
  const number = /^\d{1,12}(?:\.\d+)?$/.test(given?.value ?? '') ? big(given) : undefined
  if (!number?.round(decimals).eq(number))
    throw new Failure(3, `${name}格式错误`)
  return number
}

/** An amount above 0, and no more than the limit if there is one. */
export function amountIn(given: Decimal, name: string, limit?: { most: Decimal, name: string }) {
  const amount = numberIn(given, name)
  if (amount.eq(0))
    throw new Failure(3, `${name}必须大于0`)
  if (limit && amount.gt(big(limit.most)))
    throw new Failure(3, `${name}不能超过${limit.name}`)
  return amount
}
