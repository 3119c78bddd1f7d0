/*
 * Checks that a selection shrinks with the visible rows and does not grow back, and that a batch
 * deletion sends only what is still selected.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { toast } from '../messages/feedback'
import { useBatchDelete } from './use-batch-delete'
import { useTicks } from './use-ticks'

vi.mock('../messages/feedback')

it('deselects a row that disappears from the list, and does not select it again when it comes back', async () => {
  const rows = ref(['a', 'b', 'c'])
  const { ticked, all } = useTicks(() => rows.value)
  all.value = true
  rows.value.splice(1, 1)
  await nextTick()
  expect([ticked.value, all.value]).toEqual([['a', 'c'], true])
  // The watcher only filters the selection, so the returning b stays deselected and `all` turns
  // false.
  rows.value = ['a', 'b', 'c']
  await nextTick()
  expect([ticked.value, all.value]).toEqual([['a', 'c'], false])
})

it('deletes only rows that are selected and visible, and keeps them selected if the service refuses', async () => {
  const rows = ref(['a', 'b'])
  const send = vi.fn(async () => {}).mockRejectedValueOnce(new Error('无权删除'))
  const then = vi.fn()
  const batch = effectScope().run(() => useBatchDelete(() => rows.value, send, { then }))!
  batch.toggle()
  await batch.remove(batch.ticked)
  expect(toast).toHaveBeenCalledWith('请选择要删除的内容')

  batch.all = true
  rows.value = ['b']
  await nextTick()
  // The first `send` rejects, so `then` does not run: the mode stays on and b stays selected for
  // the second attempt, which succeeds and clears both.
  await batch.remove(batch.ticked)
  expect(batch).toMatchObject({ isOn: true, ticked: ['b'] })
  await batch.remove(batch.ticked)
  expect(send.mock.calls).toEqual([[['b']], [['b']]])
  expect(batch).toMatchObject({ isOn: false, ticked: [] })
  expect(then).toHaveBeenCalledOnce()
})
