import type { FieldInstance, FieldProps } from 'vant'
import type { LenientRule } from './rules'
import { Field, fieldProps } from 'vant/es'
import { defineComponent, h, inject, nextTick, onBeforeUnmount, ref, watch } from 'vue'
import { formKey } from './form'
import 'vant/es/field/style/index'

const keyboards = { digit: ['tel', 'numeric'], number: ['text', 'decimal'] } as const
const lengthOf = (text: string) => [...text].length

/** What a text may become while it is typed into. */
function filterOf({ type, min, formatter }: FieldProps): (text: string) => string {
  if (type === 'digit')
    return text => text.replace(/\D/g, '')
  if (type === 'number')
    return text => text.replace(/[^\d.-]/g, '').replace(/(?!^)-/g, '').replace(min! >= 0 ? '-' : '', '').replace(/(\..*?)\./g, '$1')
  return formatter ?? (text => text)
}

/**
 * `<van-field>`, which harms nothing that the user has not touched. Vant's own cuts and filters also a value that was loaded.
 * Here a stored text that is too long may only become shorter, and one that a filter would change is the user's to mend.
 */
export default defineComponent({
  inheritAttrs: false,
  props: fieldProps,
  setup(props, { attrs, slots, expose }) {
    const form = inject(formKey, undefined)
    const text = () => String(props.modelValue ?? '')
    // A field that was hidden for a while comes back with what was typed into it.
    let stored = form?.typed.has(text()) ? undefined : text()
    let isTyping = false
    // Else the record has been loaded again. A control in the slot does not tell when it is typed into.
    watch(text, now => isTyping || slots.input || (stored = now))
    onBeforeUnmount(() => text() !== stored && form?.typed.add(text()))

    const field = ref<FieldInstance>()
    expose({
      focus: () => field.value!.focus(),
      validate: () => field.value!.validate(),
      getValidationStatus: () => field.value!.getValidationStatus(),
    })

    async function noteTyping() {
      isTyping = true
      await nextTick()
      isTyping = false
    }

    function filter(typed: string) {
      const change = filterOf(props)
      return typed === text() || change(text()) !== text() ? typed : change(typed)
    }

    function rules() {
      // One that leads to a choice is only called read-only.
      const isFixed = form?.readonly.value || (props.readonly && !props.isLink)
      return isFixed ? [] : props.rules?.filter(rule => !((rule as LenientRule).whenTyped && text() === stored))
    }

    // An error may lie in another field's value, and goes when that one is mended.
    const isWrong = () => field.value?.getValidationStatus() === 'failed'
    watch(() => isWrong() && rules()?.find(rule => rule.validator?.(text(), rule) === false)?.message, (_, before) => before && isWrong() && field.value!.validate())

    return () => h(Field, {
      ...attrs,
      ...props,
      'ref': field,
      'onUpdate:modelValue': [attrs['onUpdate:modelValue'], noteTyping].flat().filter(Boolean) as never,
      'modelValue': slots.input ? props.modelValue : text(),
      'maxlength': props.maxlength && Math.max(Number(props.maxlength), lengthOf(text())),
      'type': keyboards[props.type as 'digit']?.[0] ?? props.type,
      'inputmode': props.inputmode ?? keyboards[props.type as 'digit']?.[1],
      'formatter': filter,
      'rules': rules(),
    }, slots)
  },
}) as unknown as typeof Field
