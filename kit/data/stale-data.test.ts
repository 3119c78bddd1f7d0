/*
 * Checks how reads and writes on a page keep each other honest: a write must rest on data that is
 * still current, otherwise it resolves to false and sends nothing. Each test mounts a small Vue
 * app on a detached element, provides a page whose `shown` ref the test controls, and then
 * compares loader calls, sent writes and toast text. Pages in one test affect each other only
 * through the modules under test. The apps are not unmounted and toasts land in the shared
 * document, so counters are kept per page and tests that read a toast empty the body.
 */
import type { Page } from '../pages/stack'
import type { ReadOptions } from './use-loaded'
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, ref } from 'vue'
import { pageKey } from '../pages/page-hooks'
import { invalidateReads } from './stale-data'
import { useEdited, useLoaded } from './use-loaded'
import { usePagedList } from './use-paged-list'
import { useWrite } from './use-write'

vi.mock('../log')
// `settle` needs the real `setTimeout`; under timers left fake by an earlier test it would never
// resolve.
afterEach(() => void vi.useRealTimers())

interface Row { id: number, area: number, pageViewNum?: number }

/**
 * A timer callback runs after the promise callbacks already queued, so loads and writes that wait
 * for nothing slow are finished by then.
 */
const settle = () => new Promise(done => setTimeout(done))
/**
 * The flag `mayHaveArrived` sets this failure apart from a plain refusal: the service may have
 * carried out the write although no reply came.
 */
const lost = () => Promise.reject(Object.assign(new Error('lost'), { mayHaveArrived: true }))

/** Opens a page that shows `stored`. Its `service` can fail (`isDown`) or reply late (`isSlow`). */
function open(stored: { rows: Row[] }, options?: ReadOptions<Row[]>) {
  // `answer` does nothing until a slow call reaches its wait. Each slow call replaces it, so it
  // releases only the latest one.
  const service = { calls: 0, isDown: false, answer: () => {}, isSlow: false }
  const shown = ref(true)
  const page = { shown } as Page
  const send = vi.fn(async (_row?: Row) => {})
  // `mount` runs `setup` synchronously, so `parts` is filled before `open` returns, although the
  // first load is still under way.
  let parts!: { rows: ReturnType<typeof useLoaded<Row[]>>, write: (row?: Row) => Promise<boolean>, asking: () => Promise<boolean>, doubtful: () => Promise<boolean>, leadOn: () => Promise<boolean> }
  createApp({
    setup() {
      const rows = useLoaded(async () => {
        // Failing calls count too. The rows are cloned because tests change `stored` in place,
        // which must not alter data the page has already loaded.
        service.calls++
        const rows = structuredClone(stored.rows)
        if (service.isDown)
          throw new Error('down')
        if (service.isSlow)
          await new Promise<void>(resolve => service.answer = resolve)
        return rows
      }, options)
      // The action of `leadOn` returns undefined instead of a promise, while `doubtful` fails with
      // a lost reply each time.
      parts = { rows, write: useWrite(send), asking: useWrite(() => send(), { ask: '确定？' }), doubtful: useWrite(lost), leadOn: useWrite(() => {}) }
      return () => null
    },
  }).provide(pageKey, page).mount(document.createElement('div'))
  return { service, shown, send, ...parts }
}

// Columns: the test name, what happens just before the write, whether it is sent, and the toast
// text, which is empty if there is no toast.
it.each<[string, (page: ReturnType<typeof open>, stored: { rows: Row[] }) => unknown, boolean, string]>([
  ['writes if nothing has changed', () => {}, true, ''],
  ['writes after it has repeated a failed reload', () => {}, true, ''],
  ['does not write if a number has changed in the meantime', (_, stored) => stored.rows[0]!.area = 3, false, '内容有更新，请核对后再操作'],
  ['writes although somebody has viewed the row', (_, stored) => stored.rows[0]!.pageViewNum = 1, true, ''],
  ['writes to an unchanged row although another row has been deleted', (_, stored) => stored.rows.pop(), true, ''],
  ['does not write while the reload fails', page => page.service.isDown = true, false, '未能加载最新内容，请稍后重试'],
])('%s', async (name, happen, isWritten, told) => {
  const stored = { rows: [{ id: 1, area: 1378 }, { id: 2, area: 5 }] }
  const page = open(stored)
  await settle()
  const row = page.rows.data![0]!
  // The name picks the path. In all cases but the first, a failed reload leaves the old rows on
  // the page, so the write has to load again and meets whatever `happen` has changed.
  if (name !== 'writes if nothing has changed') {
    page.service.isDown = true
    await page.rows.reload()
    page.service.isDown = false
  }
  happen(page, stored)
  // The elements are evaluated in order, so the calls and the toast are read after the write has
  // ended. `Number(isWritten)` also demands that nothing is sent twice.
  expect([await page.write(row), page.send.mock.calls.length, document.querySelector('.app-toast')?.textContent ?? '']).toEqual([isWritten, Number(isWritten), told])
  document.body.innerHTML = ''
})

it('writes although a value has changed that the write does not depend on', async () => {
  const stored = { rows: [{ id: 1, area: 1378 }] }
  // `basis` narrows what is compared. The area goes from 1378 to 3, but the ids are [1] before and
  // after, so the write goes ahead and the page shows the new area.
  const page = open(stored, { basis: rows => rows.map(row => row.id) })
  await settle()
  page.service.isDown = true
  await page.rows.reload()
  page.service.isDown = false
  stored.rows[0]!.area = 3
  expect([await page.write(), page.rows.data]).toEqual([true, stored.rows])
})

it('after a lost reply, reloads the page at once, and the page below when it is shown again', async () => {
  const stored = { rows: [{ id: 1, area: 1 }] }
  const [below, above, lasting] = [open(stored), open(stored), open(stored, { lasting: true })]
  await settle()
  const calls = () => [below, above, lasting].map(page => page.service.calls)
  // An action that returns no promise makes no page load again: all counts stay at 1.
  await above.leadOn()
  await settle()
  expect(calls()).toEqual([1, 1, 1])

  below.shown.value = false
  // The page that wrote loads again at once (1 to 2). The hidden page below waits, and the lasting
  // read stays at 1 although its page is shown.
  void above.doubtful()
  await settle()
  expect(calls()).toEqual([1, 2, 1])

  // Two writes have now ended while `below` was hidden, yet showing it loads only once, from 1 to
  // 2.
  await above.write()
  below.shown.value = true
  await nextTick()
  await settle()
  expect(calls()).toEqual([2, 2, 1])
})

it('a write waits for a running reload, and a reload that starts during a write is repeated after it', async () => {
  const stored = { rows: [{ id: 1, area: 1 }, { id: 2, area: 2 }] }
  const page = open(stored)
  await settle()
  page.service.isSlow = true
  void page.rows.reload()
  const isWritten = page.write()
  await settle()
  expect(page.send).not.toHaveBeenCalled()
  let reply = () => {}
  // Set while `send` is still uncalled, so that the waiting write, once released, stays open until
  // `reply()`.
  page.send.mockImplementation(() => new Promise<void>(resolve => reply = resolve))
  page.service.answer()
  await settle()

  // This reload starts before the row is removed, so its reply may still hold two rows. The count
  // of 4 is the first load, the two reloads called here and the repeat after the write.
  void page.rows.reload()
  stored.rows.shift()
  reply()
  expect(await isWritten).toBe(true)
  page.service.isSlow = false
  page.service.answer()
  await settle()
  expect([page.rows.data, page.service.calls]).toEqual([stored.rows, 4])
})

it.each(['a colleague', 'a colleague to the tapped row', 'another page whose write has no reply yet'])('does not write if a reload under way at the tap brings a change by %s', async (by) => {
  vi.useFakeTimers()
  const stored = { rows: [{ id: 1, area: 1 }] }
  const [page, other] = [open(stored), open(stored)]
  await vi.advanceTimersByTimeAsync(0)
  let reply = () => {}
  if (by.startsWith('another page')) {
    other.send.mockReturnValue(new Promise<void>(resolve => reply = resolve))
    // Not awaited, because it cannot end before `reply()` at the bottom of the test.
    void other.write()
    // After ten seconds, other pages may write again.
    await vi.advanceTimersByTimeAsync(10_000)
    expect(await page.write()).toBe(true)
    await vi.advanceTimersByTimeAsync(300)
  }
  // In the third case this page has already sent once. Clearing the count lets all three cases
  // expect 0.
  page.send.mockClear()
  page.service.isSlow = true
  stored.rows[0]!.area = 3
  void page.rows.reload()
  const isWritten = by.endsWith('row') ? page.write(page.rows.data![0]) : page.write()
  // Lets the reload reach its wait; before that, `answer` would still be the empty function and
  // release nothing.
  await vi.advanceTimersByTimeAsync(0)
  page.service.answer()
  expect([await isWritten, page.send.mock.calls.length]).toEqual([false, 0])
  reply()
})

it('after a write to one row, writes to another row while the list is still reloading', async () => {
  const stored = { rows: [{ id: 1, area: 1 }, { id: 2, area: 2 }] }
  const page = open(stored)
  await settle()
  const [first, second] = page.rows.data!
  await page.write(first)
  // This reload is never answered, so the write to the second row can succeed only by not waiting
  // for it.
  page.service.isSlow = true
  void page.rows.reload()
  expect(await page.write(second)).toBe(true)
})

it('neither asks nor writes if loading the latest data has taken so long that other pages may write again', async () => {
  vi.useFakeTimers()
  const page = open({ rows: [{ id: 1, area: 1 }] })
  await vi.advanceTimersByTimeAsync(0)
  page.service.isSlow = true
  void page.rows.reload()
  const isWritten = page.asking()
  // Eleven seconds is past the ten after which other pages may write. The result is false although
  // the test never answers a question.
  await vi.advanceTimersByTimeAsync(11_000)
  page.service.answer()
  expect(await isWritten).toBe(false)
})

/** Opens a page that reads with `use`, and returns what it has read and its write. */
async function openWith(use: typeof useEdited | typeof useLoaded, fetch: () => Promise<object | undefined>, action: () => Promise<unknown>) {
  let read!: { data?: object }
  let write!: () => Promise<boolean>
  createApp({
    setup() {
      read = use(fetch)
      write = useWrite(action)
      return () => null
    },
  }).provide(pageKey, { shown: ref(true) } as Page).mount(document.createElement('div'))
  await settle()
  return { read, write }
}

// The lost write changes the id from '' to '1'. The record no longer matches what was shown, so
// the second write is stopped, whereas the form is sent. The mock fails only once; its later calls
// return undefined.
it.each([['sends a form', useEdited, true], ['does not repeat an action on a record', useLoaded, false]])('%s again if a lost write has changed what the page shows', async (_, use, isSent) => {
  let stored = { id: '', name: '甲' }
  const { write } = await openWith(use, async () => stored, vi.fn().mockImplementationOnce(() => {
    stored = { id: '1', name: '甲' }
    return lost()
  }))
  await write()
  expect(await write()).toBe(isSent)
})

// This error lacks `mayHaveArrived`. The record is fetched a second time, while the form keeps its
// single load.
it.each([['loads a record again', useLoaded, 2], ['does not load a form again', useEdited, 1]])('%s if the service has refused a write', async (_, use, times) => {
  const fetch = vi.fn(async () => ({ name: '甲' }))
  const { write } = await openWith(use, fetch, async () => Promise.reject(new Error('该请假已处理')))
  await write()
  await settle()
  expect(fetch).toHaveBeenCalledTimes(times)
})

it('does not send a form if its record has been deleted in the meantime', async () => {
  let isDeleted = false
  const send = vi.fn(async () => {})
  const { write } = await openWith(useEdited, async () => isDeleted ? Promise.reject(Object.assign(new Error('已删除'), { code: 5 })) : { name: '甲' }, send)
  isDeleted = true
  // Marks the loaded data as out of date, so the write has to fetch first and meets the deletion
  // before anything is sent. The toast then shows the error's own message.
  invalidateReads()
  expect([await write(), send.mock.calls.length, document.querySelector('.app-toast')?.textContent]).toEqual([false, 0, '已删除'])
  document.body.innerHTML = ''
})

it.each([
  ['says that the record is gone', false, '该信息不存在或已删除'],
  // The record may be gone because the user's task is done: then nobody has deleted it.
  ['after a lost reply, says that the user may have succeeded', true, '上次提交可能已经成功，请返回查看'],
])('does not send an edited form if the service now returns an empty record, and %s', async (_, isLost, told) => {
  let stored: object | undefined = { name: '甲' }
  const send = vi.fn(lost)
  const { read, write } = await openWith(useEdited, async () => stored, send)
  if (isLost)
    await write()
  // Edits the loaded object in place, as a form would. The name 乙 must survive the empty reply, so
  // that the user's input is not lost.
  Object.assign(read.data!, { name: '乙' })
  stored = undefined
  invalidateReads()
  expect([await write(), send.mock.calls.length, document.querySelector('.app-toast')?.textContent, read.data]).toEqual([false, Number(isLost), told, { name: '乙' }])
  document.body.innerHTML = ''
})

it('does not load a list after a write if the list was never shown', async () => {
  const fetch = vi.fn()
  // The composable runs inside a functional root component, and `&& null` makes it render nothing.
  // Mounting alone loads nothing, and `invalidateReads` must not start a first load.
  createApp(() => usePagedList(fetch) && null).provide(pageKey, { shown: ref(true) } as Page).mount(document.createElement('div'))
  invalidateReads()
  await settle()
  expect(fetch).not.toHaveBeenCalled()
})

it('a failed reload stops the writes of the same component, but not those of another component', async () => {
  const page = { shown: ref(true) } as Page
  const reads: ReturnType<typeof useLoaded<string>>[] = []
  const writes: (() => Promise<boolean>)[] = []
  let isDown = false
  const part = () => defineComponent(() => {
    reads.push(useLoaded(async () => isDown ? Promise.reject(new Error('down')) : 'data'))
    writes.push(useWrite(async () => {}))
    return () => null
  })
  const [one, other] = [part(), part()]
  createApp(() => [h(one), h(other)]).provide(pageKey, page).mount(document.createElement('div'))
  await settle()
  isDown = true
  await reads[0]!.reload()
  // `isDown` holds for both loaders, so the second write succeeds only because it does not load
  // again. The failure belongs to the component, not to the page they share.
  expect([await writes[0]!(), await writes[1]!()]).toEqual([false, true])
})

it('when the phone is online again, loads what has failed, but nothing else', async () => {
  const [failed, other] = [open({ rows: [] }), open({ rows: [] })]
  await settle()
  failed.service.isDown = true
  await failed.rows.reload()
  failed.service.isDown = false
  window.dispatchEvent(new Event('online'))
  await settle()
  // The failed page counts its first load, the failed reload and the one on `online`; the other
  // page stays at 1.
  expect([failed.rows.state, failed.service.calls, other.service.calls]).toEqual(['ready', 3, 1])
})

it('reloads after ten minutes in the background or on another day, but not after five minutes', async () => {
  const list = open({ rows: [{ id: 1, area: 1 }] })
  await settle()
  const calls: number[] = []
  // Only `Date` is faked, so `settle` still works with the real `setTimeout`.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 1, 12) })
  for (const back of [new Date(2026, 4, 1, 12, 5), new Date(2026, 4, 1, 12, 25), new Date(2026, 4, 1, 23, 59), new Date(2026, 4, 2, 0, 1)]) {
    for (const hidden of [true, false]) {
      vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
      // The clock moves only on return, so each absence starts at the previous return: 5 minutes
      // (no load), 20 minutes, over 11 hours, and 2 minutes across midnight, which loads because
      // the day differs.
      hidden || vi.setSystemTime(back)
      document.dispatchEvent(new Event('visibilitychange'))
    }
    await settle()
    calls.push(list.service.calls)
  }
  expect(calls).toEqual([1, 2, 3, 4])
})

it('reloads what the user sees when a new day begins', async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1, 23, 55) })
  // The timer for the new day is set again each time the app becomes visible.
  document.dispatchEvent(new Event('visibilitychange'))
  const list = open({ rows: [{ id: 1, area: 1 }] })
  // Moves to 23:59, still one load; three more minutes reach 00:02 and bring the second.
  await vi.advanceTimersByTimeAsync(4 * 60_000)
  const before = list.service.calls
  await vi.advanceTimersByTimeAsync(3 * 60_000)
  expect([before, list.service.calls]).toEqual([1, 2])
})
