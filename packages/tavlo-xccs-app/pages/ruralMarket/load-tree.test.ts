/*
 * Mounts LoadTree in a Vue app with both api calls mocked, and takes one field through a stored
 * key, a new choice and a parent without entries.
 */
import { expect, it, vi } from 'vitest'
import { createApp, h, reactive } from 'vue'
import { api } from '../../api'
import LoadTree from './LoadTree.vue'

const answer = async <Result>(result: Result) => ({ success: true, message: '', result })

it('is a field that names its value, hands on a choice, and goes where a level is empty', async () => {
  vi.spyOn(api, 'loadTreeData').mockImplementation(({ pidValue }) => answer(pidValue ? [] : [{ key: '1', title: '青山镇' }]))
  vi.spyOn(api, 'loadTreeview').mockImplementation((_, { key }) => answer([`地区${key}`]))
  // Key 9 is not among the mocked options, so the text 地区9 can only come from `loadTreeview`.
  const props = reactive({ dictCode: 'area', pidField: 'parent', pidValue: '', value: '9' })
  const home = document.body.appendChild(Object.assign(document.createElement('div'), { id: 'app' }))
  createApp(() => h(LoadTree, { ...props, 'onUpdate:value': key => props.value = key })).mount(home)
  await vi.waitFor(() => expect(home.textContent).toContain('地区9'), 10_000)

  home.querySelector('button')!.click()
  // Until an option is rendered, the click on null throws, which makes `waitFor` try again.
  await vi.waitFor(() => document.querySelector<HTMLElement>('[role=option]')!.click(), 10_000)
  await vi.waitFor(() => expect(home.textContent).toContain('地区1'), 10_000)

  props.pidValue = '1'
  await vi.waitFor(() => expect(home.textContent).toBe(''), 10_000)
})
