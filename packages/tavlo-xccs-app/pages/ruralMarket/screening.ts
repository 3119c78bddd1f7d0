import type { Goods } from '../../goods'

const sortFigures = {
  'sale_num+collect_num': ({ saleNum, collectNum }: Goods) => Number(saleNum) + Number(collectNum),
  'sale_num': ({ saleNum }: Goods) => Number(saleNum),
}

export interface Screening {
  unitPriceBegin: string
  unitPriceEnd: string
  /**
   * The names of the chosen area and of those above it: `['青禾镇', '柳湾村']`. An address must contain them all, as two
   * towns may have villages of the same name.
   */
  areaNames: string[]
  sortType?: keyof typeof sortFigures
  sc?: 'asc' | 'desc'
}

/**
 * Filters and sorts goods. Prices must be above `unitPriceBegin` and at most `unitPriceEnd`. If one of these is empty
 * or they are in the wrong order, every price is accepted.
 */
export function screened(goods: Goods[], { unitPriceBegin, unitPriceEnd, areaNames, sortType, sc }: Screening) {
  const [low, high] = [unitPriceBegin, unitPriceEnd].map(Number.parseFloat) as [number, number]
  const kept = goods.filter(({ salePrice, address }) =>
    (!(high > low) || (Number(salePrice) > low && Number(salePrice) <= high))
    && areaNames.every(name => address.includes(name)),
  )
  const figure = sortType && sortFigures[sortType]
  return figure ? kept.sort((a, b) => (figure(a) - figure(b)) * (sc === 'desc' ? -1 : 1)) : kept
}
