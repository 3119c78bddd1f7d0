import type { CountryPersonGroupDto } from '@proto/zara'
import { findIfLost } from '@kit/data'
import { isSame } from '@kit/records'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { dictLabel } from '@packages/tavlo-core-app/dictionary'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { UUIDValue } from '@proto/types'
import {
  CountryPersonGroupReq,
  CountryPersonsGroups,
  CountryPersonsGroupsReq,
  GroupPerson,
  StatusResponse,
} from '@proto/zara'
import { toRaw } from 'vue'

/** All groups of the user's area, with their members. */
export async function findAllGroups() {
  const groups = new Map<string, CountryPersonGroupDto.AsObject>()
  for (let curPage = 1; ; curPage++) {
    const request = CountryPersonGroupReq.from({ curPage, pageSize: 100, area: areaCode() })
    const { resultsList, recordCount } = (await zaraPromiseClient.findCountryPersonGroupPage(request)).toObject()
    const known = groups.size
    resultsList.forEach(group => groups.set(group.groupId!.value, group))
    // Some services return `recordCount` only with the first page: then a page without new groups is the end.
    if (groups.size === known || groups.size >= (recordCount || Infinity))
      return [...groups.values()]
  }
}

type Named = Pick<CountryPersonGroupDto.AsObject, 'groupName' | 'area'>

/** The name of a group. For officials, several villages may have a group with the same name: "党支部班子（柳湾村）". */
export function distinctName({ groupName, area }: Named, groups: readonly Named[]) {
  // `toRaw`, because comparing the groups of hundreds of villages through Vue's proxies would take seconds.
  const village = toRaw(groups).some(other => other.groupName === groupName && other.area !== area)
    && dictLabel('testVillage', area)
  return village ? `${groupName}（${village}）` : groupName
}

export async function findMembers(groupId: string, name = '') {
  const request = CountryPersonsGroupsReq.from({ groupId: UUIDValue.of(groupId), name })
  return (await zaraPromiseClient.findCountryPersonsGroupsList(request)).toObject().resultsList
}

/**
 * Adds people to a group or removes them. After a lost reply it checks the group's members instead of sending again, as
 * the service may refuse to add somebody twice.
 */
export function changeMembers(
  method: 'addGroupPerson' | 'deleteGroupPerson',
  groupId: string,
  people: GroupPerson.AsObject[],
) {
  const farmerList = people.map(({ farmerId, userId, realName, mobilePhone }) =>
    GroupPerson.from({ farmerId, userId, realName, mobilePhone }),
  )
  return findIfLost(zaraPromiseClient[method](CountryPersonsGroups.from({ groupId, farmerList })), async () => {
    const members = await findMembers(groupId)
    const isMember = ({ farmerId }: GroupPerson.AsObject) => members.some(member => isSame(member.farmerId, farmerId))
    return people.every(person => isMember(person) === (method === 'addGroupPerson'))
      ? StatusResponse.from({ code: '200' })
      : undefined
  })
}
