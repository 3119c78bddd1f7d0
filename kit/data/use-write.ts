import type { DialogTexts } from '../messages/feedback'
import { getCurrentInstance, inject, onScopeDispose, ref, watch } from 'vue'
import { alert, confirm, hideToast, loading, messageOf, sayBusy, toast, toastError } from '../messages/feedback'
import { pageKey } from '../pages/page-hooks'
import { noteLeaving, pages } from '../pages/pages'
import { accepted, mayHaveArrived, setLastTap, startDeadline, writeTimeout } from './replies'
import { invalidateReads, takeSnapshot } from './stale-data'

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
  /** Shown on success, also when the user has left meanwhile: then "提交成功" stands in for a missing text. Beside a popup only then, for he does not get that. */
  done?: string | ((reply: Reply, ...args: Args) => string | undefined)
  /** Before `then`: the end of the `done` toast, so many ms, or a popup that the function opens. Its answer false, that of the back key, leads back instead. */
  wait?: 'toast' | number | ((reply: Reply, ...args: Args) => unknown)
  /** Only while the page is shown: another waits for the user's return, but for a `repeatable` one. A number goes back that many pages. The form rests until it has ended, ten seconds at most: `() => void list.reload()` lets nobody wait for what only loads again. */
  then?: 'back' | number | ((reply: Reply, ...args: Args) => unknown)
}

export interface Write<Args extends unknown[] = []> {
  /** True when it was written. It never throws: the user has been told. */
  (...args: Args): Promise<boolean>
  /** While its call is under way; without arguments, as a form's, to the end of `then`. */
  readonly busy: boolean
}

const waitedTooLong = '等待时间过长，操作未提交，请重试'
/** In ms: the second of two hasty taps comes within. */
const moment = 300

/** What `stop` throws. */
export class Stop extends Error {}

const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

type Look = ReturnType<typeof takeSnapshot>
type Turn = Awaited<ReturnType<typeof acquireLock>>

/** Ends an action before it sends anything; without a text, silently. */
export function stop(text = ''): never {
  throw new Stop(text)
}

/** Ends with the reply to the last write, whatever page it came from. */
let lastLock: Promise<unknown> = Promise.resolve()
/** In ms: who waits longer reads for what. */
const patience = 3000

async function acquireLock() {
  const before = lastLock
  let end!: () => void
  lastLock = new Promise<void>(resolve => end = resolve)
  await before
  let timer: ReturnType<typeof setTimeout>
  const turn = {
    isOver: false,
    /** Without a limit while the user thinks. */
    limit(time?: number) {
      clearTimeout(timer)
      if (time)
        timer = setTimeout(turn.end, time, true)
    },
    end(isLate = false) {
      clearTimeout(timer)
      // The write may have been done: the next one looks.
      if (isLate)
        invalidateReads()
      turn.isOver = true
      end()
    },
  }
  turn.limit(writeTimeout)
  return turn
}

/** What leads on from a page after its write: until that has ended, the page's other buttons wait. */
const goingOn = new WeakMap<object, Promise<unknown>>()

/**
 * The one way to write: one write at a time, from its last look at what the user saw at his tap to its reply; and no failure
 * taken for a success. The action answers the reply of its call, which is checked; an action of several calls hands the earlier
 * ones to `accepted`.
 */
export function useWrite<Args extends unknown[], Reply>(
  action: (...args: Args) => Reply | Promise<Reply>,
  options: NoInfer<WriteOptions<Args, Reply>> = {},
): Write<Args> {
  const { check, ask, declined, mask, ok, failed, repeatable, done, wait, then } = options
  const component = getCurrentInstance()
  const page = usePresence()
  /** How many wait, or are under way. */
  const sending = ref(0)
  const isGoingOn = ref(false)
  /** What was tapped, until the page has gone on from it: the same again is no second wish, unless he has wished for something else since. */
  const wishes = new Map<string, { isWritten: boolean, tappedAt: number }>()
  let lastWish: string | undefined
  let isFailureShown = false
  /** The wish whose reply was lost. */
  let doubt: string | undefined

  async function write(...args: Args) {
    const wish = JSON.stringify(args)
    // A page that slides out can still be tapped.
    const same = wishes.get(wish)
    const tappedAt = Date.now()
    if (page.isGone() || (same && !(same.isWritten && lastWish !== wish))) {
      // By now he means it; after a success only when the page still has not gone on.
      if (same && tappedAt - same.tappedAt > (same.isWritten ? writeTimeout : moment))
        sayBusy()
      return false
    }
    const own = { isWritten: false, tappedAt }
    wishes.set(lastWish = wish, own)
    // Else it would read as the outcome of this try.
    if (isFailureShown)
      hideToast()
    const hasLeft = noteLeaving()
    const title = document.querySelector('.page-host:not(.page-below, .page-leave-active) h1')?.textContent
    const free = markTapped()
    const tryFind = repeatable ? undefined : takeSnapshot(component, args, page.own)
    let turn: Turn | undefined
    let isWritten = false
    /** What follows the write. */
    let further: Promise<unknown> = Promise.resolve()
    try {
      turn = tryFind && await busy(acquireOwnLock(), '上一项操作尚未完成，请稍候')
      await test(args, tryFind)
      // The lock has expired: other pages may write while the question is open.
      if (turn?.isOver)
        stop(waitedTooLong)
      const lastTap = await confirmed(args, tappedAt, tryFind, turn)
      if (!lastTap)
        return false
      setLastTap(lastTap)
      if (tryFind && startDeadline()())
        stop(waitedTooLong)
      turn?.limit(writeTimeout)
      const reply = await send(args, tryFind)
      isWritten = own.isWritten = true
      // Others may have written since, and what the page puts in its place now be old.
      const isOld = turn?.isOver
      turn?.end()
      doubt = undefined
      isGoingOn.value = !args.length
      further = goOn(reply, args, hasLeft).catch(error => void tell(error, args, false)).finally(() => isOld && invalidateReads())
      if (tryFind && page.own && (!args.length || typeof then !== 'function'))
        goingOn.set(page.own, further.finally(() => goingOn.delete(page.own!)))
      await Promise.race([further, pause(writeTimeout)])
    }
    catch (error) {
      void tell(error, args, !repeatable, page.isShown() ? '' : title)
    }
    finally {
      turn?.end()
      free()
      // Also when the reply was quicker than his finger.
      const rest = isWritten && !repeatable ? tappedAt + moment - Date.now() : 0
      const forget = () => wishes.get(wish) === own && wishes.delete(wish)
      void further.then(() => rest > 0 ? setTimeout(forget, rest) : forget())
      if (!args.length)
        isGoingOn.value = false
    }
    return isWritten
  }

  /** Shows that the write waits, or is under way. */
  async function busy<T>(work: Promise<T>, text?: string) {
    const timer = text ? setTimeout(toast, patience, text) : undefined
    sending.value++
    try {
      return await work
    }
    finally {
      clearTimeout(timer)
      sending.value--
    }
  }

  /** Begins when nobody else writes, and no write of this page still leads on: the page may be about to close. */
  async function acquireOwnLock(): Promise<Turn> {
    const turn = await acquireLock()
    const further = page.own && goingOn.get(page.own)
    if (!further)
      return turn
    turn.end()
    await Promise.race([further, pause(writeTimeout).then(() => goingOn.delete(page.own!))])
    stay()
    return acquireOwnLock()
  }

  function stay() {
    if (!page.isShown())
      stop('您已离开页面，操作未提交')
  }

  async function test(args: Args, tryFind?: Look) {
    const obstacle = (tryFind && await busy(tryFind.findNews(), '正在加载最新内容，请稍候')) || check?.(...args)
    if (obstacle)
      stop(obstacle)
    if (tryFind)
      stay()
  }

  /** When he last said that he wants it: at his tap, or by his yes to the question. */
  async function confirmed(args: Args, tappedAt: number, tryFind?: Look, turn?: Turn) {
    const question = typeof ask === 'function' ? ask(...args) : ask
    if (!question)
      return tappedAt
    turn?.limit()
    if (!await confirm(typeof question === 'string' ? { message: question } : question)) {
      declined?.()
      return undefined
    }
    const lastTap = Date.now()
    turn?.limit(writeTimeout)
    // Meanwhile it may have changed, and what was ticked may have gone.
    await test(args, tryFind)
    return lastTap
  }

  async function send(args: Args, tryFind?: Look) {
    const unmask = mask ? loading(mask) : undefined
    const end = tryFind?.send()
    try {
      const answer = action(...args)
      const reply = accepted(await busy(Promise.resolve(answer)), ok)
      // What answers nothing at once has called no service: it only leads on.
      end?.(answer === undefined ? 'unsent' : 'stored')
      return reply
    }
    catch (error) {
      end?.(error instanceof Stop ? 'unsent' : mayHaveArrived(error) ? 'lost' : 'refused')
      throw error
    }
    finally {
      unmask?.()
    }
  }

  async function goOn(reply: Reply, args: Args, hasLeft: () => boolean) {
    const hasPopup = typeof wait === 'function'
    const isSeen = page.isShown()
    const text = (hasPopup && isSeen ? undefined : typeof done === 'function' ? done(reply, ...args) : done) ?? (isSeen || repeatable ? undefined : '提交成功')
    const told = text ? toast(text, { kind: 'success' }) : undefined
    if (wait === 'toast')
      await told
    else if (typeof wait === 'number')
      await new Promise(resolve => setTimeout(resolve, wait))
    const goesOn = !hasPopup || !await page.shown() || await wait(reply, ...args) !== false
    // A call or a map is no longer wanted by who has gone on; a form that was sent has to close.
    if (then && !(repeatable && hasLeft()) && await page.shown())
      await (typeof then === 'function' && goesOn ? then(reply, ...args) : pages.back(typeof then === 'number' ? then : 1))
  }

  async function tell(error: unknown, args: Args, isWrite: boolean, title = '') {
    const wish = JSON.stringify(args)
    if (error instanceof Stop) {
      if (error.message)
        toast(error.message)
    }
    else if (isWrite && mayHaveArrived(error)) {
      doubt = wish
      // No toast: after a minute of waiting nobody looks at the screen.
      alert(`${title && `“${title}”：`}网络不稳定，未收到回复，本次操作可能已经成功。再次提交时，系统会先查询上次的结果。`, { confirmText: '我知道了' })
    }
    else {
      const fallback = typeof failed === 'function' ? failed(...args) : failed
      isFailureShown = true
      await toastError(doubt === wish ? `${messageOf(error, fallback)}（上次提交可能已经成功，请核对）` : error, fallback)
      isFailureShown = false
    }
  }

  return Object.defineProperty(write, 'busy', { get: () => sending.value > 0 || isGoingOn.value }) as Write<Args>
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
