import type { HttpCall } from '../http'
import { setTimeout as wait } from 'node:timers/promises'
import { Failure } from '../failure'
import { serveHttp } from '../http'
import { onReset } from '../reset'
import { printAtStart } from '../settings'

const services = ['video', 'recognition', 'diseases', 'upload'] as const
const known = ['well', 'refuse', 'slow', 'absent'] as const
type Service = typeof services[number]

/** The simulated fault of each external service. `reset` clears them. */
export const moods = new Map<Service, typeof known[number]>()
onReset(() => moods.clear())

printAtStart(
  site => `Trouble with ${services.join(', ')}: ${site}/outside/mood?service=video&mood=refuse (${known.join(', ')})`,
)

/** Wraps a service's handlers so that they apply its simulated fault. `refusal` is the reply for the fault "refuse". */
export function moody(service: Service, refusal: object) {
  return (handler: (call: HttpCall) => object | Promise<object>) => async (call: HttpCall) => {
    const mood = moods.get(service)
    if (mood === 'absent')
      throw new Failure(5, '服务不存在')
    if (mood === 'slow')
      await wait(4000)
    return mood === 'refuse' ? refusal : handler(call)
  }
}

export const formOf = async ({ body }: HttpCall) => Object.fromEntries(new URLSearchParams(String(await body())))

export default serveHttp({
  'GET /outside/mood': ({ query }) => {
    const [service, mood] = [services.find(name => name === query.service), known.find(name => name === query.mood)]
    if (service && mood)
      moods.set(service, mood)
    return Object.fromEntries(moods)
  },
})
