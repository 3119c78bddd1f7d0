import { grant } from '../permissions'

const menus = [
  'branch_activity',
  'branch_member',
  'branch_profile',
  'message',
  'subsidy_query',
  'task_manage',
  'three_open',
  'village_profile',
].map(area => `qelt:${area}:menu`)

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
  // A new villager is registered in the village of the user who adds them, so only village heads may add villagers.
  villagehead: [...cadre, 'qelt:person_query:add'],
  villager: menus,
})
