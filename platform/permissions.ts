const byRole: Record<string, string[]> = {}

/** Grants permission keys to roles: `grant({ villagehead: ['qelt:message:add'] })`. */
export function grant(keys: Record<string, string[]>) {
  for (const [role, own] of Object.entries(keys))
    (byRole[role] ??= []).push(...own)
}

/** All permission keys of a user with these roles. */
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

const extras: Partial<Record<Menu, { url?: string, alsoFor?: string[] }>> = {}

/** Extends an entry of the home screen: sets the `url` that it opens, or shows it to further roles. */
export function extendMenu(key: Menu, extra: typeof extras[Menu]) {
  extras[key] = extra
}

/** The home screen's entries for this role. Roles missing from `menusByRole`, such as bank staff, see all of them. */
export function menusOf(role: string) {
  const keys = everything.filter(key =>
    (menusByRole[role] ?? everything).includes(key) || extras[key]?.alsoFor?.includes(role),
  )
  return keys.map((key, index) => ({
    moduleCode: 'personal',
    resourceId: index + 1,
    resourceKey: key,
    resourceName: menuNames[key],
    url: extras[key]?.url,
    depth: 1,
  }))
}
