import type { AddressEntry } from './release/GoodAddress.vue'
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, h, reactive } from 'vue'
import { api } from '../../api'
import LoadTree from './LoadTree.vue'
import GoodAddress from './release/GoodAddress.vue'
import SelectAdreesList from './SelectAdreesList.vue'

/* The pickers that no page places so far. */

const answer = async <Result>(result: Result) => ({ success: true, message: '', result })
const seen = (test: () => unknown) => vi.waitFor(test, 10_000)

function show(draw: () => ReturnType<typeof h>) {
  const home = document.body.appendChild(Object.assign(document.createElement('div'), { id: 'app' }))
  createApp(draw).mount(home)
  return home
}
afterEach(() => document.body.replaceChildren())

it('is a field that names its value, hands on a choice, and goes where a level is empty', async () => {
  vi.spyOn(api, 'loadTreeData').mockImplementation(({ pidValue }) => answer(pidValue ? [] : [{ key: '1', title: '青山镇' }]))
  vi.spyOn(api, 'loadTreeview').mockImplementation((_, { key }) => answer([`地区${key}`]))
  const props = reactive({ dictCode: 'area', pidField: 'parent', pidValue: '', value: '9' })
  const home = show(() => h(LoadTree, { ...props, 'onUpdate:value': key => props.value = key }))
  await seen(() => expect(home.textContent).toContain('地区9'))

  home.querySelector('button')!.click()
  await seen(() => document.querySelector<HTMLElement>('[role=option]')!.click())
  await seen(() => expect(home.textContent).toContain('地区1'))

  props.pidValue = '1'
  await seen(() => expect(home.textContent).toBe(''))
})

it('takes an area from a sheet once it is confirmed', async () => {
  vi.spyOn(api, 'loadTreeData').mockImplementation(({ pidValue }) => answer(pidValue ? [] : [{ key: '1', title: '青山镇' }]))
  vi.spyOn(api, 'loadTreeview').mockImplementation((_, { key }) => answer([`全称${key}`]))
  const props = reactive({ modelValue: '' })
  const home = show(() => h(SelectAdreesList, { ...props, 'onUpdate:modelValue': code => props.modelValue = code }))
  await seen(() => home.querySelector('button')!.click())
  await seen(() => document.querySelector<HTMLElement>('[role=option]')!.click())
  expect(props.modelValue).toBe('')
  await seen(() => [...document.querySelectorAll('button')].find(button => button.textContent!.trim() === '确认')!.click())
  await seen(() => expect(home.textContent).toContain('全称1'))
})

it('shows and hands on the address that was tapped', async () => {
  const entry: AddressEntry = { linkName: '张三', phone: '13811112222', area: '1', area_dictText: '青山镇', address: '3号', wechat: '' }
  const chosen = vi.fn()
  const home = show(() => h(GoodAddress, { entries: [entry], onAddressInfo: chosen }))
  await seen(() => expect(home.textContent).toContain('请选择地址'))
  home.querySelector<HTMLElement>('.van-cell')!.click()
  await seen(() => expect(document.body.textContent).toContain('青山镇/3号'))
  document.querySelector<HTMLElement>('article')!.click()
  await seen(() => expect(home.querySelector('.van-cell')!.textContent).toContain('3号'))
  expect(chosen).toHaveBeenCalledWith(entry)
})
