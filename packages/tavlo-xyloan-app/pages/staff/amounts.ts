import type { BigDecimalValue } from '@proto/types'
import { inWan } from '../../money'

/** "1.2345万元": for figures that are decided on, which `wanFormat` would round to hundreds of yuan. */
export const exactWan = (amount?: BigDecimalValue.AsObject) => amount?.value ? `${inWan(amount)}万元` : ''
