/** Codes of the convenience services, with the texts that screens show for them. */
type Texts = Record<string, string>

/** `gender` and `brithSection` of idle people */
export { ageRangeText, genderText } from '../plague/codes'

/** `personState` */
export const personState = { published: '0', atWork: '1', closed: '2' } as const
export const personStateText: Texts = { 0: '已发布', 1: '已工作', 2: '已取消' }

/** `workState` */
export const jobState = { open: '0', filled: '1', withdrawn: '2' } as const
export const ownJobText: Texts = { 0: '已发布', 1: '已完成', 2: '已取消' }
/** As somebody reads it who contacted the poster. */
export const contactedJobText: Texts = { 0: '招聘中', 1: '已结束', 2: '已关闭' }

/** `goodsStatus` */
export const goodsState = { onSale: '0', sold: '1', closed: '2' } as const
export const goodsStateText: Texts = { 0: '已发布', 1: '已完成', 2: '已关闭' }
