import type { DialogTexts } from '../messages/feedback'
import { getCurrentInstance, inject, onScopeDispose, ref, watch } from 'vue'
import { alert, confirm, hideToast, loading, messageOf, sayBusy, toast, toastError } from '../messages/feedback'
import { pageKey } from '../pages/page-hooks'
import { noteLeaving, pages } from '../pages/pages'
import { pauseScreen } from '../pages/pause-taps'
import { accepted, mayHaveArrived, setLastTap, timeLeft, writeTimeout } from './replies'
import { takeSnapshot } from './stale-data'
import { PartlyStored } from './stored-record'
import { acquireLock } from './write-lock'

/*
 * Almost every write of the app goes through `useWrite`. The steps from the tap to the end:
 *
 * 1. Ignore the second tap of a double tap.
 * 2. Wait for the lock: the app does one write at a time.
 * 3. Reload stale or `shared` data. If they have changed since the tap, stop and tell the user.
 * 4. Call `check`, then ask the question `ask`.
 * 5. Call the service and check its reply: it can be a refusal although the call succeeded.
 * 6. Show the outcome. Then run the follow-up (`wait`, `then`) as soon as the page is shown. The page's next write
 *    waits until the follow-up has ended.
 */

export interface WriteOptions<Args extends unknown[], Reply> {
  /** Returns why the write cannot start: `() => !ticked.length && '请选择人员'`. Called again after the answer to `ask`. */
  check?: (...args: Args) => string | false | undefined
  /**
   * Other users may have changed the data on the screen: a buyer cancels an order that the seller has just confirmed.
   * The app loads the data again before the write, also if they are not stale.
   */
  shared?: boolean
  /** A question that the user has to confirm before the write is sent. */
  ask?: string | DialogTexts | ((...args: Args) => string | DialogTexts | undefined)
  /** Called when the user answers `ask` with no. */
  declined?: () => unknown
  /** Covers the screen with this text during the call. */
  mask?: string
  /**
   * Whether a reply without an error code is a success: `reply => reply.getIsSuccess()`. If the reply gives no reason
   * for a refusal, and a retry cannot help, add one: `reply => reply.getResult() || '该记录可能已审核'`.
   */
  ok?: (reply: Reply) => boolean | string
  /** Shown when the write fails and the error has no message. */
  failed?: string | ((...args: Args) => string | undefined)
  /**
   * For an action that changes no record on the screen and may be done twice, such as a sign-in or a phone call.
   * It does not wait for other writes, a lost reply counts as a failure, and `then` is not called if the user
   * has left the page.
   */
  repeatable?: boolean
  /**
   * The success message. If `wait` opens a popup, the popup replaces the message. But if the user has left the page,
   * the message is shown at once, and the popup opens when they come back. Without `done`, a user who has left the page
   * sees "提交成功", unless the write is `repeatable`.
   */
  done?: string | ((reply: Reply, ...args: Args) => string | undefined)
  /**
   * What to wait for before `then`: the end of the `done` toast ('toast'), a time in ms, or a function that opens a
   * popup and returns its result. If the result is false (the user has pressed the back key) and `then` is a function,
   * the app goes back one page instead of calling it.
   */
  wait?: 'toast' | number | ((reply: Reply, ...args: Args) => unknown)
  /**
   * What to do after a success, as soon as the page is shown. A number goes back that many pages. If the write has no
   * arguments, such as that of a form, the page ignores taps until the promise that `then` returns is settled (at most
   * ten seconds). To let the user go on during a reload, return nothing: `() => void list.reload()`.
   */
  then?: 'back' | number | ((reply: Reply, ...args: Args) => unknown)
}

export interface Write<Args extends unknown[] = []> {
  /** Resolves to true after a success. It never throws: `useWrite` itself shows errors to the user. */
  (...args: Args): Promise<boolean>
  /**
   * True from the tap to the reply, except while the question `ask` is open. For a write without arguments, such as
   * that of a form, it stays true until `then` has ended (at most ten seconds).
   */
  readonly busy: boolean
}

export const waitedTooLong = '等待时间过长，操作未提交，请重试'
/** In ms: a second tap within this time belongs to the same double tap. */
const doubleTapTime = 300
/** In ms: after this time the user is told what the write waits for. */
const patience = 3000

/** The error that `stop` throws to end an action before it sends anything. */
export class Stop extends Error {}

/** Ends an action before it sends anything, with a message or silently. */
export function stop(text = ''): never {
  throw new Stop(text)
}

const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

function outcomeOf(error: unknown) {
  if (error instanceof Stop)
    return 'unsent'
  if (error instanceof PartlyStored)
    return 'stored'
  return mayHaveArrived(error) ? 'lost' : 'refused'
}

type Snapshot = ReturnType<typeof takeSnapshot>
type Lock = Awaited<ReturnType<typeof acquireLock>>

/**
 * For each page, the follow-up (`wait`, `then`) of its last write. The page's next write waits until the follow-up has
 * ended, because the follow-up may close the page.
 */
const followUps = new WeakMap<object, Promise<unknown>>()

/**
 * `action` calls the service and returns the reply, which `useWrite` checks. An action that makes several calls has to
 * check the earlier replies itself, by `accepted`. If the action returns undefined and not a promise, `useWrite`
 * assumes that it has sent nothing, but only opened a page, for example.
 *
 * A call with the same arguments as one that is still under way is ignored, as the second tap of a double tap. If it is
 * meant, give it an argument that differs.
 */
export function useWrite<Args extends unknown[], Reply>(
  action: (...args: Args) => Reply | Promise<Reply>,
  options: NoInfer<WriteOptions<Args, Reply>> = {},
): Write<Args> {
  const { check, shared, ask, declined, mask, ok, failed, repeatable, done, wait, then } = options
  const component = getCurrentInstance()
  const page = usePresence()
  /** How many calls wait or are under way. */
  const calls = ref(0)
  const isFollowUpRunning = ref(false)
  /** The writes under way, by their arguments, until their follow-ups have ended. */
  const runs = new Map<string, { isWritten: boolean, tappedAt: number }>()
  let lastKey: string | undefined
  let isErrorShown = false
  /** The arguments of the last write whose reply was lost. */
  let unansweredKey: string | undefined

  async function write(...given: Args) {
    // Leave out the event that Vue passes with `@click="save"`: it would make a double tap's second tap a new write.
    const args = given.filter(value => !(value instanceof Event)) as Args
    const key = JSON.stringify(args)
    const tappedAt = Date.now()
    if (isIgnored(key, tappedAt))
      return false
    const run = { isWritten: false, tappedAt }
    runs.set(lastKey = key, run)
    // Hide the error of the last try: it would look like the outcome of this one.
    if (isErrorShown)
      hideToast()
    const hasLeft = noteLeaving()
    const title = document.querySelector('.page-host:not(.page-below):not(.page-leave-active) h1')?.textContent
    const unmark = markTapped()
    const snapshot = repeatable ? undefined : takeSnapshot(component, args, page.own, shared)
    let lock: Lock | undefined
    let followUp: Promise<unknown> = Promise.resolve()
    try {
      lock = snapshot && await showBusy(acquireOwnLock(), '上一项操作尚未完成，请稍候')
      await test(args, snapshot)
      // If loading the latest data took so long that the lock has expired, stop: other pages may write now.
      if (lock?.isReleased)
        stop(waitedTooLong)
      const confirmedAt = await askFirst(args, tappedAt, snapshot, lock)
      if (!confirmedAt)
        return false
      setLastTap(confirmedAt)
      if (snapshot && timeLeft() < 0)
        stop(waitedTooLong)
      lock?.extend()
      const reply = await send(args, snapshot)
      run.isWritten = true
      unansweredKey = undefined
      lock?.release()
      isFollowUpRunning.value = !args.length
      followUp = runFollowUp(reply, args, hasLeft).catch(error => void showError(error, args, false))
      if (snapshot && page.own && (!args.length || typeof then !== 'function'))
        followUps.set(page.own, followUp.finally(() => followUps.delete(page.own!)))
      await Promise.race([followUp, pause(writeTimeout)])
    }
    catch (error) {
      void showError(error, args, !repeatable, page.isShown() ? '' : title)
    }
    finally {
      lock?.release()
      unmark()
      // The reply may come before the second tap of a double tap: ignore that tap too.
      const rest = run.isWritten && !repeatable ? tappedAt + doubleTapTime - Date.now() : 0
      const forget = () => runs.get(key) === run && runs.delete(key)
      void followUp.then(() => rest > 0 ? setTimeout(forget, rest) : forget())
      if (!args.length)
        isFollowUpRunning.value = false
    }
    return run.isWritten
  }

  /** Whether the tap repeats a write that is under way, or hits a page that is closing. */
  function isIgnored(key: string, tappedAt: number) {
    const same = runs.get(key)
    // A tap with the same arguments is a repetition, unless the first write has succeeded and the user has since
    // started a write with other arguments.
    const isRepeated = same && !(same.isWritten && lastKey !== key)
    if (!page.isGone() && !isRepeated)
      return false
    // If the tap comes too late for a double tap, the user may think nothing happens: say that the write is under way.
    if (same && tappedAt - same.tappedAt > doubleTapTime)
      sayBusy()
    return true
  }

  /**
   * Shows the button as loading while `work` is under way. If that takes longer than `patience`, shows `text`, which
   * says what the write waits for.
   */
  async function showBusy<T>(work: Promise<T>, text?: string) {
    const timer = text ? setTimeout(toast, patience, text) : undefined
    calls.value++
    try {
      return await work
    }
    finally {
      clearTimeout(timer)
      calls.value--
    }
  }

  /** Acquires the lock after the follow-up of this page's last write has ended. */
  async function acquireOwnLock(): Promise<Lock> {
    const lock = await acquireLock()
    const followUp = page.own && followUps.get(page.own)
    if (!followUp)
      return lock
    lock.release()
    await Promise.race([followUp, pause(writeTimeout).then(() => followUps.delete(page.own!))])
    stopIfLeft()
    return acquireOwnLock()
  }

  function stopIfLeft() {
    if (!page.isShown())
      stop('您已离开页面，操作未提交')
  }

  async function test(args: Args, snapshot?: Snapshot) {
    const conflict = snapshot && await showBusy(snapshot.findConflict(), '正在加载最新内容，请稍候')
    // The latest data are loaded now, so the second tap of a double tap would find no conflict: ignore it, as the user
    // has not read them yet.
    if (conflict)
      pauseScreen()
    const obstacle = conflict || check?.(...args)
    if (obstacle)
      stop(obstacle)
    if (snapshot)
      stopIfLeft()
  }

  /** Asks the question `ask`, if any. Returns the time of the tap or the answer, or undefined if the user says no. */
  async function askFirst(args: Args, tappedAt: number, snapshot?: Snapshot, lock?: Lock) {
    const question = typeof ask === 'function' ? ask(...args) : ask
    if (!question)
      return tappedAt
    lock?.hold()
    if (!await confirm(typeof question === 'string' ? { message: question } : question)) {
      declined?.()
      return undefined
    }
    const confirmedAt = Date.now()
    lock?.extend()
    // Check again: the data may have changed while the question was open.
    await test(args, snapshot)
    return confirmedAt
  }

  async function send(args: Args, snapshot?: Snapshot) {
    const unmask = mask ? loading(mask) : undefined
    const end = snapshot?.send()
    try {
      const result = action(...args)
      const reply = accepted(await showBusy(Promise.resolve(result)), ok)
      end?.(result === undefined ? 'unsent' : 'stored')
      return reply
    }
    catch (error) {
      end?.(outcomeOf(error))
      throw error
    }
    finally {
      unmask?.()
    }
  }

  function successText(reply: Reply, args: Args) {
    const isSeen = page.isShown()
    // The popup that `wait` opens replaces the message.
    if (isSeen && typeof wait === 'function')
      return undefined
    const text = typeof done === 'function' ? done(reply, ...args) : done
    return text ?? (isSeen || repeatable ? undefined : '提交成功')
  }

  async function runFollowUp(reply: Reply, args: Args, hasLeft: () => boolean) {
    const text = successText(reply, args)
    const shown = text ? toast(text, { kind: 'success' }) : undefined
    if (wait === 'toast')
      await shown
    else if (typeof wait === 'number')
      await pause(wait)
    const isCancelled = typeof wait === 'function' && await page.shown() && await wait(reply, ...args) === false
    // If another page covers this one, call `then` when the user comes back. Don't skip it: it may have to close the
    // form that was sent.
    if (then && !(repeatable && hasLeft()) && await page.shown()) {
      await (typeof then === 'function' && !isCancelled
        ? then(reply, ...args)
        : pages.back(typeof then === 'number' ? then : 1))
    }
  }

  /** Pass the `title` of the page if the user has left it: the message about a lost reply begins with the title. */
  async function showError(error: unknown, args: Args, isWrite: boolean, title = '') {
    const key = JSON.stringify(args)
    if (error instanceof Stop) {
      if (error.message)
        toast(error.message)
    }
    else if (isWrite && mayHaveArrived(error)) {
      unansweredKey = key
      // A dialog, not a toast: after a minute of waiting the user may not be looking at the screen.
      alert(`${title && `“${title}”：`}网络不稳定，未收到回复，本次操作可能已经成功。再次提交时，系统会先核对，避免重复。`, { confirmText: '我知道了' })
    }
    else {
      const fallback = typeof failed === 'function' ? failed(...args) : failed
      isErrorShown = true
      await toastError(unansweredKey === key ? `${messageOf(error, fallback)}（上次提交可能已经成功，请核对）` : error, fallback)
      isErrorShown = false
    }
  }

  return Object.defineProperty(write, 'busy', { get: () => calls.value > 0 || isFollowUpRunning.value }) as Write<Args>
}

/**
 * Marks only the tapped button or row as loading, as all rows of a list share one `useWrite`. Returns a function that
 * removes the mark.
 */
function markTapped() {
  const tapped = (window.event?.target as Element | undefined)?.closest?.('button, .list-row')
  tapped?.setAttribute('aria-busy', 'true')
  return () => tapped?.removeAttribute('aria-busy')
}

/**
 * Tells whether the component's page is on top. A component outside of a page, such as an overlay, counts as shown
 * while it is mounted.
 */
function usePresence() {
  const page = inject(pageKey, undefined)
  const isGone = ref(false)
  onScopeDispose(() => isGone.value = true)
  const isShown = () => page ? page.shown.value : !isGone.value

  return {
    own: page,
    isShown,
    isGone: () => isGone.value,
    /** Waits while another page covers this one. Resolves to false if the page is closed meanwhile. */
    async shown() {
      if (!isShown() && !isGone.value)
        await new Promise(resolve => watch([isShown, isGone], resolve, { once: true }))
      return isShown()
    },
  }
}
