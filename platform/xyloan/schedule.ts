import Big from 'big.js'

export interface Terms {
  capital: Big
  /** In percent per year. */
  rate: Big
  method: string
  /** Dates as the app sends them: midnight in UTC, in ms. */
  start: number
  end: number
}

export interface Instalment { day: number, capital: Big, interest: Big }

/** Returns the same day some months later, or the last day of that month if it has no such day. */
export function addMonths(day: number, months: number) {
  const date = new Date(day)
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth() + months]
  return Math.min(Date.UTC(year, month, date.getUTCDate()), Date.UTC(year, month + 1, 0))
}

/** The number of months between two days. Part of a month counts as a whole one. */
export function monthsBetween(start: number, end: number) {
  let months = 1
  while (addMonths(start, months) < end)
    months++
  return months
}

/** Calculates the constant monthly payment that covers capital and interest. */
function annuity({ capital, rate }: Terms, months: number) {
  if (rate.eq(0))
    return capital.div(months).round(2, Big.roundDown)
  const monthly = rate.div(1200)
  const growth = monthly.plus(1).pow(months)
  return capital.times(monthly).times(growth).div(growth.minus(1)).round(2)
}

/** Calculates the instalments of a loan in whole cents. The last one contains the rounding difference. */
export function scheduleOf(terms: Terms): Instalment[] {
  const { capital, rate, method, start, end } = terms
  const months = monthsBetween(start, end)
  const interestOn = (owed: Big, months = 1) => owed.times(rate).times(months).div(1200).round(2)
  if (method === '一次性还款付息')
    return [{ day: end, capital, interest: interestOn(capital, months) }]

  const days = Array.from({ length: months }, (_, index) => Math.min(addMonths(start, index + 1), end))
  if (method === '等额本息') {
    const payment = annuity(terms, months)
    let owed = capital
    return days.map((day) => {
      const interest = interestOn(owed)
      const repaid = day === end || payment.minus(interest).gt(owed) ? owed : payment.minus(interest)
      owed = owed.minus(repaid)
      return { day, capital: repaid, interest }
    })
  }

  // Round down, so that the interest that is left for the last instalment is not negative.
  const monthly = interestOn(capital, months).div(months).round(2, Big.roundDown)
  const last = { day: end, capital, interest: interestOn(capital, months).minus(monthly.times(months - 1)) }
  return days.map(day => day === end ? last : { day, capital: new Big(0), interest: monthly })
}
