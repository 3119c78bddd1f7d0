/**
 * Codes of the convenience services (便民服务), and the texts that the app shows for them. Each comment names the field
 * that contains the codes.
 */
type Texts = Record<string, string>

/** The texts for `brithSection` (the age range in a query) and for `gender` of people who look for work. */
export { ageRangeText, genderText } from '../plague/codes'

/** `personState` of somebody who looks for work */
export const personState = { published: '0', atWork: '1', closed: '2' } as const
export const personStateText: Texts = { 0: '已发布', 1: '已工作', 2: '已取消' }

/** `workState` of a job offer */
export const jobState = { open: '0', filled: '1', withdrawn: '2' } as const
export const ownJobText: Texts = { 0: '已发布', 1: '已完成', 2: '已取消' }
/** The texts for the same states, as shown to users who have contacted the author of the job offer. */
export const contactedJobText: Texts = { 0: '招聘中', 1: '已结束', 2: '已关闭' }

/** `goodsStatus` of second-hand goods */
export const goodsState = { onSale: '0', sold: '1', closed: '2' } as const
export const goodsStateText: Texts = { 0: '已发布', 1: '已完成', 2: '已关闭' }

/** `code` in the reply to a write. `ownJob`: the user has tried to contact the author of their own job offer. */
export const writeCode = { done: 200, ownJob: 501 } as const

/** `type` in a query of job offers: those of all users, the user's own, or those whose author they have contacted. */
export const whoseJobs = { all: 'index', own: '', contacted: 'look' } as const
/** With this `type`, a query of goods or of people who look for work finds only the user's own postings. */
export const ownPostings = '1'

/** `actionType` of a ServiceOperation, which records that a user has contacted the author of a job offer */
export const byPhone = '1'

/** The fields `payType` and `pickUpWay` contain these texts instead of codes. */
export const payTypes = ['日结工资', '周结工资', '月结工资', '年结工资']
export const selfPickUp = '自提'
