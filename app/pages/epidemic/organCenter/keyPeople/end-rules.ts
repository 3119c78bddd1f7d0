import { parseDate } from '@kit/date'
import { check, required } from '@kit/forms'

export const timeOf = (text?: string) => parseDate(text)?.getTime() ?? 0

/** The rules for the end of an isolation: it must be after the start, and in the future. */
export function endRules(start: string) {
  return [
    required('请选择结束时间'),
    check(end => timeOf(end) > timeOf(start), '结束时间必须大于开始时间'),
    check(end => timeOf(end) > Date.now(), '结束时间必须大于当前时间'),
  ]
}
