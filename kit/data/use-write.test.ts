/*
 * Runs `useWrite` as a page would, and checks what the user is told, what is sent and which
 * follow-ups run. `onPage` mounts a small component on a fake page and hands out its `write`. A
 * test calls that like a tap, moves the fake clock and reads the messages from `document.body`.
 * The write lock lives in a module and outlasts a test, so the timers are run out after each one.
 */
import type { Page } from '../pages/stack'
import type { WriteOptions } from './use-write'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import { pageKey } from '../pages/page-hooks'
import { pages, stack } from '../pages/pages'
import { accepted, resendIfLost, setLastTap } from './replies'
import { stop, useWrite } from './use-write'

vi.mock('../log')

// The fake clock also drives `Date.now()`, so the time between two taps is what the test advances.
beforeEach(() => vi.useFakeTimers())
// A write without a reply frees the lock only when its timeout fires. Run the timers before the
// real clock returns, or the next test would wait for that lock.
afterEach(async () => {
  await vi.runAllTimersAsync()
  vi.useRealTimers()
})

/**
 * `setup` runs during `mount`, so `write` is set before the return. `close` ends the component's
 * scope: `page.isGone()` turns true although `shown` stays true.
 */
function onPage<Reply, Args extends unknown[] = []>(action: (...args: Args) => Reply | Promise<Reply>, options: WriteOptions<Args, Reply> = {}) {
  const shown = ref(true)
  let write!: ReturnType<typeof useWrite<Args, Reply>>
  const app = createApp({
    setup() {
      write = useWrite(action, options)
      return () => null
    },
  })
  app.provide(pageKey, { shown } as Page).mount(document.createElement('div'))
  return { write, shown, close: () => app.unmount() }
}

it.each([
  [{ code: '200', message: '好' }, '已保存'],
  [{ code: '0' }, '已保存'],
  [{ code: '' }, '已保存'],
  [{ code: 'a1b2-id' }, '已保存'],
  [undefined, '已保存'],
  [{ code: '500', message: '名额已满' }, '名额已满'],
  [{ code: -1, msg: '名额已满' }, '名额已满'],
  [{ code: 'FAIL', message: '名额已满' }, '名额已满'],
  [{ toObject: () => ({ code: '400', message: '' }) }, '保存失败'],
])('after the reply %o shows "%s"', async (reply, told) => {
  // For the row `undefined`, the action returns no promise: the snapshot is told 'unsent', but the
  // write still counts as a success.
  const { write } = onPage(() => reply, { done: '已保存', failed: '保存失败' })
  expect([await write(), document.body.textContent]).toEqual([told === '已保存', told])
})

// In the row with two calls, `accepted` throws while the array is being built, so `send()` is
// never reached.
it.each<[string, (send: () => void) => unknown, WriteOptions<[], unknown>, string]>([
  ['a message from `check`', send => send(), { check: () => '请选择' }, '请选择'],
  ['`stop` with a message', () => stop('请先签字'), {}, '请先签字'],
  ['`stop` without a message', () => stop(), {}, ''],
  ['a refusal of the first of two calls', send => [accepted({ code: '500', message: '不行' }), send()], {}, '不行'],
  ['a reply that `ok` rejects', () => ({ isSuccess: false, addMessage: '不匹配' }), { ok: () => false }, '不匹配'],
  ['a reply without a message that `ok` rejects with one', () => ({ result: false }), { ok: () => '可能已审核', failed: '请重试' }, '可能已审核'],
])('sends nothing more and does not call `then` after %s', async (_, action, options, told) => {
  // One mock stands for both the service call and `then`, so a count of 0 rules out both.
  const further = vi.fn()
  const { write } = onPage(() => action(further), { ...options, mask: '提交中', done: '已保存', then: further })
  expect([await write(), document.body.textContent, further.mock.calls.length]).toEqual([false, told, 0])
})

it('hides the error of the last try when the user tries again', async () => {
  const send = vi.fn().mockRejectedValueOnce('名额已满')
  const { write } = onPage(send)
  expect([await write(), document.body.textContent]).toEqual([false, '名额已满'])
  // No time has passed since the failure, yet this is no double tap: a failed run is forgotten at
  // once. The text is empty because there is no `done` and the page is shown.
  expect([await write(), document.body.textContent]).toEqual([true, ''])
})

it('calls `then` only when the user is back on the page, and ignores taps until `then` has ended', async () => {
  const [send, then] = [vi.fn(), vi.fn()]
  const { write, shown } = onPage(send, { done: '已保存', wait: 'toast', then })
  write()
  await vi.advanceTimersByTimeAsync(1000)
  // The first write has its reply, but its follow-up still waits for the toast, so its key is
  // still in `runs`.
  write()
  shown.value = false
  await vi.advanceTimersByTimeAsync(5000)
  expect([write.busy, send.mock.calls.length, then.mock.calls.length]).toEqual([true, 1, 0])
  shown.value = true
  // Advancing by 0 ms just lets the watcher in `page.shown()` and the promises after it run.
  await vi.advanceTimersByTimeAsync(0)
  expect([write.busy, then.mock.calls.length]).toEqual([false, 1])
})

it('writes once for a double tap, and lets the writes of other pages wait for the reply', async () => {
  const replies: (() => void)[] = []
  const send = vi.fn((_row: string) => new Promise<void>(resolve => replies.push(resolve)))
  // These are the `shown` flags of three pages, and hide the imported `pages` in this test.
  const pages = [ref(true), ref(true), ref(true)]
  const writes = pages.map((shown) => {
    let write!: (row: string) => Promise<boolean>
    createApp({
      setup() {
        // A `then` that never ends must not block the other pages.
        write = useWrite(send, { then: () => new Promise(() => {}) })
        return () => null
      },
    }).provide(pageKey, { shown } as Page).mount(document.createElement('div'))
    return write
  })
  void writes[0]!('一')
  await vi.advanceTimersByTimeAsync(10)
  // 10 ms after the first tap is within `doubleTapTime`, so the tap is dropped silently. The one
  // at 1010 ms is dropped with a message.
  expect([await writes[0]!('一'), document.body.textContent]).toEqual([false, ''])
  await vi.advanceTimersByTimeAsync(1000)
  expect([await writes[0]!('一'), document.body.textContent]).toEqual([false, '正在提交，请稍候'])
  void writes[1]!('二')
  const left = writes[2]!('三')
  await vi.advanceTimersByTimeAsync(3000)
  expect([document.body.textContent, send.mock.calls]).toEqual(['上一项操作尚未完成，请稍候', [['一']]])

  // The third page is left while its write still queues for the lock, so `stopIfLeft` ends that
  // write once it gets its turn.
  pages[2]!.value = false
  replies[0]!()
  // The second write has to get the lock and call `send` first: only then does `replies[1]` exist.
  await vi.advanceTimersByTimeAsync(10)
  replies[1]!()
  expect([await left, document.body.textContent, send.mock.calls]).toEqual([false, '您已离开页面，操作未提交', [['一'], ['二']]])
})

it('lets another page write although the reply to the first write never comes', async () => {
  void onPage(() => new Promise(() => {})).write()
  const next = onPage(async () => {}).write()
  // This has to be longer than `writeTimeout`, after which the first write's lock expires.
  await vi.advanceTimersByTimeAsync(66_000)
  expect(await next).toBe(true)
})

it('ignores repeated taps on a row, but not taps on other rows, while `then` reloads the list', async () => {
  const send = vi.fn(async (_row: string) => {})
  const { write } = onPage(send, { then: () => new Promise(() => {}) })
  // The third tap is sent, as 一 is written and 二 was tapped since. The fourth repeats the latest
  // key, so it is ignored.
  for (const row of ['一', '二', '一', '一']) {
    void write(row)
    await vi.advanceTimersByTimeAsync(50)
  }
  expect(send.mock.calls).toEqual([['一'], ['二'], ['一']])
})

it('writes once for a double tap, even if the reply comes before the second tap', async () => {
  const send = vi.fn(async () => {})
  const { write } = onPage(send)
  expect([await write(), await write()]).toEqual([true, false])
  // The run is kept until 300 ms after the tap, even though the reply came at 0 ms.
  await vi.advanceTimersByTimeAsync(300)
  expect([await write(), send.mock.calls.length]).toEqual([true, 2])
})

it('if the reply to the first try was lost and the second try is refused, tells the user that the first may have succeeded', async () => {
  const lost = Object.assign(new Error('lost'), { mayHaveArrived: true })
  const { write } = onPage(vi.fn().mockRejectedValueOnce(lost).mockRejectedValue(new Error('已有此人')))
  await write()
  await write()
  // Read only the toast: the dialog about the lost reply was never answered and may still be in
  // the body.
  expect(document.querySelector('.app-toast')!.textContent).toBe('已有此人（上次提交可能已经成功，请核对）')
})

it('if the app itself sends a lost write again and this is refused, still counts the write as lost: the first try may have succeeded', async () => {
  // `write` does this before it sends. This test calls `resendIfLost` directly, so it has to do it
  // itself.
  setLastTap(Date.now())
  const lost = Object.assign(new Error('lost'), { mayHaveArrived: true, again: async () => ({ code: '500', message: '已处理' }) })
  const reply = resendIfLost<object>(Promise.reject(lost))
  await vi.advanceTimersByTimeAsync(1000)
  const refusal = await reply
  expect(() => accepted(refusal)).toThrow(lost)
})

it('if the user leaves the page before the reply, reports the success in a toast, opens the success popup when they are back, and skips the `then` of a `repeatable` write', async () => {
  const [popup, call] = [vi.fn(), vi.fn()]
  const reply = () => new Promise<void>(resolve => setTimeout(resolve, 5))
  const told: unknown[] = []
  const [form, contact] = [onPage(reply, { wait: popup }), onPage(reply, { repeatable: true, done: '已联系', then: call })]
  for (const { write, shown } of [form, contact]) {
    void write()
    await vi.advanceTimersByTimeAsync(0)
    shown.value = false
    // `noteLeaving` gets no argument and cannot see this page's `shown`, so the top page has to
    // change too.
    stack.top.value = {} as Page
    await vi.advanceTimersByTimeAsync(10)
    told.push(document.querySelector('.app-toast')?.textContent)
  }
  expect([told, popup.mock.calls.length]).toEqual([['提交成功', '已联系'], 0])
  form.shown.value = contact.shown.value = true
  await vi.advanceTimersByTimeAsync(10)
  expect([popup.mock.calls.length, call.mock.calls.length]).toEqual([1, 0])
})

it('calls `then` after the success popup, or goes back one page instead if the user closed the popup with the back key', async () => {
  const back = vi.spyOn(pages, 'back').mockResolvedValue()
  const then = vi.fn()
  // `wait` returns false if the user closed the popup with the back key.
  for (const wait of [() => true, () => false])
    await onPage(() => {}, { wait, then }).write()
  // `true` leads to `then`. `false` leads to `back(1)`, as `then` is a function and gives no
  // number of pages.
  expect([then.mock.calls.length, back.mock.calls]).toEqual([1, [[1]]])
})

it('ignores the second tap of a double tap on a button with `@click="save"`, which passes the event', async () => {
  const send = vi.fn(() => new Promise(() => {}))
  const { write: save } = onPage(send)
  const home = document.createElement('div')
  createApp(() => h('button', { onClick: save })).mount(home)
  for (let tap = 0; tap < 2; tap++) {
    // Without the event both taps have the key `[]`, and the first is still under way.
    home.querySelector('button')!.click()
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(send).toHaveBeenCalledOnce()
})

it('ignores taps on a closed page', async () => {
  const send = vi.fn()
  const { write, close } = onPage(send)
  close()
  await write()
  expect(send).not.toHaveBeenCalled()
})
