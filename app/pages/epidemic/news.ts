import { formatDate } from '@kit/date'
import { http } from '@kit/http'
import { config } from '@packages/tavlo-core-app/config'

export interface NewsItem {
  eventDescription: string
  eventTime?: string | number
  siteName?: string
  eventUrl: string
}

/**
 * Loads news about the epidemic. The platform forwards the reply of an external search unchanged, so the list is deep
 * inside the reply.
 */
export async function findNews(): Promise<NewsItem[]> {
  const query = { from_sf: 1, resource_id: '28565', alr: '1', query: '国内新型肺炎最新动态' }
  const reply = await http.get(`${config.baseUrl}/epidemic`, { query, quiet: true })
  const items = reply?.Result?.[0]?.items_v2?.[0]?.aladdin_res?.DisplayData?.result?.items
  if (!Array.isArray(items))
    throw new Error('资讯暂时无法获取')
  return items
}

/** `eventTime` can be a number of seconds or milliseconds, or a date as text. */
export function newsTime({ eventTime }: NewsItem) {
  const time = Number(eventTime)
  return formatDate(Number.isNaN(time) ? eventTime : time < 1e11 ? time * 1000 : time, 'YYYY年MM月DD日 HH:mm:ss')
}
