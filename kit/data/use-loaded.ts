import { reactive, ref } from 'vue'
import { logError } from '../log'
import { trackEdits } from './merge-edits'
import { query } from './query'
import { goneText, refusalOf } from './replies'
import { trackRead } from './stale-data'

export interface Loaded<T> {
  /** After a write, assign the changed data to show them without a reload, such as the list without a deleted row. */
  data: T | undefined
  state: 'loading' | 'ready' | 'failed'
  /** The error message if a retry cannot help, for example because the record is gone or the user has no access. */
  refusal?: string
  /** Loads the data again. The old data stay visible meanwhile, unless the request has changed (a new search term). */
  reload: () => Promise<void>
}

/** Makes the fields of the data read-only. Arrays and `Record<string, …>` stay mutable, as components expect it. */
export type Shown<T> = T extends string | ((...args: never) => unknown) ? T
  : T extends unknown[] ? { [At in keyof T]: Shown<T[At]> }
    : string extends keyof T ? T
      : T extends object ? { readonly [Name in keyof T]: Shown<T[Name]> } : T

/** Protobuf replies are converted to plain objects. */
type Plain<Reply> = Reply extends { toObject: () => infer Record } ? Record : Reply

function plain<Reply>(reply: Reply) {
  return ((reply as { toObject?: () => unknown } | undefined)?.toObject?.() ?? reply) as Plain<Reply>
}

export interface ReadOptions<T = unknown> {
  /** For data that no write changes or depends on, such as news or a field's options. Writes don't reload them. */
  lasting?: boolean
  /**
   * For data such as a list beside a form: the form is sent even if the list has changed. Only writes to rows of the
   * list depend on it.
   */
  beside?: boolean
  /**
   * Returns the data on which a write depends. A write is stopped if these have changed since the user saw them, but
   * not if only other data have changed, such as the number of views.
   */
  basis?: (data: NonNullable<T>) => unknown
}

/** Loads data to display, when the component is created. Show them in `<Loaded>`. */
export function useLoaded<Reply>(
  fetch: () => Promise<Reply>,
  options?: ReadOptions<Plain<NoInfer<Reply>>>,
): Loaded<Shown<Plain<Reply>>> {
  return load(fetch, options) as Loaded<Shown<Plain<Reply>>>
}

interface EditOptions<T> extends ReadOptions<T> {
  /** Set it if the service keeps list entries that the user has removed from the form: a reload shows them again. */
  addsOnly?: boolean
}

/** Loads data for a form to edit. A reload keeps what the user has typed into `data` and updates the rest. */
export function useEdited<Reply>(
  fetch: () => Promise<Reply>,
  { addsOnly, ...options }: EditOptions<Plain<NoInfer<Reply>>> = {},
): Loaded<Plain<Reply>> {
  return load(fetch, options, trackEdits({ addsOnly }))
}

function load<Reply>(
  fetch: () => Promise<Reply>,
  { basis, ...options }: ReadOptions<Plain<Reply>> = {},
  edits?: ReturnType<typeof trackEdits>,
): Loaded<Plain<Reply>> {
  const requests = query(fetch)
  const shown = ref()
  const loaded = reactive({
    get data() { return shown.value },
    set data(stored) { assign(stored) },
    state: 'loading',
    refusal: undefined,
    reload,
  }) as Loaded<Plain<Reply>>
  const { startRequest, noteShown } = trackRead({
    shown: () => basis && loaded.data ? basis(loaded.data) : loaded.data,
    state: () => loaded.state,
    refusal: () => loaded.refusal,
    reload,
    send: edits && (() => edits.send(loaded.data)),
    ...options,
  })
  let isRequested = false

  function assign(stored: unknown) {
    shown.value = stored
    edits?.reset(stored)
    noteShown()
  }

  /**
   * What to tell the user if the record is gone. After a lost reply, their own write may be the reason: some services
   * return no record for a task that is done.
   */
  const whyGone = () => edits?.isUnanswered() ? '上次提交可能已经成功，请返回查看' : goneText

  async function reload(): Promise<void> {
    isRequested = true
    const { current, send } = requests.start()
    const receive = startRequest()
    if (requests.changed())
      loaded.data = undefined
    loaded.state = 'loading'
    try {
      const reply = plain(await send())
      if (!current())
        return
      // Without a record, a form that the user has edited would stay as it is, and could be sent. So mark it as failed.
      // Do the same with a form that was sent without a reply: the record may be gone because the user's task is done.
      if (reply === undefined && (edits?.isUnanswered() || edits?.isTouched(loaded.data))) {
        loaded.state = 'failed'
        loaded.refusal = whyGone()
        return
      }
      const isShown = receive(() => {
        shown.value = edits ? edits.merge(shown.value, reply) : reply
        loaded.state = 'ready'
      })
      return isShown ? undefined : reload()
    }
    catch (error) {
      if (!current())
        return
      logError(error)
      loaded.state = 'failed'
      loaded.refusal = refusalOf(error, whyGone())
      // If a retry cannot help, for example because the record is gone, hide its data and buttons. But keep a form that
      // the user has edited.
      if (loaded.refusal && !edits?.isTouched(loaded.data))
        loaded.data = undefined
    }
  }

  // Load after setup, unless the page has already started it (`onShow(profile.reload)`).
  Promise.resolve().then(() => isRequested ? undefined : reload())

  return loaded
}
