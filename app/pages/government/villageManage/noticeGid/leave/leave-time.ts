import type { Timestamp } from '@proto/types'
import { tampToTime } from '@kit/format'

/** For example "2021/10/01 08:30". Empty if there is no date. */
export const leaveTime = (date?: Timestamp.AsObject) => date?.seconds ? tampToTime(date.seconds) : ''
