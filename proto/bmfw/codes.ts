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

/** `code` of a write's reply */
export const writeCode = { done: 200, ownJob: 501 } as const

/** `type` of a query of jobs */
export const whoseJobs = { all: 'index', own: '', contacted: 'look' } as const
/** `type` of a query of goods or idle people, for the caller's own */
export const ownPostings = '1'

/** `actionType` of a contact record */
export const byPhone = '1'

/** `payType` and `pickUpWay` hold these texts themselves. */
export const payTypes = ['日结工资', '周结工资', '月结工资', '年结工资']
export const selfPickUp = '自提'
