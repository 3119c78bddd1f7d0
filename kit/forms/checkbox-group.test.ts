/*
 * Mounts three rows that draw their text through a mock, ticks the second, and reads from the
 * mock's calls which rows were rendered.
 */
import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import TickedRows from './fixture/TickedRows.vue'

it('a tick renders only the ticked row again', async () => {
  const ticked = ref<string[]>([])
  const draw = vi.fn((row: string) => row)
  const rows = ['张娟', '李梅', '王小明']
  const home = document.body.appendChild(document.createElement('div'))
  createApp(() => h(TickedRows, { rows, draw, 'modelValue': ticked.value, 'onUpdate:modelValue': now => ticked.value = now })).mount(home)
  // Vue ignores events that come in the millisecond in which it has added their listener.
  await new Promise(resolve => setTimeout(resolve, 2))
  home.querySelectorAll<HTMLElement>('[role=checkbox]')[1]!.click()
  await nextTick()
  expect(ticked.value).toEqual(['李梅'])
  expect(Array.from(home.querySelectorAll('[role=checkbox]'), row => row.getAttribute('aria-checked'))).toEqual(['false', 'true', 'false'])
  // Three calls come from mounting, the fourth from the tick. The root renders again too, as it
  // reads `ticked.value`; if all rows followed, there would be six calls.
  expect(draw.mock.calls.flat()).toEqual([...rows, '李梅'])
})
