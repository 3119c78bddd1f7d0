import type { InjectionKey, Ref } from 'vue'

export interface Option<Value = string | number> {
  value: Value
  label: string
  disabled?: boolean
}

export interface Region {
  value: string
  label: string
  children?: Region[]
}

/** What the fields and buttons inside a form know of it. */
export const formKey: InjectionKey<{ readonly: Readonly<Ref<boolean>>, busy: Readonly<Ref<boolean>> }> = Symbol('form')
