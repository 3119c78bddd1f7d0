import { grant } from '../permissions'

const menus = ['branch_activity', 'branch_member', 'branch_profile', 'message', 'subsidy_query', 'task_manage', 'three_open', 'village_profile'].map(area => `qelt:${area}:menu`)

const cadre = [
  ...menus,
  'qelt:person_manager:menu',
  'qelt:message:add',
  'qelt:stock:add',
  'qelt:village_profile:update',
  'qelt:person_query:update',
  'qelt:person_query:delete',
  ...['add', 'update', 'delete'].map(action => `qelt:branch_member:${action}`),
]

grant({
  admin: cadre,
  administrator: cadre,
  leader: cadre,
  towns: cadre,
  // Only village heads may add villagers: a new person belongs to the user's own area, which must be a village.
  villagehead: [...cadre, 'qelt:person_query:add'],
  villager: menus,
})
