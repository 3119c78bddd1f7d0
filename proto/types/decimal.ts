/* eslint-disable ts/no-namespace, ts/no-redeclare -- one name for the class, its type and its plain record */
import Big from 'big.js'
import { BigDecimalValue as Decimal } from '../gen/protobuf'

/** A decimal number as text, for example an amount in yuan, the size of a parcel of land or a measurement. */
export const BigDecimalValue = /* @__PURE__ */ Object.assign(Decimal, {
  of: (text?: string) => new Decimal().setValue(text),

  /**
   * Converts an amount in units of 10,000 yuan (万元), as typed by the user, to yuan. Without an amount, the value is an
   * empty text, which means "no limit" in queries.
   */
  ofWan: (amount?: string | number | null) => new Decimal().setValue(amount ? scale(amount, 4) : ''),

  /** Converts an amount in yuan to units of 10,000 yuan: `{ value: '15000' }` becomes "1.5". */
  getWan(record: Decimal.AsObject): string {
    const wan = scale(record.value, -4)
    const decimals = wan.split('.')[1] ?? ''
    return decimals.length > 7 ? new Big(wan).toFixed(6) : wan
  },

  /** Formats a number with commas and two decimals: "1,234.50". Further decimals are cut off, not rounded. */
  format(text = ''): string {
    if (!/^\d*(?:\.\d*)?$/.test(text))
      return 'invalid value'
    const [whole, decimals = ''] = text.split('.')
    return `${(whole || '0').replace(/\B(?=(\d{3})+$)/g, ',')}.${decimals.padEnd(2, '0').slice(0, 2)}`
  },
})
export type BigDecimalValue = Decimal
export declare namespace BigDecimalValue {
  type AsObject = Decimal.AsObject
}

/**
 * Moves the decimal point by `places`. This needs a decimal library, because in floating-point arithmetic 0.57 * 10000
 * is 5699.999999999999.
 */
function scale(amount: string | number, places: number): string {
  const number = Number(amount)
  if (!Number.isFinite(number))
    return String(number)
  return new Big(String(amount).trim() || 0).times(`1e${places}`).toString()
}
