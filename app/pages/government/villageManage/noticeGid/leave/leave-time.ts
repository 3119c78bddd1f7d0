import type { Timestamp } from '@proto/types'
import { tampToTime } from '@kit/format'

/** "2021/10/01 08:30"; a date that is missing shows as nothing. */
export const leaveTime = (date?: Timestamp.AsObject) => date?.seconds ? tampToTime(date.seconds) : ''
