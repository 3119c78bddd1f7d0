/*
 * Ties the epidemic pages and their platform code to the account `test3`.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/epidemic'],
  folders: ['platform/plague', 'platform/outside/epidemic-pages.ts'],
  as: 'test3',
} satisfies Area
