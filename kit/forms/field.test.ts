/*
 * Mounts the field in a real form and drives it through the DOM: each step sets the whole text and
 * the caret, as a browser would have done, and then dispatches the events. The tests compare the
 * shown text with the model value, since the two could differ. `show` adds its form at the end of
 * the body and leaves it there, so tests that need the elements take the body's last child.
 */
import type { FieldRule, FormInstance } from 'vant'
import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import Form from '../components/Form.vue'
import VanField from './field'
import { figure, identityNumber } from './formatters'
import { check, digits, mobile, whenTyped } from './rules'

/** Vue ignores events that come in the millisecond in which it has added their listener. */
const listening = () => new Promise(resolve => setTimeout(resolve, 2))

/** Shows a form with one field that has a stored value. */
async function show(stored: string | number, props: object, form: object = {}) {
  const value = ref<unknown>(stored)
  // Hides only the field. The form stays mounted and keeps what it has noted about typed values.
  const isShown = ref(true)
  const home = document.body.appendChild(document.createElement('div'))
  const self = ref<InstanceType<typeof Form>>()
  // `props` is spread while rendering, so a getter among them is read again each time, and a
  // change of what it reads causes a new rendering.
  createApp(() => h(Form, { ref: self, ...form }, () => isShown.value && h(VanField, { ...props, 'modelValue': value.value as string, 'onUpdate:modelValue': (typed: string) => value.value = typed }))).mount(home)
  await listening()
  const input = () => home.querySelector('input')!
  return {
    value,
    isShown,
    shown: () => input().value,
    passes: () => (self.value!.$refs.form as FormInstance).validate().then(() => true, () => false),
    // `text` is the whole content after the keystroke, not the added character. `caret` is the
    // position behind the input, and `data` the inserted text, which matters only when zeros are
    // typed over zeros.
    async type(text: string, caret = text.length, data?: string) {
      await listening()
      input().value = text
      // Must follow the assignment, which moves the caret, and precede the event, whose handlers
      // read the caret.
      input().setSelectionRange(caret, caret)
      input().dispatchEvent(new InputEvent('input', { data }))
      input().dispatchEvent(new Event('blur'))
      // The field gets the new value as a prop only when its parent has rendered. The next step
      // would otherwise be filtered against the old text.
      await nextTick()
    },
  }
}

// Each row has a stored value, the props, and pairs of typed and kept text that build on each
// other. With `maxlength` 3 and five stored characters, the limit is first 5, so a sixth is cut
// off. Once the text is down to two characters, the limit is 3, and typing the five again keeps
// three.
it.each([
  ['too long', '村口大槐树', { maxlength: 3 }, [['村口大槐树下', '村口大槐树'], ['村口大槐', '村口大槐'], ['村口', '村口'], ['村口大槐树', '村口大']]],
  ['not all digits', '0359-1234567', { type: 'digit' }, [['0359-12345678', '0359-12345678'], ['0359', '0359'], ['0359-1', '03591']]],
  ['a phone number', '', { type: 'tel', maxlength: 11 }, [['138 0013 8000', '13800138000'], ['138001380001', '13800138000'], ['138-0013-8002', '13800138002'], ['138-0013-80', '138001380'], ['\u202D+86 138 0013 8001\u202C', '13800138001']]],
  ['a phone number, with `inputmode`', '', { inputmode: 'tel' }, [['0086 138-0013-8000', '13800138000'], ['0359-1234567', '0359-1234567']]],
  ['a bank card number', '', { inputmode: 'numeric' }, [['6230 9900 ００00 0000 001', '6230990000000000001']]],
  ['an amount', '', { inputmode: 'decimal' }, [['１0，000。5', '10000.5'], ['五', '五']]],
  ['digits', '', { type: 'digit', maxlength: 11 }, [['138 0013 8000', '13800138000'], ['+86 138 0013 8001', '13800138001']]],
  ['an SMS code', '', { type: 'digit', maxlength: 6 }, [['验证码是 111111，5分钟内有效', '111111'], ['验证码是 222222，5分钟内有效', '222222']]],
  ['below the minimum', '-2', { type: 'number', min: 0 }, [['2', '2'], ['-2.5.1.3元', '2.513'], ['1。5', '1.5']]],
  ['a number', 5, { type: 'number' }, [['-5.5', '-5.5'], ['2,5', '2.5'], ['10,000', '10000'], ['', '']]],
  ['an identity number with a small "x"', '99012119840510555x', { maxlength: 18, formatter: identityNumber }, [['990121 19800101 002x', '99012119800101002X']]],
  ['not formatted', 'ab', { formatter: (text: string) => text.toUpperCase() }, [['', ''], ['ab', 'AB']]],
])('keeps a stored value that is %s, and filters only what the user types', async (_, stored, props, steps) => {
  const field = await show(stored, props)
  // Showing a value must not change it: the number 5 appears as "5", but stays a number in the
  // model until the user types.
  expect([field.shown(), field.value.value]).toEqual([String(stored), stored])
  for (const [typed, kept] of steps) {
    await field.type(typed!)
    expect([field.shown(), field.value.value]).toEqual([kept, kept])
  }
})

it.each([
  ['on a computer', 'Windows NT 10.0', ['off', 'off', 'one-time-code']],
  ['on Android, except in fields for words', 'Android 10', ['', 'off', 'one-time-code']],
])('keeps the browser from storing what the user types %s', async (_, system, expected) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(system)
  for (const [index, props] of [{}, { formatter: identityNumber }, { autocomplete: 'one-time-code' }].entries()) {
    await show('', props)
    // The property is "" when the attribute is absent, as for the plain text field on Android.
    expect(document.body.lastElementChild!.querySelector('input')!.autocomplete).toBe(expected[index])
  }
})

// The steps give the text, the caret and sometimes `data`. For 0.00300 with the caret at 5, the
// input starts at 5 - 7 + 6 = 4. Without the 3 the old 0.0000 is left, so only the 3 is kept. For
// 15 pasted over 0, the rest is 1 and not 0, so the text stays.
it.each([
  ['before 0.0000', '0.0000', [['30.0000', 1]], '3'],
  ['inside 0.0000', '0.0000', [['0.00300', 5]], '3'],
  ['behind 0, to go on with a second digit', '0', [['05', 2], ['50', 2]], '50'],
  ['as a decimal number', '0', [['00', 1], ['0.', 2], ['0.8', 3]], '0.8'],
  ['from the decimal point on', '0.00', [['.0.00', 1], ['0.8', 3]], '0.8'],
  ['after the zeros were deleted', '0.0', [['0.', 2], ['0', 1], ['', 0], ['0', 1], ['0.', 2], ['0.0', 3], ['0.05', 4]], '0.05'],
  ['after deleting zeros and the point from the middle', '0.0000', [['0.000', 3], ['0.00', 2], ['000', 1]], ''],
  ['0 over the selected "0.", as the beginning of 0.5', '0.00', [['000', 1, '0']], '0'],
  ['pasted over the selected 0', '0', [['15', 2]], '15'],
  ['into another number', '10', [['310', 1]], '310'],
  ['as a profit', '0', [['30', 1]], '3', { formatter: figure }],
  ['as a loss', '0', [['-0', 1], ['-3', 2]], '-3', { formatter: figure }],
])('a digit typed into a number field replaces the zeros of a missing number: %s', async (_, stored, keys, kept, props: object = { type: 'number' }) => {
  const field = await show(stored, props)
  for (const [typed, caret, data] of keys as [string, number, string?][])
    await field.type(typed, caret, data)
  expect([field.shown(), field.value.value]).toEqual([kept, kept])
  // A reload brings zeros again.
  field.value.value = '0.00'
  // Lets the field's watcher take 0.00 as a newly loaded value. Until then the field counts as
  // typed in, and its zeros would not be replaced.
  await nextTick()
  await field.type('40.00', 1)
  expect(field.value.value).toBe('4')
})

it('removes the blanks of a stored phone number when the user corrects a digit in its middle', async () => {
  const field = await show('138 0013 8000', { type: 'tel', maxlength: 11 })
  // The stored text has blanks, so `filter` would let the typed one through unchanged. `shorten`
  // removes them, because 13 characters exceed the 11 allowed, and then has nothing left to cut.
  await field.type('137 0013 8000', 3)
  expect(field.value.value).toBe('13700138000')
})

it('formats a text from an input method only when the user has finished composing it', async () => {
  const field = await show('99012119800101001X', { maxlength: 18, formatter: identityNumber })
  const input = document.body.lastElementChild!.querySelector('input')!
  // Vant marks the input as composing from here on, so 19 characters may stand in a field for 18.
  input.dispatchEvent(new Event('compositionstart'))
  input.value += 'x'
  input.dispatchEvent(new Event('input'))
  expect(input.value).toBe('99012119800101001Xx')
  // Vant answers this with an `input` event of its own, which brings the text back to 18
  // characters.
  input.dispatchEvent(new Event('compositionend'))
  expect([input.value, field.value.value]).toEqual(['99012119800101001X', '99012119800101001X'])
})

it('applies a `whenTyped` rule only after the user has changed the stored value', async () => {
  const rules: FieldRule[] = [whenTyped(digits())]
  const stock = await show('-2', { rules })
  expect(await stock.passes()).toBe(true)
  await stock.type('-3')
  expect(await stock.passes()).toBe(false)
  // After the field was hidden and shown again, its value still counts as typed.
  stock.isShown.value = false
  // Without this wait, Vue would combine hiding and showing, and the field would never be
  // unmounted. It hands its typed text to the form when it unmounts.
  await nextTick()
  stock.isShown.value = true
  await nextTick()
  expect(await stock.passes()).toBe(false)
  await stock.type('3')
  expect(await stock.passes()).toBe(true)

  // In a form with `draft`, the same -2 is refused without any typing. A rule without `whenTyped`
  // also applies to stored values, unless the form is readonly.
  expect(await (await show('-2', { rules }, { draft: true })).passes()).toBe(false)
  expect(await (await show('12', { rules: [mobile()] })).passes()).toBe(false)
  expect(await (await show('12', { rules: [mobile()] }, { readonly: true })).passes()).toBe(true)
})

it('removes the error of a field when the user corrects another field that caused it', async () => {
  const start = ref('5')
  const end = await show('3', {
    // A new rule for each start, as the page passes it.
    get rules() {
      // Read here, while the form renders, and not inside the rule: so a new start leads to a new
      // rule.
      const first = start.value
      return [check(text => text >= first, '早于开始')]
    },
  })
  const form = document.body.lastElementChild!
  const error = () => form.querySelector('.van-field__error-message')?.textContent
  // The error has to be there first, since the field validates itself again only while it shows
  // one.
  expect([await end.passes(), error()]).toEqual([false, '早于开始'])
  // The end stays 3, which is below 5 but not below 2.
  start.value = '2'
  // Let the validation end: it removes the error first, and may show it again.
  await new Promise(resolve => setTimeout(resolve))
  expect(error()).toBeUndefined()
})
