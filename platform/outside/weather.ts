import { now } from '../clock'
import { serveHttp } from '../http'

const skies = [['100', '晴', 26], ['101', '多云', 23], ['104', '阴', 19], ['305', '小雨', 16]] as const

/** Stands in for the QWeather service; the weather changes from day to day. */
export default serveHttp({
  'GET /outside/qweather/v7/weather/now': () => {
    const [icon, text, temp] = skies[new Date(now()).getDate() % skies.length]
    return { code: '200', updateTime: new Date(now()).toISOString(), now: { icon, text, temp: String(temp) } }
  },
})
