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

const byRole: Record<string, string[]> = {
  admin: cadre,
  administrator: cadre,
  leader: cadre,
  towns: cadre,
  // Villagers are added with the area of who adds them, which must be a village.
  villagehead: [...cadre, 'qelt:person_query:add'],
  villager: menus,
}

/** The permission keys of someone with these roles. */
export const permissions = (roles: string[]) => [...new Set(roles.flatMap(role => byRole[role] ?? []))]

const menuNames = {
  cockpit: '驾驶舱',
  my_subsidy: '我的补贴',
  land_manage: '土地管理',
  aa: '智慧便民',
  country_profile: '县域概况',
  zara: '乡村治理',
  market: '乡村超市',
  cooperative: '村集体合作社',
  pawnshop: '土地当铺',
  loan: '担保贷款',
  nb: '农补补贴',
  ykt: '一卡通补贴',
  Insect_pest: '虫害识别',
  greenhouse: '智慧大棚',
  visitor: '乡村旅游',
  house: '房屋交易',
  epidemic: '疫情防控',
}

type Menu = keyof typeof menuNames

const everything = Object.keys(menuNames) as Menu[]
const without = (...hidden: Menu[]) => everything.filter(menu => !hidden.includes(menu))

const menusByRole: Record<string, Menu[]> = {
  leader: everything,
  towns: without('house'),
  villagehead: without('cockpit'),
  villager: without('cockpit', 'country_profile'),
  normal: ['market', 'visitor', 'ykt'],
}

/** The entries of the home screen for someone who acts in this role; staff see all of them. */
export function menusOf(role: string) {
  return (menusByRole[role] ?? everything).map((key, index) => ({
    moduleCode: 'personal',
    resourceId: index + 1,
    resourceKey: key,
    resourceName: menuNames[key],
    depth: 1,
  }))
}
