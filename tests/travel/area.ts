/*
 * Describes the travel area: its routes, folders, account and the areas it links to.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/visitor', '/pages/flowerSea'],
  folders: ['platform/travel', 'platform/outside/flower-sea.ts'],
  linksTo: ['shop', 'market', 'county', 'epidemic'],
  as: 'test4',
} satisfies Area
