import type { RecordPage } from '@kit/data'
import type { Option } from '@kit/forms'
import type { Tone } from '@kit/look'
import type { Ref } from 'vue'
import { optionList, registerTypeText } from '@codes/plague'
import { usePagedList } from '@kit/data'
import { optionsOf } from '@kit/forms'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { computed, reactive, ref, watch } from 'vue'
import { useOptionList } from './options'

/** An empty value means "any". Each list of people has its own codes for `type`. */
export type PeopleFilter = Record<'gender' | 'age' | 'type', string>
export type PeopleQuery = PeopleFilter & { curPage: number, pageSize: number, areaCode: string }
export type FindPeople<Row> = (query: PeopleQuery) => Promise<{ toObject: () => RecordPage<Row> }>

const noFilter = (): PeopleFilter => ({ gender: '', age: '', type: '' })

/** Whether a person matches the filter. For lists in which the filter's `type` is a `registerType`. */
export function fitsFilter(
  person: { gender: string, age: number, registerType: number },
  { gender, age, type }: PeopleFilter,
) {
  const [youngest = 0, oldest = Infinity] = age ? age.split(',').map(Number) : []
  return (!gender || person.gender === gender)
    && person.age >= youngest
    && person.age <= oldest
    && (!Number(type) || person.registerType === Number(type))
}

/**
 * A paged list of people in the user's village. It reloads when the filter changes. Pass `filter` to use the same
 * filter for several lists.
 */
export function usePeople<Row>(
  find: FindPeople<Row>,
  {
    pageSize = 20,
    filter = ref(noFilter()),
    ...options
  }: { pageSize?: number, filter?: Ref<PeopleFilter>, beside?: boolean } = {},
) {
  const list = usePagedList(curPage => find({ curPage, pageSize, areaCode: areaCode(), ...filter.value }), options)
  watch(filter, list.reload)
  return { filter, list }
}

/** The options to filter by type of person. Until the service's list is loaded, the app's own copy is used. */
export function useRegisterTypes() {
  const types = useOptionList(optionList.registerType)
  return reactive({
    options: computed((): Option<string>[] => types.data?.length ? types.data : optionsOf(registerTypeText)),
  })
}

export const registerTypeTones: Record<number, Tone | undefined> = { 1: 'brand', 2: 'good', 3: 'muted', 4: 'caution' }
