import type { Goods } from '../../goods'

const sortFigures = {
  'sale_num+collect_num': ({ saleNum, collectNum }: Goods) => Number(saleNum) + Number(collectNum),
  'sale_num': ({ saleNum }: Goods) => Number(saleNum),
}

export interface Screening {
  unitPriceBegin: string
  unitPriceEnd: string
  /** An area's name after those above it: the goods' address has to hold them all, for towns share the names of villages. */
  areaNames: string[]
  sortType?: keyof typeof sortFigures
  sc?: 'asc' | 'desc'
}

/** Prices count above the lower bound and up to the upper one, and only when both are given and in order. */
export function screened(goods: Goods[], { unitPriceBegin, unitPriceEnd, areaNames, sortType, sc }: Screening) {
  const [low, high] = [unitPriceBegin, unitPriceEnd].map(Number.parseFloat)
  const kept = goods.filter(({ salePrice, address }) =>
    (!(high > low) || (Number(salePrice) > low && Number(salePrice) <= high)) && areaNames.every(name => address.includes(name)))
  const figure = sortType && sortFigures[sortType]
  return figure ? kept.sort((a, b) => (figure(a) - figure(b)) * (sc === 'desc' ? -1 : 1)) : kept
}
