import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { UUIDValue } from '@proto/types'
import { CountryPersonGroupReq, CountryPersonsGroups, CountryPersonsGroupsReq, GroupPerson } from '@proto/zara'

/** The latest groups of the user's area, each with its members. */
export async function findGroups() {
  const request = new CountryPersonGroupReq().setCurPage(1).setPageSize(10).setArea(areaCode())
  return (await zaraPromiseClient.findCountryPersonGroupPage(request)).toObject().resultsList
}

export async function findMembers(groupId: string, name = '') {
  const request = new CountryPersonsGroupsReq().setGroupId(UUIDValue.of(groupId)).setName(name)
  return (await zaraPromiseClient.findCountryPersonsGroupsList(request)).toObject().resultsList
}

/** The people to add to a group, or to remove from it. */
export function groupChange(groupId: string, people: GroupPerson.AsObject[]) {
  return new CountryPersonsGroups().setGroupId(UUIDValue.of(groupId)).setFarmerList(people.map(({ farmerId, userId, realName, mobilePhone }) =>
    new GroupPerson().setFarmerId(UUIDValue.of(farmerId!.value)).setUserId(userId).setRealName(realName).setMobilePhone(mobilePhone)))
}
