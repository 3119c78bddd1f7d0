import { residence } from '@codes/zara'
import { CountryFarmerReq } from '@proto/zara'

/**
 * The filter that the user chooses in the sheet (PeopleFilter.vue). The list of people (peopleSelectlist.vue) can also
 * be opened with a filter, as JSON in the query parameter "obj".
 */
export type PeopleFilter = Partial<Record<
  | 'villageId'
  | 'sexCode'
  | 'selectTime'
  | 'identityCode'
  | 'rewardsupplementcode'
  | 'education'
  | 'marriage'
  | 'name'
  | 'idcard'
  | 'multipleChoice',
  string
>>

export function peopleRequest(filter: PeopleFilter, page: number) {
  return CountryFarmerReq.from({
    curPage: page,
    pageSize: 20,
    isCancellation: residence.registered,
    villageId: filter.villageId,
    sex: filter.sexCode,
    brithSection: filter.selectTime,
    identityType: filter.identityCode,
    rewardsupplement: filter.rewardsupplementcode,
    whcd: filter.education,
    hyzc: filter.marriage,
    name: filter.name,
    idCard: filter.idcard,
    multipleChoice: filter.multipleChoice,
  })
}
