/*
 * Mounts the input component in a Vue app of its own and checks what reaches the DOM: the type of
 * the input, its styles, the focus and the selected text. Each call of `show` adds another app to
 * the same document, so the fields of earlier calls remain there.
 */
import { expect, it } from 'vitest'
import { createApp, nextTick } from 'vue'
import MyInput from './MyInput.vue'

async function show(props: Record<string, unknown>) {
  // The element has to be attached to the document, because a detached input cannot take the
  // focus.
  const home = document.body.appendChild(document.createElement('div'))
  createApp(MyInput, { value: '123456', ...props }).mount(home)
  await nextTick()
  return { input: home.querySelector('input')!, icon: home.querySelector<HTMLElement>('.van-field__right-icon') }
}

it('hides a password until the eye icon is tapped', async () => {
  const { input, icon } = await show({ type: 'password' })
  expect(input.type).toBe('password')
  icon!.click()
  await nextTick()
  expect(input.type).toBe('text')
  expect((await show({ type: 'password', passwordIcon: false })).icon).toBeNull()
})

it('applies the styles in its props', async () => {
  const { input } = await show({ border: true, borderColor: 'red', placeholderStyle: 'color: green', customStyle: { opacity: '0.5' } })
  const field = input.closest<HTMLElement>('.van-field')!
  expect([field.style.borderColor, field.style.opacity]).toEqual(['red', '0.5'])
  // A style attribute cannot reach `::placeholder`, so the rule is in a style element. Its
  // selector must use the last class of this field.
  expect(field.querySelector('style')!.textContent).toMatch(new RegExp(`^\\s*\\.${[...field.classList].at(-1)} ::placeholder \\{ color: green \\}`))
})

it('focuses the field with the prop `focus`, and selects the given part of its text', async () => {
  const { input } = await show({ focus: true, selectionStart: 1, selectionEnd: 3 })
  // Mounting a second field, without `focus`, must not take the focus away from the first.
  expect((await show({ type: 'select' })).input.readOnly).toBe(true)
  expect(document.activeElement).toBe(input)
  expect([input.selectionStart, input.selectionEnd]).toEqual([1, 3])
})
