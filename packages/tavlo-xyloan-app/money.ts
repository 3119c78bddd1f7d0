import { BigDecimalValue } from '@proto/types'
import Big from 'big.js'
import { moneyFormat } from './filters'

type Decimal = BigDecimalValue.AsObject | undefined

/** "1,234.50元" */
export const yuan = (amount: Decimal | string) => `${moneyFormat(amount)}元`

/** What is no number counts as none. */
const isFigure = (amount: Decimal) => Number.isFinite(Number(amount?.value))

/** The amount in units of 10,000 yuan, with all its digits; empty when there is none. */
export const inWan = (amount: Decimal) => amount && isFigure(amount) ? BigDecimalValue.getWan(amount) : ''

/** "1.2345万元": for figures that are decided on, which `wanFormat` would round to hundreds of yuan. */
export const exactWan = (amount: Decimal) => amount?.value && isFigure(amount) ? `${inWan(amount)}万元` : ''

/** The exact premium in yuan on an amount in yuan at a rate in percent. */
export const premiumOf = (amount: Decimal, rate: Decimal) => [amount, rate].every(isFigure) ? new Big(amount?.value || 0).times(rate?.value || 0).div(100) : new Big(0)
