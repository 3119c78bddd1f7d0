import type { FieldInstance, FieldProps } from 'vant'
import type { LenientRule } from './rules'
import { Field, fieldProps } from 'vant/es'
import { defineComponent, h, inject, nextTick, onBeforeUnmount, ref, watch } from 'vue'
import { formKey } from './form'
import 'vant/es/field/style/index'

const keyboards = { digit: ['tel', 'numeric'], number: ['text', 'decimal'] } as const
const lengthOf = (text: string) => [...text].length

/** Returns the filter for the user's input. */
function filterOf({ type, min, formatter }: FieldProps): (text: string) => string {
  if (type === 'digit')
    return text => text.replace(/\D/g, '')
  if (type === 'number')
    return text => text.replace(/[^\d.-]/g, '').replace(/(?!^)-/g, '').replace(min! >= 0 ? '-' : '', '').replace(/(\..*?)\./g, '$1')
  return formatter ?? (text => text)
}

/**
 * Replaces `<van-field>`. Vant's own field also truncates and filters values that were loaded. This one changes only what
 * the user types: a stored text over `maxlength` can only get shorter, and a stored value with invalid characters stays
 * until the user corrects it.
 */
export default defineComponent({
  inheritAttrs: false,
  props: fieldProps,
  setup(props, { attrs, slots, expose }) {
    const form = inject(formKey, undefined)
    const text = () => String(props.modelValue ?? '')
    // If the field was hidden and is shown again, its value may be the user's input and not the stored one.
    let stored = form?.typed.has(text()) ? undefined : text()
    let isTyping = false
    // If the value changes without typing, it comes from a reload and is the new stored value. Controls in the slot do not
    // report typing, so their changes always count as the user's.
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
      // Fields that open a picker are `readonly` too, but are still edited.
      const isFixed = form?.readonly.value || (props.readonly && !props.isLink)
      return isFixed ? [] : props.rules?.filter(rule => !((rule as LenientRule).whenTyped && text() === stored))
    }

    // The error may depend on another field: validate again when the rule's result changes.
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
