import type { RecordPage } from '@kit/data'
import type { Option } from '@kit/forms'
import type { Tone } from '@kit/look'
import type { Ref } from 'vue'
import { optionList, registerTypeText } from '@codes/plague'
import { usePagedList } from '@kit/data'
import { optionsOf } from '@kit/forms'
import { computed, reactive, ref, watch } from 'vue'
import { useOptionList } from './options'
import { ownArea } from './user'

/** Empty texts ask for everybody. What `type` is depends on the list. */
export type PeopleFilter = Record<'gender' | 'age' | 'type', string>
export type PeopleQuery = PeopleFilter & { curPage: number, pageSize: number, areaCode: string }
export type FindPeople<Row> = (query: PeopleQuery) => Promise<{ toObject: () => RecordPage<Row> }>

const noFilter = (): PeopleFilter => ({ gender: '', age: '', type: '' })

/** Whether the service would list somebody under this filter, where `type` is a register type. */
export function fitsFilter(person: { gender: string, age: number, registerType: number }, { gender, age, type }: PeopleFilter) {
  const [youngest = 0, oldest = Infinity] = age ? age.split(',').map(Number) : []
  return (!gender || person.gender === gender) && person.age >= youngest && person.age <= oldest && (!Number(type) || person.registerType === Number(type))
}

/** People of the user's village, page by page; the list follows its filter, which several lists may share. */
export function usePeople<Row>(find: FindPeople<Row>, { pageSize = 20, filter = ref(noFilter()), ...options }: { pageSize?: number, filter?: Ref<PeopleFilter>, beside?: boolean } = {}) {
  const list = usePagedList(curPage => find({ curPage, pageSize, areaCode: ownArea(), ...filter.value }), options)
  watch(filter, list.reload)
  return { filter, list }
}

/** The kinds of people, for a filter: the app's own copy until the service's list is there. */
export function useRegisterTypes() {
  const types = useOptionList(optionList.registerType)
  return reactive({ options: computed((): Option<string>[] => types.data?.length ? types.data : optionsOf(registerTypeText)) })
}

export const registerTypeTones: Record<number, Tone | undefined> = { 1: 'brand', 2: 'good', 3: 'muted', 4: 'caution' }
