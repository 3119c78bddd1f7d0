import type { ReadOptions } from '../data/use-loaded'
import type { Option } from './form'
import { useLoaded } from '../data/use-loaded'

type Code = string | number | undefined

/** The label of a code, or of several codes joined by ",". Unknown codes are left out. */
export function labelOf(options: Option<string>[], code: Code) {
  return String(code ?? '')
    .split(',')
    .map(one => options.find(({ value }) => value && value === one)?.label)
    .filter(Boolean)
    .join(',')
}

/**
 * Loads choices from the services, for the `options` of a field. `label(code)` returns the label to display. `first` is
 * the label of an extra first option without a value, such as "不限" (any).
 */
export function useOptions(fetch: () => Promise<Option<string>[]>, first?: string, nature?: ReadOptions) {
  const loaded = useLoaded(async () => [...first ? [{ value: '', label: first }] : [], ...await fetch()], nature)
  return Object.assign(loaded, { label: (code: Code) => labelOf(loaded.data ?? [], code) })
}
