/*
 * Runs `screened` on three goods, one filter per row. The names of the result are joined into one
 * string, so each row checks both which goods remain and their order.
 */
import type { Goods } from '../../goods'
import type { Screening } from './screening'
import { expect, it } from 'vitest'
import { screened } from './screening'

const goods = [
  { productName: 'a', salePrice: '10', saleNum: '3', collectNum: '5', address: '青禾镇 柳湾村' },
  { productName: 'b', salePrice: '10.5', saleNum: '7', collectNum: '', address: '青禾镇 东坡村' },
  { productName: 'c', salePrice: '60', saleNum: '', collectNum: '', address: '白石镇 柳湾村' },
] as Goods[]

// Empty figures count as 0: by `sale_num` the goods have 3, 7 and 0, hence "cab" ascending. With
// `collect_num` added they have 8, 7 and 0, hence "abc" descending.
it.each<[Partial<Screening>, string]>([
  [{ unitPriceBegin: '0', unitPriceEnd: '10' }, 'a'],
  [{ unitPriceBegin: '10', unitPriceEnd: '50' }, 'b'],
  [{ unitPriceBegin: '50', unitPriceEnd: '10' }, 'abc'],
  [{ unitPriceBegin: '50' }, 'abc'],
  [{ unitPriceEnd: '10' }, 'abc'],
  [{ sortType: 'sale_num+collect_num', sc: 'desc' }, 'abc'],
  [{ sortType: 'sale_num', sc: 'desc' }, 'bac'],
  [{ sortType: 'sale_num', sc: 'asc' }, 'cab'],
  [{ areaNames: ['青禾镇'] }, 'ab'],
  [{ areaNames: ['青禾镇', '柳湾村'] }, 'a'],
])('the filter %j shows the goods %s', (screening, names) => {
  expect(screened(goods, { unitPriceBegin: '', unitPriceEnd: '', areaNames: [], ...screening }).map(item => item.productName).join('')).toBe(names)
})
