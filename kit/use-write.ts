import type { DialogTexts } from './feedback'
import { inject, onScopeDispose, ref, watch } from 'vue'
import { alert, confirm, hideToast, loading, toast, toastError } from './feedback'
import { pageKey } from './pages/page-hooks'
import { pages } from './pages/pages'
import { accepted } from './replies'
import { findNews, noteWrite, oldReads } from './up-to-date'

/** In the order in which they act. */
export interface WriteOptions<Args extends unknown[], Reply> {
  /** Answers a text when the write cannot start: `() => !ticked.length && '请选择人员'`. */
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
  failed?: string
  /** Changes no record that a page shows, and does no harm when sent twice (a sign-in): a call without an answer is a plain failure. */
  repeatable?: boolean
  /** Shown on success, also when the user has left meanwhile. */
  done?: string | ((reply: Reply, ...args: Args) => string | undefined)
  /** Before `then`: the end of the `done` toast, so many ms, or a popup that the function opens. Its answer false, that of the back key, leads back instead. */
  wait?: 'toast' | number | ((reply: Reply, ...args: Args) => unknown)
  /** Only while the page is shown. A number goes back that many pages. */
  then?: 'back' | number | ((reply: Reply, ...args: Args) => unknown)
}

export interface Write<Args extends unknown[] = []> {
  /** True when it was written. It never throws: the user has been told. */
  (...args: Args): Promise<boolean>
  /** From the tap to the end of `then`, but for the question. */
  readonly busy: boolean
}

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
  const page = usePresence()
  const busy = ref(false)
  let isLocked = false
  let isFailureShown = false

  async function write(...args: Args) {
    // A page that slides out can still be tapped.
    if (isLocked || page.isGone())
      return false
    isLocked = true
    // Else it would read as the outcome of this try.
    if (isFailureShown)
      hideToast()
    let isWritten = false
    try {
      const obstacle = check?.(...args)
      if (obstacle)
        stop(obstacle)
      const old = repeatable ? [] : oldReads(page.own)
      if (old.length) {
        busy.value = true
        const news = await findNews(old, args)
        if (news)
          stop(news)
        busy.value = false
      }
      const question = typeof ask === 'function' ? ask(...args) : ask
      if (question && !await confirm(typeof question === 'string' ? { message: question } : question)) {
        declined?.()
        return false
      }
      busy.value = true
      const reply = await send(args)
      isWritten = true
      await goOn(reply, args)
    }
    catch (error) {
      void tell(error, !isWritten && !repeatable)
    }
    finally {
      isLocked = busy.value = false
    }
    return isWritten
  }

  async function send(args: Args) {
    const unmask = mask ? loading(mask) : undefined
    let isSent = true
    let isInDoubt = false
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
      unmask?.()
      // The page itself goes on by `then`, which a write in doubt never reaches.
      if (isSent && !repeatable)
        noteWrite(isInDoubt ? undefined : page.own)
    }
  }

  async function goOn(reply: Reply, args: Args) {
    const text = typeof done === 'function' ? done(reply, ...args) : done
    const told = text ? toast(text, { kind: 'success' }) : undefined
    if (wait === 'toast')
      await told
    else if (typeof wait === 'number')
      await new Promise(resolve => setTimeout(resolve, wait))
    const goesOn = typeof wait !== 'function' || !await page.shown() || await wait(reply, ...args) !== false
    if (then && await page.shown())
      await (typeof then === 'function' && goesOn ? then(reply, ...args) : pages.back(typeof then === 'number' ? then : 1))
  }

  async function tell(error: unknown, isInDoubt: boolean) {
    if (error instanceof Stop) {
      if (error.message)
        toast(error.message)
    }
    else if (isInDoubt && mayHaveArrived(error)) {
      // No toast: after a minute of waiting nobody looks at the screen.
      alert('网络不稳定，未收到回复。本次操作可能已经成功，请先查看结果，避免重复提交。', { confirmText: '我知道了' })
    }
    else {
      isFailureShown = true
      await toastError(error, failed)
      isFailureShown = false
    }
  }

  return Object.defineProperty(write, 'busy', { get: () => busy.value }) as Write<Args>
}

/** Outside of a page (in an overlay) a component counts as shown for as long as it lives. */
function usePresence() {
  const page = inject(pageKey, undefined)
  const isGone = ref(false)
  onScopeDispose(() => isGone.value = true)
  const isShown = () => page ? page.shown.value : !isGone.value

  return {
    own: page,
    isGone: () => isGone.value,
    /** Waits while another page covers this one: else the user would come back to a form that he can send again. */
    async shown() {
      if (!isShown() && !isGone.value)
        await new Promise(resolve => watch([isShown, isGone], resolve, { once: true }))
      return isShown()
    },
  }
}
