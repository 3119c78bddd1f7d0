/*
 * Supplies the queries for shop pages that need one, keyed by route, with ids looked up in the
 * platform's records. The queries are functions, so nothing is looked up on import, and
 * `satisfies` checks the entries without widening their type.
 */
import type { Visits } from '../visits'
import { basketOf, goodsNamed, linesOf, shop } from './shop'

const tomatoes = () => ({ id: goodsNamed('沙瓤西红柿').productId })

export default {
  [`${shop}/classifiedProductList/classifiedProductList`]: { query: () => ({ type: 'jyxc' }) },
  [`${shop}/storeHome/storeHome`]: { query: () => ({ id: goodsNamed('沙瓤西红柿').storeId }) },
  [`${shop}/productDetail/productDetail`]: { query: tomatoes },
  [`${shop}/productDetail/productEvaluation`]: { query: () => ({ id: goodsNamed('红富士苹果').productId }) },
  [`${shop}/orderSettlement/orderSettlement`]: { query: () => ({ ids: basketOf('test4').map(line => line.orderId).join(',') }) },
  [`${shop}/userCenter/orderCenter/evaluationDetail`]: { query: () => ({ id: linesOf('test4')[0]!.productId, orderId: linesOf('test4')[0]!.orderId }) },
} satisfies Visits
