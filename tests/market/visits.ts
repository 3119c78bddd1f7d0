/*
 * Maps routes to what a visit needs beyond the address: an account, a query, or a page to start
 * from and the tap that leads on.
 */
import type { Visits } from '../visits'
import { goodsNamed, market } from './market'

/**
 * A function, so that the goods are looked up when the query is needed, not when the module loads.
 */
const tomatoes = () => ({ id: goodsNamed('西红柿').productId })

export default {
  '/pages/cockpit/cockpit': { as: 'test1' },
  [`${market}/center/myCollection`]: { query: () => ({ flag: 'collection' }) },
  [`${market}/goodDetail/goodDetail`]: { query: tomatoes },
  [`${market}/goodDetail/goodTracSource`]: { query: tomatoes },
  [`${market}/goodList/goodList`]: { query: () => ({ name: '苹果' }) },
  [`${market}/harvestAddress/harvestAddress`]: { query: () => ({ title: 'address' }) },
  [`${market}/storeHome/storeHome`]: { query: () => ({ id: goodsNamed('西红柿').productUserId, userName: goodsNamed('西红柿').productUserName }) },
  [`${market}/tracSource/tracSoureList`]: { from: `${market}/tracSource/tracSource`, tap: page => page.getByRole('button', { name: '编辑' }).first().click() },
  [`${market}/tracSource/tracSourceAdd`]: { query: () => ({ id: goodsNamed('红富士').categoryBatchId, type: '整地', num: '01' }) },
} satisfies Visits
