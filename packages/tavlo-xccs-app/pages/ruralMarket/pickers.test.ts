/*
 * Mounts each picker in a small Vue app and works it as a user would, by clicking elements and
 * reading the rendered text. The api calls of the two area pickers are mocked: `loadTreeData`
 * supplies the options and `loadTreeview` the text for a key. Props are reactive and the update
 * handlers write back to them, so a choice travels the full `v-model` loop before the text is
 * checked.
 */
import type { AddressEntry } from './release/GoodAddress.vue'
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, h, reactive } from 'vue'
import { api } from '../../api'
import LoadTree from './LoadTree.vue'
import GoodAddress from './release/GoodAddress.vue'
import SelectAdreesList from './SelectAdreesList.vue'

/* These tests cover form fields that no page uses yet. Pages show LoadTree and SelectAdreesList only as plain lists, and do not use GoodAddress. */

const replyWith = async <Result>(result: Result) => ({ success: true, message: '', result })
/**
 * Repeats `test` until it stops throwing, for up to 10 seconds. A callback that merely returns
 * false counts as passed, so use `expect` or a `!` access that throws.
 */
const waitUntil = (test: () => unknown) => vi.waitFor(test, 10_000)

function mount(draw: () => ReturnType<typeof h>) {
  const home = document.body.appendChild(Object.assign(document.createElement('div'), { id: 'app' }))
  createApp(draw).mount(home)
  return home
}
// Options and buttons are looked up in the whole document, so elements left from one test could be
// clicked by the next.
afterEach(() => document.body.replaceChildren())

it('a LoadTree field shows the chosen entry, and is hidden if there are no entries to choose from', async () => {
  vi.spyOn(api, 'loadTreeData').mockImplementation(({ pidValue }) => replyWith(pidValue ? [] : [{ key: '1', title: '青山镇' }]))
  vi.spyOn(api, 'loadTreeview').mockImplementation((_, { key }) => replyWith([`地区${key}`]))
  const props = reactive({ dictCode: 'area', pidField: 'parent', pidValue: '', value: '9' })
  const home = mount(() => h(LoadTree, { ...props, 'onUpdate:value': key => props.value = key }))
  await waitUntil(() => expect(home.textContent).toContain('地区9'))

  home.querySelector('button')!.click()
  await waitUntil(() => document.querySelector<HTMLElement>('[role=option]')!.click())
  await waitUntil(() => expect(home.textContent).toContain('地区1'))

  // With a parent of "1" the mock returns no entries, so the field must render no text at all.
  props.pidValue = '1'
  await waitUntil(() => expect(home.textContent).toBe(''))
})

it('selectAdreesList changes its value only when the user confirms the area', async () => {
  vi.spyOn(api, 'loadTreeData').mockImplementation(({ pidValue }) => replyWith(pidValue ? [] : [{ key: '1', title: '青山镇' }]))
  vi.spyOn(api, 'loadTreeview').mockImplementation((_, { key }) => replyWith([`全称${key}`]))
  const props = reactive({ modelValue: '' })
  const home = mount(() => h(SelectAdreesList, { ...props, 'onUpdate:modelValue': code => props.modelValue = code }))
  await waitUntil(() => home.querySelector('button')!.click())
  await waitUntil(() => document.querySelector<HTMLElement>('[role=option]')!.click())
  // Tapping an option is only a provisional choice: the model must still be empty here, before 确认
  // is clicked.
  expect(props.modelValue).toBe('')
  await waitUntil(() => [...document.querySelectorAll('button')].find(button => button.textContent!.trim() === '确认')!.click())
  await waitUntil(() => expect(home.textContent).toContain('全称1'))
})

it('goodAddress shows and emits the address that the user taps', async () => {
  // `area` holds a code and `area_dictText` its name. The list shows the name and `address` joined
  // by a slash: 青山镇/3号.
  const entry: AddressEntry = { linkName: '张三', phone: '13811112222', area: '1', area_dictText: '青山镇', address: '3号', wechat: '' }
  const chosen = vi.fn()
  const home = mount(() => h(GoodAddress, { entries: [entry], onAddressInfo: chosen }))
  await waitUntil(() => expect(home.textContent).toContain('请选择地址'))
  home.querySelector<HTMLElement>('.van-cell')!.click()
  await waitUntil(() => expect(document.body.textContent).toContain('青山镇/3号'))
  document.querySelector<HTMLElement>('article')!.click()
  await waitUntil(() => expect(home.querySelector('.van-cell')!.textContent).toContain('3号'))
  // Compares by content, so an equal copy of the entry would pass too.
  expect(chosen).toHaveBeenCalledWith(entry)
})
