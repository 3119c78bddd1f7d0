import { replyOf } from '@kit/data'
import { isSame } from '@kit/records'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { UUIDValue } from '@proto/types'
import { CountryPersonGroupReq, CountryPersonsGroups, CountryPersonsGroupsReq, GroupPerson, StatusResponse } from '@proto/zara'

async function findPage(curPage: number, pageSize: number) {
  return (await zaraPromiseClient.findCountryPersonGroupPage(CountryPersonGroupReq.from({ curPage, pageSize, area: areaCode() }))).toObject()
}

/** Ten groups of the user's area, each with its members. */
export const findGroups = async () => (await findPage(1, 10)).resultsList

/** The id of a group of this name in which nobody is yet, wherever it stands in the list. */
export async function findEmptyGroup(name: string) {
  for (let [curPage, seen] = [1, 0]; ; curPage++) {
    const { resultsList, recordCount } = await findPage(curPage, 100)
    const found = resultsList.find(({ groupName, farmerList }) => groupName.trim() === name && !farmerList.length)
    seen += resultsList.length
    if (found || !resultsList.length || seen >= recordCount)
      return found?.groupId
  }
}

export async function findMembers(groupId: string, name = '') {
  const request = new CountryPersonsGroupsReq().setGroupId(UUIDValue.of(groupId)).setName(name)
  return (await zaraPromiseClient.findCountryPersonsGroupsList(request)).toObject().resultsList
}

/** Adds people to a group, or removes them. After a lost reply the group tells: to add somebody twice may be refused. */
export function changeMembers(method: 'addGroupPerson' | 'deleteGroupPerson', groupId: string, people: GroupPerson.AsObject[]) {
  const farmerList = people.map(({ farmerId, userId, realName, mobilePhone }) => GroupPerson.from({ farmerId, userId, realName, mobilePhone }))
  return replyOf(zaraPromiseClient[method](CountryPersonsGroups.from({ groupId, farmerList })), async () => {
    const members = await findMembers(groupId)
    const isMember = ({ farmerId }: GroupPerson.AsObject) => members.some(member => isSame(member.farmerId, farmerId))
    return people.every(person => isMember(person) === (method === 'addGroupPerson')) ? new StatusResponse() : undefined
  })
}
