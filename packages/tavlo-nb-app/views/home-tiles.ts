/*
 * Builds the tiles of the home page for a role: `homeTiles` filters a fixed list and gives each
 * remaining tile a function that opens its route.
 */
import type { Tile } from '@kit/components/Tiles.vue'
import { subsidyRole } from '@codes/nbapp'
import { pages } from '@kit/pages'

const nb = '/packages/tavlo-nb-app/pages'
const { leader, farmer, auditor } = subsidyRole

/**
 * A tile without `roles` is shown to everyone. 补贴查询 appears twice because leaders go to a
 * different page, opened with `relaunch`; no role is in both entries.
 */
const tiles: (Omit<Tile, 'open'> & { route: string, roles?: string[], way?: 'relaunch' })[] = [
  { title: '待办事项', icon: 'todo-list-o', tone: 'caution', roles: [auditor], route: `${nb}/index/toDolist/toDolist` },
  { title: '审核补贴', icon: 'passed', tone: 'good', roles: [auditor], route: `${nb}/index/auditSubsidy/subsidyDetail` },
  { title: '发送消息', icon: 'chat-o', roles: [auditor], route: `${nb}/index/sendMessage/sendMessage` },
  { title: '审核管理', icon: 'friends-o', roles: [auditor], route: `${nb}/index/auditManagement/auditManagement` },
  { title: '补贴查询', icon: 'search', roles: [leader], route: `${nb}/SubsidyInquiry/subsidy`, way: 'relaunch' },
  { title: '补贴查询', icon: 'search', roles: [farmer, auditor], route: `${nb}/index/allowance/allowance` },
  { title: '补贴公示', icon: 'bullhorn-o', tone: 'caution', route: `${nb}/index/publicity/publicitySubsidy` },
  { title: '常见问题', icon: 'question-o', tone: 'good', route: `${nb}/index/problems/comProblem` },
  { title: '意见反馈', icon: 'edit', route: `${nb}/index/Feedback/feedbBack` },
]

export function homeTiles(role: string): Tile[] {
  // The order of the list is kept. A role that no tile names, such as one not yet known, gets just
  // the tiles without `roles`.
  return tiles
    .filter(({ roles }) => !roles || roles.includes(role))
    .map(tile => ({ ...tile, open: () => pages[tile.way ?? 'open'](tile.route) }))
}
