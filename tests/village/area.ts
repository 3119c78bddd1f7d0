/*
 * Describes the village area: its routes, folders, account and its link to the county.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/government/villageManage', '/pages/government/partryManage'],
  folders: ['app/pages/government/people', 'platform/cms', 'platform/message', 'platform/zara'],
  linksTo: ['county'],
  as: 'test3',
} satisfies Area
