import type { Chip, Condition, Conditions, Flag, ListCondition } from '@app/stores/land-search'
import type { Option } from '@kit/forms'
import { optionsOf } from '@kit/forms'
import { SearchResultReq } from '@proto/zara'

const flags: Record<Flag, string> = { Change: '已流转', Dang: '已入当', Basic: '基本农田', Loan: '已申请担保贷款' }
export const flagOptions = optionsOf(flags)

/** The user's input in the sheet with search conditions (PopLandSelect.vue). */
export interface Draft {
  chosen: Partial<Record<ListCondition, Option<string>>>
  /** The minimum and the maximum size of a parcel, in mu (亩). */
  from: string
  to: string
  familyNo: string
  /** The selected properties, joined by ",": "Dang,Basic". */
  flags: string
}

export const emptyDraft = (): Draft => ({ chosen: {}, from: '', to: '', familyNo: '', flags: '' })

/** Turns the input into the search's conditions (`form`) and a chip for each of them (`list`). */
export function readDraft({ chosen, from, to, familyNo, flags: ticked }: Draft) {
  const form: Conditions = {}
  const list: Chip[] = []
  function add(key: Condition, condition: string | number, label: string, value = condition) {
    form[key] = condition
    list.push({ key, label, value })
  }

  for (const [key, option] of Object.entries(chosen) as [ListCondition, Option<string> | undefined][]) {
    // The service expects the code for the condition `Area`, and the label for all others.
    if (option)
      add(key, key === 'Area' ? option.value : option.label, option.label, option.value)
  }
  const [least, most] = [Number(from), Number(to)]
  if (most > 0)
    add('LandArea', from === '' ? `0-${most}` : `${least} -${most}`, `${least}-${most}`)
  if (familyNo.trim())
    add('FamilyNo', familyNo.trim(), familyNo.trim())
  for (const { value, label } of flagOptions) {
    if (ticked.split(',').includes(value))
      add(value as Condition, 1, label)
  }
  return { form, list }
}

export function searchRequest(conditions: Conditions) {
  const request = new SearchResultReq()
  for (const [key, value] of Object.entries(conditions) as [Condition, string | number][]) {
    if (value)
      request[`set${key}`](value as never)
  }
  return request
}
