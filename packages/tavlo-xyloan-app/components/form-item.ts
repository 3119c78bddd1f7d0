import type { InjectionKey } from 'vue'

/** Provided by <my-form-item> to the <my-input> inside: the id for the label, and a function that validates the row. */
export const formItemKey: InjectionKey<{ inputId: string, check: () => unknown }> = Symbol('form item')
