/*
 * Stores groups of villagers and lets cadres create, rename, fill and delete them. Calls that
 * touch an existing group go through `own`, which checks the permission and the area and hands out
 * the stored group to be changed in place. Members are stored as short copies, but replies look
 * them up again in the register through `membersOf`.
 */
import type { GroupPerson } from '@proto/zara/person-group'
import type { CountryFarmerDto } from '@proto/zara/villager'
import type { User } from '../users'
import { CountryPersonGroupDto } from '@proto/zara/person-group'
import { zaraService } from '@proto/zara/service'
import { pilotVillages } from '../county'
import { Failure, validIf } from '../failure'
import { people } from '../people'
import { hasInName } from '../same-person'
import { done, serve } from '../serve'
import { table } from '../table'
import { villagers } from './villagers'

type Group = CountryPersonGroupDto.AsObject

/**
 * Copies just these four fields, so other personal data from the register does not get into a
 * group.
 */
function asMember({ farmerId, userId, realName, mobilePhone }: CountryFarmerDto.AsObject): GroupPerson.AsObject {
  return { farmerId, userId, realName, mobilePhone }
}

/** The names of the groups. The app shows the last group first. */
const names = ['秧歌队', '种植能手', '养老互助组', '合作社社员', '志愿服务队', '红白理事会', '网格员', '防汛应急队', '护林员', '河长组', '村民小组长', '党支部班子']

/**
 * Takes overlapping stretches of the registered people with an account. The group at index 2 skips
 * six people and takes the next seven; near the end of the list groups get shorter or stay empty.
 */
function groupsOf(area: string, names: string[]) {
  const users = people.filter(person => person.area === area && person.userId && person.isCancellation === '1')
  return names.map((groupName, index) => ({
    groupName,
    area,
    farmerList: users
      .slice(index * 3)
      .slice(0, 5 + index % 4)
      .map(asMember),
  }))
}

/** Groups of villagers, to whom cadres can send notices. The stored members may be outdated: use `membersOf`. */
export const groups = table('groups', CountryPersonGroupDto, () => pilotVillages.flatMap(({ code, name }, index) => {
  // The first pilot village gets all names, the others only the last two, with the name of the
  // village in front.
  const ownNames = index ? names.slice(-2).map(group => name + group) : names
  return groupsOf(code, ownNames)
}))

/** The members of a group with their current data from the register. */
export function membersOf({ groupId, farmerList }: Group): GroupPerson.AsObject[] {
  // Members who are no longer in the register drop out here, although the group still stores them.
  return farmerList
    .flatMap(({ farmerId }) => villagers.peek(farmerId) ?? [])
    .map(villager => ({ ...asMember(villager), groupId }))
}

/** Returns a group. Refuses the call if the user may not change it. */
function own(id: Group['groupId'], user: User) {
  // Callers write directly to the returned object, so there is no separate step to save it.
  user.need('qelt:person_manager:menu')
  const group = groups.get(id)
  user.within(group.area)
  return group
}

function checkName(name: string) {
  // A name of nothing but spaces counts as empty. Code 3 is gRPC's "invalid argument".
  if (!name.trim())
    throw new Failure(3, '请输入群组名称')
  return name.trim()
}

export default serve(zaraService, {
  findCountryPersonGroupPage(req, { user }) {
    user.need('qelt:person_manager:menu')
    const page = groups.page({ ...req, area: user.within(req.area) }, { area: 'prefix' }, '-')
    return { ...page, resultsList: page.resultsList.map(group => ({ ...group, farmerList: membersOf(group) })) }
  },

  addCountryPersonGroup({ groupName }, { user }) {
    user.need('qelt:person_manager:menu')
    return done(groups.add({ groupName: checkName(groupName), area: user.area }))
  },

  updateCountryPersonGroup({ groupId, groupName }, { user }) {
    // `own` is evaluated before `checkName`, so a user without access is refused whatever the name
    // is.
    own(groupId, user).groupName = checkName(groupName)
    return done()
  },

  batchDeleteCountryPersonGroup({ groupIdList }, { user }) {
    // Ids without a group are skipped, and all others are checked before the first one is deleted.
    groupIdList.filter(id => groups.peek(id)).forEach(id => own(id, user))
    return groups.delete(groupIdList)
  },

  findCountryPersonsGroupsList: ({ groupId, name }, { user }) =>
    ({ resultsList: membersOf(own(groupId, user)).filter(({ realName }) => hasInName(realName, name)) }),

  addGroupPerson({ groupId, farmerList }, { user }) {
    const group = own(groupId, user)
    for (const { farmerId, userId } of farmerList) {
      const villager = villagers.get(farmerId)
      // Access to the group is not enough: each villager must be in the user's area too.
      user.within(villager.area)
      if (!villager.userId)
        throw new Failure(3, `${villager.realName}未注册`)
      // The account in the request has to match the one in the register.
      validIf(userId === villager.userId)
      // Skips people who are already members, including repeats within one request.
      if (!group.farmerList.some(member => member.farmerId?.value === farmerId?.value))
        group.farmerList.push(asMember(villager))
    }
    return done()
  },

  deleteGroupPerson({ groupId, farmerList }, { user }) {
    const group = own(groupId, user)
    // Ids that are not in the group have no effect.
    const gone = farmerList.map(({ farmerId }) => farmerId?.value)
    group.farmerList = group.farmerList.filter(({ farmerId }) => !gone.includes(farmerId?.value))
    return done()
  },
})
