import { useLoaded } from '@kit/data'
import { currentPosition } from '@kit/device'
import { http } from '@kit/http'
import { log } from '@kit/log'
import { globalData } from '@packages/tavlo-core-app/global-data'
import { settings } from './settings'

interface Weather { icon: string, text?: string, temp?: string }

/** The weather at the phone's position, or a note why it is not available. */
export function useWeather() {
  return useLoaded<{ now?: Weather, note?: string }>(async () => {
    if (!settings.weatherHost || !settings.weatherKey)
      return { note: '天气服务未配置' }
    const position = globalData.towncode
      || await currentPosition().then(({ longitude, latitude }) => `${longitude},${latitude}`, () => '')
    if (!position)
      return { note: '未定位，暂无天气' }
    // Two decimals name the village. The weather service need not know where in it the user is.
    const location = position.replace(/(\.\d\d)\d+/g, '$1')
    const reply = await http.get<{ code?: string, now?: Weather }>(`${settings.weatherHost}/v7/weather/now`, {
      query: { location, key: settings.weatherKey },
      quiet: true,
    })
    log(reply)
    if (reply.code !== '200' || !reply.now)
      throw new Error(`天气服务未返回天气（${reply.code}）`)
    return { now: reply.now }
  }, { lasting: true })
}
