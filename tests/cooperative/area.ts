/*
 * Ties the cooperative pages to their source folders, the linked area `county` and an account.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/cooperation'],
  folders: ['platform/collective', 'packages/tavlo-core-app/components/ShareHolderRow.vue', 'packages/tavlo-core-app/collective-list.ts'],
  linksTo: ['county'],
  as: 'test3',
} satisfies Area
