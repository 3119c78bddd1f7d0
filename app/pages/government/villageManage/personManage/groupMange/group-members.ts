/*
 * Finds the members of a group and builds the message that describes a change to them.
 * `groupChange` sends nothing itself.
 */
import { zaraPromiseClient } from '@app/clients'
import { UUIDValue } from '@proto/types'
import { CountryPersonsGroups, CountryPersonsGroupsReq, GroupPerson } from '@proto/zara'

export async function findMembers(groupId: string, name = '') {
  const request = new CountryPersonsGroupsReq().setGroupId(UUIDValue.of(groupId)).setName(name)
  return (await zaraPromiseClient.findCountryPersonsGroupsList(request)).toObject().resultsList
}

/** The people to add to a group, or to remove from it. */
export function groupChange(groupId: string, people: GroupPerson.AsObject[]) {
  // Copies four fields of each plain object into a new message. Each person needs a `farmerId`:
  // without one, reading its `value` throws.
  return new CountryPersonsGroups().setGroupId(UUIDValue.of(groupId)).setFarmerList(people.map(({ farmerId, userId, realName, mobilePhone }) =>
    new GroupPerson().setFarmerId(UUIDValue.of(farmerId!.value)).setUserId(userId).setRealName(realName).setMobilePhone(mobilePhone)))
}
