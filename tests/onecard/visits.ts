/*
 * Lists how to open the subsidy pages that need a special user, a query or a tap on an earlier
 * page.
 */
import type { Visits } from '../visits'
import { subsidyArticles } from '@platform/nbapp/articles'
import { allPayments } from '@platform/yktapp/payments'
import { top } from '../gestures'
import { ownRecord } from '../subsidy/parts'

const ykt = '/packages/tavlo-ykt-app/pages'
const inquiry = `${ykt}/index/SubsidyInquiry`
/**
 * Needs at least one batch that is still being paid out.
 */
const underWay = () => allPayments().find(({ batch }) => batch.issuesStatus === '发放中')!

/**
 * The queries are functions, so identifiers are read from the sample data only when a page is
 * visited. The page of one payment is reached by a tap, because it depends on the row chosen in
 * the list.
 */
export default {
  [`${inquiry}/Subsidy`]: { as: 'test1' },
  [`${inquiry}/SubsidyBatch`]: { query: () => ({ rebateId: underWay().subItem.rebateId, rebateName: underWay().subItem.rebateName }) },
  [`${inquiry}/SubsidyDetails`]: { as: 'test1', query: () => ({ bonusId: underWay().batch.bonusId }) },
  [`${inquiry}/subsidyOne`]: { from: `${inquiry}/SubsidyDetails`, tap: page => top(page).locator('tbody tr').first().click() },
  [`${ykt}/index/workNews/detailsWork`]: { query: () => ({ articleid: subsidyArticles.all[0]!.articleId }) },
  '/pages/mySubsidy/subsidyDetail/subsidyDetail': { query: () => ({ farmerid: ownRecord('test4').detailId, areaid: ownRecord('test4').area }) },
} satisfies Visits
