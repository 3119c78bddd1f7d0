/*
 * Ties the government pages and their folders to the account `test1`.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/government/index', '/pages/government/totality'],
  folders: ['app/pages/government/people', 'platform/zara'],
  linksTo: ['village'],
  as: 'test1',
} satisfies Area
