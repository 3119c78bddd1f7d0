import type { TagText } from '@kit/look'
import type { Goods } from '@packages/tavlo-xccs-app/goods'
import { saleState } from '@codes/xccs'
import { loadedAt } from '@kit/data'
import { getDeltaT } from '@kit/format'
import { money } from './money'

/** Splits a price into the part in large digits, "12", and the part in small ones, ".80/斤". */
export function priceParts(price: string | number | undefined, unit = '') {
  const [whole, cents] = Number(price) ? money(price).split('.') : ['0']
  return { whole, rest: `${cents ? `.${cents}` : ''}${unit && `/${unit}`}` }
}

/** A constant: with a new object at each change of `loadedAt`, a load of any page would render all products again. */
const fresh: TagText = { text: '抢鲜', tone: 'good' }

/**
 * The tag on a product's picture: "售罄" if the stock is 0 or the seller has marked the product as sold out, "抢鲜" if it
 * was picked less than two days ago or at an unknown time. Basket lines have no field `stock`, so they get no tag.
 */
export function cornerTag({ stock, sellStatus, pickDate = '' }: Partial<Goods>): TagText | undefined {
  if (Number(stock) < 1 || sellStatus === saleState.soldOut)
    return { text: '售罄', tone: 'muted' }
  if (Number(stock) > 0 && !(getDeltaT(loadedAt.value, pickDate.slice(0, 19)).days > 1))
    return fresh
}

/** How long ago a shop has opened: "入驻2年". Undefined if its date is unknown. */
export function storeAge(createDate: string) {
  const { years, months, days } = getDeltaT(new Date(), createDate.slice(0, 19))
  if (Number.isNaN(days))
    return undefined
  return years ? `入驻${years}年` : months ? `入驻${months}个月` : days > 0 ? `入驻${days}天` : '新入驻'
}
