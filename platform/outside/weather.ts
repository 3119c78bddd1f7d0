/*
 * Answers weather requests with one of four fixed skies, and points the weather host of the
 * settings at its own route.
 */
import { now } from '../clock'
import { serveHttp } from '../http'
import { setSettings } from '../settings'

setSettings(({ site }) => ({ weatherHost: `${site}/outside/qweather`, weatherKey: 'development' }))

const skies = [['100', '晴', 26], ['101', '多云', 23], ['104', '阴', 19], ['305', '小雨', 16]] as const

/** Simulates the QWeather service. The weather changes every day. */
export default serveHttp({
  'GET /outside/qweather/v7/weather/now': ({ query: { key, location = '' } }) => {
    if (!key || !/^[\d.-]+,[\d.-]+$/.test(location))
      return { code: key ? '400' : '401' }
    // On the 6th, 6 % 4 is 2, so the day gets 阴 with 19 degrees.
    const [icon, text, temp] = skies[new Date(now()).getDate() % skies.length]!
    return { code: '200', updateTime: new Date(now()).toISOString(), now: { icon, text, temp: String(temp) } }
  },
})
