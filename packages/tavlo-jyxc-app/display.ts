import type { TagText } from '@kit/look'
import { getDeltaT } from '@kit/format'
import { money } from './money'

/** The whole yuan, and what stands small behind them: "12" and ".80/斤". */
export function priceParts(price: string | number | undefined, unit = '') {
  const [whole, cents] = Number(price) ? money(price).split('.') : ['0']
  return { whole, rest: `${cents ? `.${cents}` : ''}${unit && `/${unit}`}` }
}

/** Fresh is what was picked less than two days ago, or at a time unknown. A basket line tells no stock. */
export function cornerTag({ stock, pickDate = '' }: { stock?: string, pickDate?: string }): TagText | undefined {
  if (Number(stock) < 1)
    return { text: '售罄', tone: 'muted' }
  if (Number(stock) > 0 && !(getDeltaT(new Date(), pickDate.slice(0, 19)).days > 1))
    return { text: '抢鲜', tone: 'good' }
}

/** How long a shop has been there, in its largest unit. */
export function storeAge(createDate: string) {
  const { years, months, days } = getDeltaT(new Date(), createDate.slice(0, 19))
  return years ? `${years}年` : months ? `${months}月` : days ? `${days}天` : '0'
}
