import type { DialogTexts } from './feedback'
import { getCurrentInstance, inject, onScopeDispose, ref, watch } from 'vue'
import { alert, confirm, hideToast, loading, messageOf, toast, toastError } from './feedback'
import { pageKey } from './pages/page-hooks'
import { noteLeaving, pages } from './pages/pages'
import { accepted } from './replies'
import { findNews, noteWrite, oldReads } from './up-to-date'

/** In the order in which they act. */
export interface WriteOptions<Args extends unknown[], Reply> {
  /** Answers a text when the write cannot start: `() => !ticked.length && '请选择人员'`. Asked again after the question. */
  check?: (...args: Args) => string | false | undefined
  /** The question to confirm first. */
  ask?: string | DialogTexts | ((...args: Args) => string | DialogTexts | undefined)
  /** When that question is answered with no. */
  declined?: () => unknown
  /** Masks the screen with this text while the action runs. */
  mask?: string
  /** The reply's own success field, or a stricter test than that of its `code`: `reply => reply.getIsSuccess()`. */
  ok?: (reply: Reply) => boolean
  /** Shown when the write fails without a message of its own. */
  failed?: string | ((...args: Args) => string | undefined)
  /** Changes no record that a page shows, and does no harm when sent twice (a sign-in, a phone call): a call without an answer is a plain failure, and who has gone on is left alone. */
  repeatable?: boolean
  /** Shown on success, also when the user has left meanwhile. */
  done?: string | ((reply: Reply, ...args: Args) => string | undefined)
  /** Before `then`: the end of the `done` toast, so many ms, or a popup that the function opens. Its answer false, that of the back key, leads back instead. */
  wait?: 'toast' | number | ((reply: Reply, ...args: Args) => unknown)
  /** Only while the page is shown: another waits for the user's return, but for a `repeatable` one. A number goes back that many pages. */
  then?: 'back' | number | ((reply: Reply, ...args: Args) => unknown)
}

export interface Write<Args extends unknown[] = []> {
  /** True when it was written. It never throws: the user has been told. */
  (...args: Args): Promise<boolean>
  /** While its call is under way; without arguments, as a form's, to the end of `then`. */
  readonly busy: boolean
}

/** In ms: the second of two hasty taps comes within. */
const moment = 300

class Stop extends Error {}

const mayHaveArrived = (error: unknown) => !!(error as { mayHaveArrived?: boolean } | undefined)?.mayHaveArrived

/** Ends an action before it sends anything; without a text, silently. */
export function stop(text = ''): never {
  throw new Stop(text)
}

/**
 * The one way to write: one call at a time, and no failure taken for a success.
 * The action answers the reply of its call, which is checked; an action of several calls hands the earlier ones to `accepted`.
 */
export function useWrite<Args extends unknown[], Reply>(
  action: (...args: Args) => Reply | Promise<Reply>,
  options: NoInfer<WriteOptions<Args, Reply>> = {},
): Write<Args> {
  const { check, ask, declined, mask, ok, failed, repeatable, done, wait, then } = options
  const component = getCurrentInstance()
  const page = usePresence()
  const isSending = ref(false)
  const isGoingOn = ref(false)
  /** What was tapped, until the page has gone on from it: the same again is no second wish. */
  const wishes = new Set<string>()
  /** From the tap to the reply. */
  let isLocked = false
  let isFailureShown = false
  /** The wish whose reply was lost. */
  let doubt: string | undefined

  async function write(...args: Args) {
    const wish = JSON.stringify(args)
    // A page that slides out can still be tapped.
    if (page.isGone() || wishes.has(wish))
      return false
    if (isLocked) {
      toast('上一项操作尚未完成，请稍候')
      return false
    }
    isLocked = true
    wishes.add(wish)
    const tappedAt = Date.now()
    // Else it would read as the outcome of this try.
    if (isFailureShown)
      hideToast()
    const hasLeft = noteLeaving()
    const free = markTapped()
    let isWritten = false
    try {
      if (!await isReady(args))
        return false
      const reply = await send(args)
      isWritten = true
      isLocked = false
      doubt = undefined
      isGoingOn.value = !args.length
      await goOn(reply, args, hasLeft)
    }
    catch (error) {
      void tell(error, args, !isWritten && !repeatable)
    }
    finally {
      free()
      // Also when the reply was quicker than his finger.
      const rest = isWritten && !repeatable ? tappedAt + moment - Date.now() : 0
      rest > 0 ? setTimeout(() => wishes.delete(wish), rest) : wishes.delete(wish)
      if (!isWritten)
        isLocked = false
      if (!args.length)
        isGoingOn.value = false
    }
    return isWritten
  }

  /** False when the user has thought better of it. */
  async function isReady(args: Args) {
    const test = (obstacle?: string | false) => obstacle && stop(obstacle)
    const old = repeatable ? [] : oldReads(component)
    if (old.length) {
      isSending.value = true
      test(await findNews(old, args).finally(() => isSending.value = false))
    }
    test(check?.(...args))
    const question = typeof ask === 'function' ? ask(...args) : ask
    if (question) {
      if (!page.isShown())
        return false
      if (!await confirm(typeof question === 'string' ? { message: question } : question)) {
        declined?.()
        return false
      }
      // What was ticked may have gone meanwhile.
      test(check?.(...args))
    }
    return true
  }

  async function send(args: Args) {
    const unmask = mask ? loading(mask) : undefined
    let isSent = true
    let isInDoubt = false
    isSending.value = true
    try {
      const answer = action(...args)
      // What answers nothing at once has called no service: it only leads on.
      isSent = answer !== undefined
      return accepted(await answer, ok)
    }
    catch (error) {
      isInDoubt = mayHaveArrived(error)
      throw error
    }
    finally {
      isSending.value = false
      unmask?.()
      // The page itself goes on by `then`, which a write in doubt never reaches.
      if (isSent && !repeatable)
        noteWrite(isInDoubt ? undefined : page.own)
    }
  }

  async function goOn(reply: Reply, args: Args, hasLeft: () => boolean) {
    // Who has left gets no popup.
    const unseen = typeof wait === 'function' && !page.isShown() ? '提交成功' : undefined
    const text = (typeof done === 'function' ? done(reply, ...args) : done) ?? unseen
    const told = text ? toast(text, { kind: 'success' }) : undefined
    if (wait === 'toast')
      await told
    else if (typeof wait === 'number')
      await new Promise(resolve => setTimeout(resolve, wait))
    const goesOn = typeof wait !== 'function' || !await page.shown() || await wait(reply, ...args) !== false
    // A call or a map is no longer wanted by who has gone on; a form that was sent has to close.
    if (then && !(repeatable && hasLeft()) && await page.shown())
      await (typeof then === 'function' && goesOn ? then(reply, ...args) : pages.back(typeof then === 'number' ? then : 1))
  }

  async function tell(error: unknown, args: Args, isWrite: boolean) {
    const wish = JSON.stringify(args)
    if (error instanceof Stop) {
      if (error.message)
        toast(error.message)
    }
    else if (isWrite && mayHaveArrived(error)) {
      doubt = wish
      // No toast: after a minute of waiting nobody looks at the screen.
      alert('网络不稳定，未收到回复。本次操作可能已经成功，请先查看结果，避免重复提交。', { confirmText: '我知道了' })
    }
    else {
      const fallback = typeof failed === 'function' ? failed(...args) : failed
      isFailureShown = true
      await toastError(doubt === wish ? `${messageOf(error, fallback)}（上次提交可能已经成功，请核对）` : error, fallback)
      isFailureShown = false
    }
  }

  return Object.defineProperty(write, 'busy', { get: () => isSending.value || isGoingOn.value }) as Write<Args>
}

/** Of many buttons or rows in a list the tapped one shows that it is being acted on. Ends with the function it answers. */
function markTapped() {
  const tapped = (window.event?.target as Element | undefined)?.closest?.('button, .list-row')
  tapped?.setAttribute('aria-busy', 'true')
  return () => tapped?.removeAttribute('aria-busy')
}

/** Outside of a page (in an overlay) a component counts as shown for as long as it lives. */
function usePresence() {
  const page = inject(pageKey, undefined)
  const isGone = ref(false)
  onScopeDispose(() => isGone.value = true)
  const isShown = () => page ? page.shown.value : !isGone.value

  return {
    own: page,
    isShown,
    isGone: () => isGone.value,
    /** Waits while another page covers this one: else the user would come back to a form that he can send again. */
    async shown() {
      if (!isShown() && !isGone.value)
        await new Promise(resolve => watch([isShown, isGone], resolve, { once: true }))
      return isShown()
    },
  }
}
