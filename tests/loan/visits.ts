/*
 * Lists the loan pages with what is needed to open each one: the user to sign in as and, where
 * required, the query. The ids come from the prepared records through small functions, so they are
 * looked up when a query is built and not when the list is loaded.
 */
import type { Stage } from '@platform/xyloan/seeds'
import type { Visit, Visits } from '../visits'
import { instalments, loansOf, plans } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { loanPages } from './applicant'

const of = (stage: Stage, query?: Visit['query']): Visit => ({ as: seeded(stage).phone, query })

const loanId = () => loansOf(seeded('disbursed').item)[0]!.loanId!
const refundId = () => plans.where({ loanId: loanId() }).all[0]!.refundId!
/**
 * Takes the plain value out of the id, because a query needs text or a number. Searches in the
 * records use the whole id object.
 */
const plan = () => ({ refundId: refundId().value })

/**
 * Gives several application sections the same user and the same `status`, and returns entries that
 * can be spread into the list.
 */
const sections = (stage: Stage, status: string, names: string[]) => Object.fromEntries(names.map(name => [`${loanPages}/application/${name}`, of(stage, () => ({ status }))]))

/**
 * The release page is the exception at the end: it is described by the page it starts from and the
 * button to tap.
 */
export default {
  [`${loanPages}/application/addCredit`]: of('sentBack'),
  ...sections('sentBack', '编辑', ['application', 'counterGuarantee', 'house', 'car', 'assets', 'operateInfo', 'operateSituation', 'huinong']),
  ...sections('drawnTwice', '查看', ['nongji', 'collective', 'planting']),
  [`${loanPages}/myloan/myloan`]: of('drawnTwice'),
  [`${loanPages}/myloan/progress`]: of('drawnTwice'),
  [`${loanPages}/myloan/quotaRecord`]: of('drawnTwice'),
  [`${loanPages}/myloan/loanRecord`]: of('disbursed'),
  [`${loanPages}/myloan/pay`]: of('pay'),
  [`${loanPages}/myloan/changeBank`]: of('bankApproval'),
  [`${loanPages}/myloan/repayment`]: of('disbursed', () => ({ loanId: loanId().value })),
  [`${loanPages}/myloan/autoRepayment`]: of('disbursed', plan),
  [`${loanPages}/myloan/advanceRepayment`]: of('disbursed', plan),
  [`${loanPages}/myloan/repaymentProof`]: of('disbursed', () => ({ ...plan(), historyId: instalments.where({ refundId: refundId() }).all[2]!.historyId!.value })),
  [`${loanPages}/myloan/removeGuarantee`]: { ...of('repaid'), from: `${loanPages}/myloan/quotaRecord`, tap: '发起解保' },
} satisfies Visits
