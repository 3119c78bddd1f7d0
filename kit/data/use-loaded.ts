import { reactive, ref } from 'vue'
import { logError } from '../log'
import { trackEdits } from './merge-edits'
import { query } from './query'
import { refusalOf } from './replies'
import { trackRead } from './stale-data'

export interface Loaded<T> {
  /** To assign it tells how it is stored by now: without a row that was just deleted, say. */
  data: T | undefined
  state: 'loading' | 'ready' | 'failed'
  /** Why the services will not answer this user: asking again cannot help. */
  refusal?: string
  /** Loads again. The old data stay until the new are there, unless the query has changed. */
  reload: () => Promise<void>
}

/** What is only shown: no part of it is assigned. Its arrays keep their type, for all that takes one, and so does an open record, a chart's for one. */
export type Shown<T> = T extends string | ((...args: never) => unknown) ? T
  : T extends unknown[] ? { [At in keyof T]: Shown<T[At]> }
    : string extends keyof T ? T
      : T extends object ? { readonly [Name in keyof T]: Shown<T[Name]> } : T

/** A service's reply stands for its plain record. */
type Plain<Reply> = Reply extends { toObject: () => infer Record } ? Record : Reply

function plain<Reply>(reply: Reply) {
  return ((reply as { toObject?: () => unknown } | undefined)?.toObject?.() ?? reply) as Plain<Reply>
}

export interface ReadOptions<T = unknown> {
  /** No write changes it, and none sends it: news, the choices of a field. */
  lasting?: boolean
  /** No write of its page sends it, and none waits for it: a mere figure, a list beside a form. */
  beside?: boolean
  /** What a write on its page depends on, where the rest changes by being looked at. */
  basis?: (data: NonNullable<T>) => unknown
}

/** One record, a few figures or a plain list from the services, to be shown. It loads by itself; `<Loaded>` shows it. */
export function useLoaded<Reply>(fetch: () => Promise<Reply>, options?: ReadOptions<Plain<NoInfer<Reply>>>): Loaded<Shown<Plain<Reply>>> {
  return load(fetch, options) as Loaded<Shown<Plain<Reply>>>
}

interface EditOptions<T> extends ReadOptions<T> {
  /** Sending the form deletes nothing: an entry that he has taken off it comes again. */
  addsOnly?: boolean
}

/** The same for what a form edits: what the user types into its `data` stays when it loads again, and all else follows the services. */
export function useEdited<Reply>(fetch: () => Promise<Reply>, { addsOnly, ...options }: EditOptions<Plain<NoInfer<Reply>>> = {}): Loaded<Plain<Reply>> {
  return load(fetch, options, trackEdits({ addsOnly }))
}

function load<Reply>(fetch: () => Promise<Reply>, { basis, ...options }: ReadOptions<Plain<Reply>> = {}, typed?: ReturnType<typeof trackEdits>): Loaded<Plain<Reply>> {
  const requests = query(fetch)
  const shown = ref()
  const loaded = reactive({
    get data() { return shown.value },
    set data(stored) { assign(stored) },
    state: 'loading',
    refusal: undefined,
    reload,
  }) as Loaded<Plain<Reply>>
  const { ask, noteShown } = trackRead({
    shown: () => basis && loaded.data ? basis(loaded.data) : loaded.data,
    state: () => loaded.state,
    reload,
    send: typed && (() => typed.send(loaded.data)),
    ...options,
  })
  let asked = false

  function assign(stored: unknown) {
    shown.value = stored
    typed?.assign(stored)
    noteShown()
  }

  async function reload(): Promise<void> {
    asked = true
    const { current, send } = requests.start()
    const arrive = ask()
    if (requests.changed())
      loaded.data = undefined
    loaded.state = 'loading'
    try {
      const reply = plain(await send())
      if (!current())
        return
      const isShown = arrive(() => {
        shown.value = typed ? typed.follow(shown.value, reply) : reply
        loaded.state = 'ready'
      })
      return isShown ? undefined : reload()
    }
    catch (error) {
      if (!current())
        return
      logError(error)
      loaded.state = 'failed'
      loaded.refusal = refusalOf(error)
      // What is gone, or no longer his, takes its buttons along, but not what he has typed.
      if (loaded.refusal && !typed?.isTouched(loaded.data))
        loaded.data = undefined
    }
  }

  // After the page has been set up: when that has asked already (`onShow(profile.reload)`), once is enough.
  Promise.resolve().then(() => asked ? undefined : reload())

  return loaded
}
