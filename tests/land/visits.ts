/*
 * Maps page routes to either an account name or a query whose id is read from the last offer or
 * wish when it is called.
 */
import type { Visits } from '../visits'
import { offers } from '@platform/tddp/offers'
import { wishes } from '@platform/tddp/wishes'

const market = '/packages/tavlo-tddp-app/pages/villager'

export default {
  [`${market}/ForRentDetail`]: { query: () => ({ id: offers.all.at(-1)!.landSupplyId }) },
  [`${market}/TenantDetail`]: { query: () => ({ id: wishes.all.at(-1)!.landDemandId }) },
  [`${market}/userCenter/myRent`]: { as: '村民（二）' },
  '/pages/landManage/index': { as: 'test3' },
} satisfies Visits
