import type { MenuDto } from '@proto/oauth-user'
import { appRoute } from '@packages/tavlo-core-app/app-route'
import { housingBrand } from '@packages/tavlo-core-app/brand'

/** An entry of the home screen's menu. It is shown if the server's menu list contains its key. */
export interface Tile {
  title: string
  key: string
  icon: string
  /** The page that the tile opens. If this is empty in `tiles`, the route comes from the server's menu list. */
  route: string
}

function tile(title: string, key: string, icon: string, path: string): Tile {
  return { title, key, icon: `./static/${icon}.svg`, route: path.startsWith('tavlo-') ? appRoute(path) : path }
}

const tiles: Tile[] = [
  tile('驾驶舱', 'cockpit', 'image/peasantIcon/jiashicang', 'pages/cockpit/cockpit'),
  tile('我的补贴', 'my_subsidy', 'image/peasantIcon/wodebutie', 'pages/mySubsidy/mySubsidy'),
  tile('土地管理', 'land_manage', 'image/peasantIcon/tudiguanli', 'pages/landManage/index'),
  tile('智慧便民', 'aa', 'image/peasantIcon/bianmingfuwu', 'pages/servicePage/servicePage'),
  tile('县域概况', 'country_profile', 'image/peasantIcon/xianyugaikuang', 'pages/government/index'),
  tile('乡村治理', 'zara', 'image/peasantIcon/xiangcunzhili', 'pages/government/villageManage/villageManage'),
  tile('乡村超市', 'market', 'image/peasantIcon/xiangcunchaoshi', 'tavlo-xccs-app/pages/index'),
  tile('村集体合作社', 'cooperative', 'image/peasantIcon/cunjiti', 'pages/cooperation/villageProfile/villageProfile'),
  tile('土地当铺', 'pawnshop', 'image/peasantIcon/tudidangpu', 'tavlo-tddp-app/pages/index'),
  tile('担保贷款', 'loan', 'image/peasantIcon/danbaodaikuan', 'tavlo-xyloan-app/pages/index/index'),
  tile('农补补贴', 'nb', 'image/peasantIcon/nongbu', 'tavlo-nb-app/pages/cockpit/cockpit'),
  tile('一卡通补贴', 'ykt', 'image/peasantIcon/yikatong', 'tavlo-ykt-app/pages/index/SubsidyInquiry/Subsidy'),
  tile('虫害识别', 'Insect_pest', 'bingchong/insect', 'pages/cropDiscern/cropDiscern'),
  tile('智慧大棚', 'greenhouse', 'image/peasantIcon/zhihuidapeng', 'pages/greenHouse/greenHouse'),
  tile('乡村旅游', 'visitor', 'image/peasantIcon/visitor', ''),
  tile(housingBrand, 'house', 'image/peasantIcon/house', 'pages/houseManage/index'),
  tile('疫情防控', 'epidemic', 'image/peasantIcon/epidemic', 'pages/epidemic/index'),
]

const loanStaff = [
  'accountant',
  'villageApproval',
  'bankFirst',
  'bankRecheck',
  'bankApproval',
  'judge',
  'guaranteeFirst',
  'guaranteeApproval',
  'bankLoan',
  'guaranteeCheck',
]

export interface Viewer {
  /** The user's current role. */
  role: string
  /** All roles of the user. */
  roles: string[]
  areaCode: string
  /** The app store that this build is for. For "yyb" the epidemic tile is hidden. */
  channel: string
  /** The id of the cooperative in the user's area. Empty if there is none, or if it is not loaded yet. */
  collectiveId: string
}

type MenuEntry = Pick<MenuDto.AsObject, 'resourceKey' | 'url'>

const isResident = (role: string) => role === 'villager' || role === 'villagehead'

const forRole: Record<string, (tile: Tile, viewer: Viewer) => Partial<Tile>> = {
  country_profile: ({ route }, { role }) => role === 'towns' ? { title: '镇情概况', route: `${route}?name=镇情概况` } : {},
  cooperative: ({ route }, { role, collectiveId }) => {
    if (['admin', 'leader', 'towns'].includes(role))
      return { route: 'pages/cooperation/index' }
    return isResident(role) ? { route: `${route}?id=${collectiveId}` } : {}
  },
  loan: (_, { roles }) =>
    roles.some(role => loanStaff.includes(role)) ? { route: appRoute('tavlo-xyloan-app/pages/index/other') } : {},
  nb: ({ route }, { areaCode }) => ({ route: `${route}?areaCode=${areaCode}&tabBar=false` }),
}

/** The tiles that a user can see: those in the server's menu list, with the title and route for the user's role. */
export function openTiles(entries: MenuEntry[], viewer: Viewer): Tile[] {
  return tiles.flatMap((known) => {
    const entry = entries.find(entry => entry.resourceKey === known.key)
    if (!entry || (known.key === 'epidemic' && viewer.channel === 'yyb'))
      return []
    return { ...known, route: known.route || entry.url, ...forRole[known.key]?.(known, viewer) }
  })
}

/** Whether the user has to verify their real name before opening the tile: only residents, for their cooperative. */
export function needsRealName({ key }: Tile, { role }: Viewer) {
  return key === 'cooperative' && isResident(role)
}
