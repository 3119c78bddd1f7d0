/*
 * Maps page routes to the account and the query they are visited with. The queries are functions,
 * so the ids come from the shares present when a query is built, not when the module loads.
 */
import type { Visits } from '../visits'
import { shares } from '@platform/collective/shares'

/**
 * Needs at least one share: with an empty list, building the query throws.
 */
const cooperative = () => ({ id: shares.all[0]!.collectiveId!.value })
const stock = '/pages/cooperation/villageProfile/stockManage'

export default {
  '/pages/cooperation/index': { as: 'test1' },
  '/pages/cooperation/villageProfile/villageProfile': { query: cooperative },
  [`${stock}/stockManage`]: { query: cooperative },
  [`${stock}/myStock`]: { as: 'test4', query: cooperative },
  [`${stock}/stockDetail`]: { query: () => ({ id: shares.all[0]!.shareId!.value }) },
  [`${stock}/editPage/editStockManage`]: { query: () => ({ addId: cooperative().id }) },
  [`${stock}/editPage/editVillage`]: { query: cooperative },
  [`${stock}/editPage/editProfile`]: { as: 'test1' },
  [`${stock}/editPage/editStock`]: { query: cooperative },
} satisfies Visits
