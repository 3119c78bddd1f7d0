import type { FieldInstance, FieldProps } from 'vant'
import type { LenientRule } from './rules'
import { Field, fieldProps } from 'vant/es'
import { defineComponent, h, inject, nextTick, onBeforeUnmount, ref, watch } from 'vue'
import { toast } from '../messages/feedback'
import { formKey } from './form'
import { certificateNumber, figure, identityNumber, phoneNumber, strictNumber } from './formatters'
import { surviveRestart } from './typed-texts'
import 'vant/es/field/style/index'

const keyboards = { digit: ['tel', 'numeric'], number: ['text', 'decimal'] } as const
const lengthOf = (text: string) => [...text].length

const holdsIdentityNumber = ({ formatter }: FieldProps) => [identityNumber, certificateNumber].includes(formatter!)
/** A field that also takes a negative amount has the `figure` formatter, and the keyboard for texts. */
function holdsNumber(props: FieldProps) {
  const isNumeric = /digit|number|tel|numeric|decimal/.test(`${props.type} ${props.inputmode}`)
  return isNumeric || props.formatter === figure || holdsIdentityNumber(props)
}

/**
 * Without "off", Chromium stores what the user types, and offers it in other forms, also to the next user of a shared
 * computer. On Android, "off" also removes the keyboard's word suggestions, so there only fields for numbers have it.
 */
function autocompleteOf(props: FieldProps) {
  const needsSuggestions = /Android/.test(navigator.userAgent) && !holdsNumber(props)
  return props.autocomplete ?? (needsSuggestions ? undefined : 'off')
}

/** Returns the filter for the user's input. */
function filterOf({ type, inputmode, min, formatter }: FieldProps): (text: string) => string {
  if (type === 'digit')
    return text => phoneNumber(text).replace(/\D/g, '')
  if (type === 'tel' || inputmode === 'tel')
    return phoneNumber
  if (type === 'number')
    return min! >= 0 ? text => strictNumber(text).replace('-', '') : strictNumber
  if (inputmode === 'numeric' || inputmode === 'decimal')
    return figure
  return formatter ?? (text => text)
}

/**
 * Replaces `<van-field>`. Vant's own field truncates and filters loaded values too, this field only what the user
 * types. A stored text over `maxlength` stays, but cannot get longer. A stored value with invalid characters stays
 * until the user corrects it.
 */
export default defineComponent({
  inheritAttrs: false,
  props: fieldProps,
  setup(props, { attrs, slots, expose }) {
    const form = inject(formKey, undefined)
    const text = () => String(props.modelValue ?? '')
    // The value as it was loaded. Undefined if it is the user's own: from a draft, or typed before the field was hidden
    // and shown again.
    const stored = ref(form?.typed.has(text()) ? undefined : text())
    let isTyping = false
    /** Whether the value is the user's own: they have typed since it was loaded. */
    let hasTyped = stored.value === undefined
    // A value that changes without typing comes from a reload: it is the new stored value. Controls in the slot `input`
    // do not report typing, so their changes always count as the user's.
    watch(text, (now) => {
      if (isTyping || slots.input)
        return
      stored.value = now
      hasTyped = false
    })
    onBeforeUnmount(() => text() !== stored.value && form?.typed.add(text()))

    const field = ref<FieldInstance>()
    expose({
      focus: () => field.value!.focus(),
      validate: () => field.value!.validate(),
      getValidationStatus: () => field.value!.getValidationStatus(),
    })

    surviveRestart(
      // With `name` (the record's id) and the stored value: a form may have several houses, each with its own text.
      () => `${props.name ?? ''} ${props.label} ${props.placeholder} ${stored.value ?? ''}`,
      () => text() === stored.value || slots.input || props.type === 'password' ? undefined : text(),
      typed => field.value!.$emit('update:modelValue', typed),
    )

    async function noteTyping() {
      isTyping = hasTyped = true
      await nextTick()
      isTyping = false
    }

    function filter(typed: string) {
      const change = filterOf(props)
      return typed === text() || change(text()) !== text() ? typed : change(typed)
    }

    /**
     * Many forms show a missing number as 0 or 0.0000. The first digit, point or minus that the user types replaces
     * these zeros, wherever the caret is: otherwise a 3 typed before 0.0000 would give 30.0000.
     *
     * Some users delete the zeros first. If they start in the middle, "000" may remain, and a 3 would give 3000: so
     * empty the field once "0." is no longer at its start.
     */
    function replaceZeros({ target, data }: InputEvent & { target: HTMLInputElement & { composing?: boolean } }) {
      const zeros = text()
      if (target.composing || !holdsNumber(props) || !/^0[.0]*$/.test(zeros))
        return
      // Keep a 0 that the user has typed over selected zeros (`data`): it may be the beginning of 0.5.
      if (zeros.startsWith('0.') && /^[0.]0+$/.test(target.value))
        target.value = data ?? ''
      if (hasTyped)
        return
      const caret = target.selectionEnd!
      const start = caret - target.value.length + zeros.length
      const typed = filterOf(props)(target.value.slice(start, caret))
      // If the user selects the 0 and pastes 15, the browser has already replaced it.
      const hasKeptZeros = target.value.slice(0, start) + target.value.slice(caret) === zeros
      if (hasKeptZeros && /^[\d.-]/.test(typed))
        target.value = typed.replace(/^\./, '0.')
    }

    /**
     * Vant would shorten a text that is too long before filtering it: with its blanks, a pasted "138 0013 8000" has
     * more than 11 characters. And if the field was full, Vant would restore its old text, even if the user has
     * replaced all of it. So filter and shorten the text before Vant gets it. But don't change it while an input method
     * is composing: it would insert its text a second time.
     */
    function shorten({ target }: { target: HTMLInputElement & { composing?: boolean } }) {
      if (target.composing || !(lengthOf(target.value) > Number(props.maxlength)))
        return
      const change = filterOf(props)
      const whole = change(target.value)
      const caret = change(target.value.slice(0, target.selectionEnd!)).length
      const [start, end] = [[...whole.slice(0, caret)], whole.slice(caret)]
      // What the user has typed or pasted ends at the caret: remove the excess there.
      const limit = Math.max(Number(props.maxlength), lengthOf(text()))
      const excess = start.splice(limit - lengthOf(end))
      target.value = start.join('') + end
      target.setSelectionRange(target.value.length - end.length, target.value.length - end.length)
      // A single character typed into a full field needs no message: the user sees that the text does not change.
      const isKey = excess.length === 1 && target.value === text()
      if (excess.length && !isKey && !holdsNumber(props))
        toast(`最多${props.maxlength}个字，超出的${excess.length}个字未填入`)
    }

    /**
     * At each input, focus and blur, Vant makes a field with `autosize` one line high for a moment, to measure its
     * text. At the end of a page, this would scroll the line away in which the user is typing. So keep the room of the
     * field until the next frame.
     */
    function keepHeight({ target }: { target: HTMLElement }) {
      if (!props.autosize)
        return
      const room = target.parentElement!
      room.style.minHeight = `${room.offsetHeight}px`
      requestAnimationFrame(() => room.style.minHeight = '')
    }

    function rules() {
      // Don't validate what the user cannot change. An `isLink` field is `readonly` too, but is changed in a picker.
      const isFixed = form?.readonly.value || (props.readonly && !props.isLink)
      return isFixed ? [] : props.rules?.filter(rule => !((rule as LenientRule).whenTyped && text() === stored.value))
    }

    // A rule may compare the value with another field. While this field shows an error, validate it again when the
    // error no longer applies or has another message. `post`: Vant's field gets the new rules only when this
    // component renders.
    const isWrong = () => field.value?.getValidationStatus() === 'failed'
    watch(
      () => isWrong() && rules()?.find(rule => rule.validator?.(text(), rule) === false)?.message,
      (_, before) => before && isWrong() && field.value!.validate(),
      { flush: 'post' },
    )

    return () => h(Field, {
      ...attrs,
      ...props,
      'class': [attrs.class, holdsIdentityNumber(props) && 'identity-field'],
      'ref': field,
      'onUpdate:modelValue': [attrs['onUpdate:modelValue'], noteTyping].flat().filter(Boolean) as never,
      'onInputCapture': [replaceZeros, shorten, keepHeight],
      'onFocusCapture': keepHeight,
      'onBlurCapture': keepHeight,
      'modelValue': slots.input ? props.modelValue : text(),
      'maxlength': props.maxlength && Math.max(Number(props.maxlength), lengthOf(text())),
      'type': keyboards[props.type as 'digit']?.[0] ?? props.type,
      'inputmode': props.inputmode ?? keyboards[props.type as 'digit']?.[1],
      'autocomplete': autocompleteOf(props),
      'formatter': filter,
      'rules': rules(),
    }, slots)
  },
}) as unknown as typeof Field
