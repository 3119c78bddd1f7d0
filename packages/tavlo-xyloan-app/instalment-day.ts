import { formatDate } from '@kit/date'

/** The date of an instalment, which the services return as a number: 20270305, or the seconds since 1970. */
export function instalmentDay(refundDate = 0) {
  return formatDate(
    refundDate < 1e8 ? String(refundDate).replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3') : refundDate * 1000,
  )
}
