import { BigDecimalValue } from '@proto/types'
import Big from 'big.js'
import { moneyFormat } from './filters'

type Decimal = BigDecimalValue.AsObject | undefined

/** 1234.5 becomes "1,234.50元". */
export const yuan = (amount: Decimal | string) => `${moneyFormat(amount)}元`

/** Whether an amount is a number. False if it is missing or empty. */
function isFigure(amount: Decimal): amount is BigDecimalValue.AsObject {
  return !!amount?.value && Number.isFinite(Number(amount.value))
}

/** The amount in 万元 (10,000 yuan), exact to the cent, or "" if there is none. */
export const inWan = (amount: Decimal) => isFigure(amount) ? BigDecimalValue.getWan(amount) : ''

/** 12345 becomes "1.2345万元". For amounts on which reviewers decide: `wanFormat` would round them to "1.23万元". */
export const exactWan = (amount: Decimal) => isFigure(amount) ? `${inWan(amount)}万元` : ''

/** The premium in yuan, to the cent, for an amount in yuan and a rate in percent. */
export function premiumOf(amount: Decimal, rate: Decimal) {
  return isFigure(amount) && isFigure(rate) ? new Big(amount.value).times(rate.value).div(100).round(2) : new Big(0)
}
