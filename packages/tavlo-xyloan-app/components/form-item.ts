import type { InjectionKey } from 'vue'

/** What <my-input> knows of the <my-form-item> around it. */
export const formItemKey: InjectionKey<{ inputId: string, check: () => unknown }> = Symbol('form item')
