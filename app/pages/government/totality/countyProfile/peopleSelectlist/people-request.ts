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
  return new CountryFarmerReq()
    .setCurPage(page)
    .setPageSize(20)
    .setIsCancellation(residence.registered)
    .setVillageId(filter.villageId)
    .setSex(filter.sexCode)
    .setBrithSection(filter.selectTime)
    .setIdentityType(filter.identityCode)
    .setRewardsupplement(filter.rewardsupplementcode)
    .setWhcd(filter.education)
    .setHyzc(filter.marriage)
    .setName(filter.name)
    .setIdCard(filter.idcard)
    .setMultipleChoice(filter.multipleChoice)
}
