import type { Sent } from './typed'
import { reactive, ref } from 'vue'
import { logError } from './log'
import { query } from './query'
import { isSame } from './records'
import { refusalOf } from './replies'
import { copyOf, follow } from './typed'
import { keepUpToDate } from './up-to-date'

export interface Loaded<T> {
  /** A form edits what is in it. To assign it tells how it is stored by now: without a row that was just deleted, say. */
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
  /** It stands beside a form that does not send it, and never holds that up. */
  beside?: boolean
  /** What a write on its page depends on, where the rest changes by being looked at. */
  basis?: (data: NonNullable<T>) => unknown
}

/** One record, a few figures or a plain list from the services. It loads by itself; `<Loaded>` shows it. A form edits `data` itself: what the user types there stays when it loads again. */
export function useLoaded<Reply>(fetch: () => Promise<Reply>, { basis, ...options }: ReadOptions<Plain<NoInfer<Reply>>> = {}): Loaded<Plain<Reply>> {
  const requests = query(fetch)
  const shown = ref()
  let came = copyOf(undefined)
  let sent: Sent | undefined
  const loaded = reactive({
    get data() { return shown.value },
    set data(stored) { came = copyOf(shown.value = stored) },
    state: 'loading',
    refusal: undefined,
    reload,
  }) as Loaded<Plain<Reply>>
  const ask = keepUpToDate({ shown: () => basis && loaded.data ? basis(loaded.data) : loaded.data, state: () => loaded.state, reload, send, ...options })
  let asked = false

  function send() {
    const own: Sent = sent = { ...copyOf(loaded.data), isStored: false }
    return () => {
      own.isStored = true
    }
  }

  async function reload(): Promise<void> {
    asked = true
    const { current, send } = requests.start()
    const arrive = ask()
    if (requests.changed())
      loaded.data = sent = undefined
    loaded.state = 'loading'
    try {
      const reply = await send()
      if (!current())
        return
      const isShown = arrive(() => {
        [shown.value, came] = follow(shown.value, plain(reply), came, sent)
        loaded.state = 'ready'
      })
      if (!isShown)
        return reload()
      if (sent?.isStored)
        sent = undefined
    }
    catch (error) {
      if (!current())
        return
      logError(error)
      loaded.state = 'failed'
      loaded.refusal = refusalOf(error)
      // What is gone, or no longer his, takes its buttons along, but not what he has typed.
      if (loaded.refusal && isSame(loaded.data, came.whole))
        loaded.data = undefined
    }
  }

  // After the page has been set up: when that has asked already (`onShow(profile.reload)`), once is enough.
  Promise.resolve().then(() => asked ? undefined : reload())

  return loaded
}
