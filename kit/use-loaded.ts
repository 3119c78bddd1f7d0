import { reactive } from 'vue'
import { logError } from './log'
import { query } from './query'
import { refusalOf } from './replies'
import { keepUpToDate } from './up-to-date'

export interface Loaded<T> {
  data: T | undefined
  state: 'loading' | 'ready' | 'failed'
  /** Why the services will not answer this user: asking again cannot help. */
  refusal?: string
  /** Loads again. The old data stay until the new are there, unless the query has changed. */
  reload: () => Promise<void>
}

/** A service's reply stands for its plain record. */
type Plain<Reply> = Reply extends { toObject: () => infer Record } ? Record : Reply

function plain<Reply>(reply: Reply) {
  return ((reply as { toObject?: () => unknown } | undefined)?.toObject?.() ?? reply) as Plain<Reply>
}

export interface ReadOptions<T = unknown> {
  /** No write changes it, and none sends it: news, the choices of a field. */
  lasting?: boolean
  /** The fields of its page edit something else: it may load again while they are filled in. */
  beside?: boolean
  /** What a write on its page depends on, where the rest changes by being looked at. */
  basis?: (data: NonNullable<T>) => unknown
}

/** One record, a few figures or a plain list from the services. It loads by itself; `<Loaded>` shows it. */
export function useLoaded<Reply>(fetch: () => Promise<Reply>, { basis, ...options }: ReadOptions<Plain<NoInfer<Reply>>> = {}): Loaded<Plain<Reply>> {
  const requests = query(fetch)
  const loaded = reactive({ data: undefined, state: 'loading', refusal: undefined, reload }) as Loaded<Plain<Reply>>
  const ask = keepUpToDate({ shown: () => basis && loaded.data ? basis(loaded.data) : loaded.data, state: () => loaded.state, reload, ...options })
  let asked = false

  async function reload(): Promise<void> {
    asked = true
    const { current, send } = requests.start()
    const arrives = ask()
    if (requests.changed())
      loaded.data = undefined
    loaded.state = 'loading'
    try {
      const reply = await send()
      if (!current())
        return
      if (!arrives())
        return reload()
      loaded.data = plain(reply)
      loaded.state = 'ready'
    }
    catch (error) {
      if (!current())
        return
      logError(error)
      loaded.state = 'failed'
      loaded.refusal = refusalOf(error)
      // What is gone, or no longer his, takes its buttons along.
      if (loaded.refusal)
        loaded.data = undefined
    }
  }

  // After the page has been set up: when that has asked already (`onShow(profile.reload)`), once is enough.
  Promise.resolve().then(() => asked ? undefined : reload())

  return loaded
}
