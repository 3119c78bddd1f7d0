/*
 * Plays through one story as a village head: create a group, add people to it, then try changes
 * that must be refused. The steps build on each other, because the group read back at the start is
 * used in the later calls.
 */
import { UUIDValue } from '@proto/types'
import { CountryPersonGroup, CountryPersonGroupReq, CountryPersonsGroups, GroupPerson, ZaraPromiseClient } from '@proto/zara'
import { afterAll, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { groups } from './person-groups'
import { villagers } from './villagers'

const { as, close } = await startPlatform()
afterAll(close)

it('adds a villager to a group only once, and refuses people without an account or from another area', async () => {
  const head = as('test3', ZaraPromiseClient)
  await head.addCountryPersonGroup(new CountryPersonGroup().setGroupName(' 护校队 '))
  // Relies on the newest group coming first in the page.
  const group = (await head.findCountryPersonGroupPage(new CountryPersonGroupReq().setCurPage(1).setPageSize(10))).getResultsList()[0]!
  expect(group.toObject()).toMatchObject({ groupName: '护校队', area: '990121100201', farmerList: [] })

  // Builds a request with the first villager who passes the test; the register must contain one.
  const change = (test: (villager: typeof villagers.all[number]) => boolean) => {
    const { farmerId, userId } = villagers.all.find(test)!
    return new CountryPersonsGroups().setGroupId(group.getGroupId()).addFarmer(GroupPerson.from({ farmerId, userId }))
  }
  const neighbour = change(({ userId }) => !!userId)
  await head.addGroupPerson(neighbour)
  // The repeated call succeeds but must not add a second entry.
  await head.addGroupPerson(neighbour)
  await expect(head.addGroupPerson(change(({ userId }) => !userId))).rejects.toThrow('未注册')
  // Code 7 is gRPC's "permission denied".
  await expect(head.addGroupPerson(change(({ area, userId }) => area === '990121100202' && !!userId))).rejects.toMatchObject({ code: 7 })
  // Reads the table itself to show that the refused calls added nobody.
  expect(groups.get(group.getGroupId()!.toObject()).farmerList).toHaveLength(1)

  const other = groups.all.find(({ area }) => area === '990121100202')!
  await expect(head.updateCountryPersonGroup(new CountryPersonGroup().setGroupId(UUIDValue.of(other.groupId!.value)).setGroupName('x'))).rejects.toMatchObject({ code: 7 })
  // The group is the head's own, so only the missing name can cause this refusal.
  await expect(head.updateCountryPersonGroup(new CountryPersonGroup().setGroupId(group.getGroupId()))).rejects.toThrow('请输入群组名称')
})
