import { afterStateText, haveRemoveRunText, itemStateText, loanStateText } from '@codes/xyloan'
import { formatDate } from '@kit/date'
import { tuominToPhone } from '@kit/format'
import Big from 'big.js'

/** An amount from the loan services: a decimal record, or just its value. */
type Decimal = { value: string } | number | string | null | undefined
type Moment = { seconds: number } | null | undefined

/** The amount as text, without an exponent: the services may write 330000 as "3.3E+5". */
export function amountText(amount: Decimal) {
  const text = String(typeof amount === 'object' ? amount?.value : amount)
  return /^-?\d+(?:\.\d+)?E[+-]?\d+$/i.test(text) ? new Big(text).toFixed() : text
}
const wholePart = (text: string) => Math.trunc(Number(text)) || 0

/** 1234.5 becomes "1,234.50". Keeps all decimals, and shows at least two. */
export function moneyFormat(amount: Decimal) {
  if (!amount)
    return 0
  const text = amountText(amount)
  const decimals = text.split('.')[1] ?? ''
  return `${wholePart(text).toLocaleString('en-US')}.${decimals.padEnd(2, '0')}`
}

/** 12345 yuan become "1.23万元". */
export function wanFormat(amount: Decimal) {
  return amount ? `${Math.round(wholePart(amountText(amount)) / 100) / 100}万元` : ''
}

export const timeFormat = (moment: Moment) => formatDate(moment?.seconds, 'YYYY-MM-DD HH:mm:ss')
export const dateFormat = (moment: Moment) => formatDate(moment?.seconds)
export const IDCardFormat = tuominToPhone
export const whetherFormat = (flag?: boolean) => flag === undefined ? '' : flag ? '是' : '否'
export const haveSettle = (code?: string) => code === '00' ? '是' : '否'
export const stateFormat = (code: string) => itemStateText[code] ?? ''
export const lifeTimeFormat = (months?: number) => months ? `${months}个月` : ''
export const rateFormat = (rate?: { value: string }) => rate ? `${rate.value}%` : ''
export const afterStateFormat = (code: string) => afterStateText[code] ?? ''
export const loanStateFormat = (code: string) => loanStateText[code] ?? ''
export const surveytypeFormat = (number: number) => number === 1 ? '首保' : `第${number}次保后`
/**
 * The label of the button for releasing a loan from the guarantee (解保): "发起解保", or the state of a release that has
 * already been started.
 */
export const haveRemoveFormat = (code: string) => haveRemoveRunText[code] ?? '发起解保'
