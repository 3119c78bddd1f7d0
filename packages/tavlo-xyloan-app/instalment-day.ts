import { formatDate } from '@kit/date'

/** The day of an instalment, whose 32 bits hold YYYYMMDD or else seconds since 1970. */
export function instalmentDay(refundDate = 0) {
  return formatDate(refundDate < 1e8 ? String(refundDate).replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3') : refundDate * 1000)
}
