/*
 * Assigns the subsidy routes and their platform folder to one area.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/packages/tavlo-ykt-app', '/pages/mySubsidy'],
  folders: ['platform/yktapp'],
  linksTo: ['subsidy'],
  as: 'test4',
} satisfies Area
