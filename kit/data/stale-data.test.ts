import type { Page } from '../pages/stack'
import type { ReadOptions } from './use-loaded'
import { expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, ref } from 'vue'
import { pageKey } from '../pages/page-hooks'
import { useLoaded } from './use-loaded'
import { useWrite } from './use-write'

vi.mock('../log')

interface Row { id: number, area: number }

const settle = () => new Promise(done => setTimeout(done))
const lost = () => Promise.reject(Object.assign(new Error('lost'), { mayHaveArrived: true }))

/** Opens a page that shows `stored`. Its `service` can fail (`isDown`) or reply late (`isSlow`). */
function open(stored: { rows: Row[] }, options?: ReadOptions<Row[]>) {
  const service = { calls: 0, isDown: false, answer: () => {}, isSlow: false }
  const shown = ref(true)
  const page = { shown } as Page
  const send = vi.fn(async (_row?: Row) => {})
  let parts!: { rows: ReturnType<typeof useLoaded<Row[]>>, write: (row?: Row) => Promise<boolean>, doubtful: () => Promise<boolean>, leadOn: () => Promise<boolean> }
  createApp({
    setup() {
      const rows = useLoaded(async () => {
        service.calls++
        const rows = structuredClone(stored.rows)
        if (service.isDown)
          throw new Error('down')
        if (service.isSlow)
          await new Promise<void>(resolve => service.answer = resolve)
        return rows
      }, options)
      parts = { rows, write: useWrite(send), doubtful: useWrite(lost), leadOn: useWrite(() => {}) }
      return () => null
    },
  }).provide(pageKey, page).mount(document.createElement('div'))
  return { service, shown, send, ...parts }
}

it.each<[string, (page: ReturnType<typeof open>, stored: { rows: Row[] }) => unknown, boolean, string]>([
  ['writes if nothing has changed', () => {}, true, ''],
  ['writes after it has repeated a failed reload', () => {}, true, ''],
  ['does not write if a number has changed in the meantime', (_, stored) => stored.rows[0]!.area = 3, false, '内容有更新，请核对后再操作'],
  ['writes to an unchanged row although another row has been deleted', (_, stored) => stored.rows.pop(), true, ''],
  ['does not write while the reload fails', page => page.service.isDown = true, false, '未能加载最新内容，请稍后重试'],
])('%s', async (name, happen, isWritten, told) => {
  const stored = { rows: [{ id: 1, area: 1378 }, { id: 2, area: 5 }] }
  const page = open(stored)
  await settle()
  const row = page.rows.data![0]!
  if (name !== 'writes if nothing has changed') {
    page.service.isDown = true
    await page.rows.reload()
    page.service.isDown = false
  }
  happen(page, stored)
  expect([await page.write(row), page.send.mock.calls.length, document.querySelector('.app-toast')?.textContent ?? '']).toEqual([isWritten, Number(isWritten), told])
  document.body.innerHTML = ''
})

it('writes although a value has changed that the write does not depend on', async () => {
  const stored = { rows: [{ id: 1, area: 1378 }] }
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
  await above.leadOn()
  await settle()
  expect(calls()).toEqual([1, 1, 1])

  below.shown.value = false
  void above.doubtful()
  await settle()
  expect(calls()).toEqual([1, 2, 1])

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
  page.send.mockImplementation(() => new Promise<void>(resolve => reply = resolve))
  page.service.answer()
  await settle()

  void page.rows.reload()
  stored.rows.shift()
  reply()
  expect(await isWritten).toBe(true)
  page.service.isSlow = false
  page.service.answer()
  await settle()
  expect([page.rows.data, page.service.calls]).toEqual([stored.rows, 4])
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
  expect([await writes[0]!(), await writes[1]!()]).toEqual([false, true])
})

it('reloads after ten minutes in the background or on another day, but not after five minutes', async () => {
  const list = open({ rows: [{ id: 1, area: 1 }] })
  await settle()
  const calls: number[] = []
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 1, 12) })
  for (const back of [new Date(2026, 4, 1, 12, 5), new Date(2026, 4, 1, 12, 25), new Date(2026, 4, 1, 23, 59), new Date(2026, 4, 2, 0, 1)]) {
    for (const hidden of [true, false]) {
      vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
      hidden || vi.setSystemTime(back)
      document.dispatchEvent(new Event('visibilitychange'))
    }
    await settle()
    calls.push(list.service.calls)
  }
  vi.useRealTimers()
  expect(calls).toEqual([1, 2, 3, 4])
})
