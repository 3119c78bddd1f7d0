/*
 * Ties the land pages to the folders and files behind them, with `test4` as user.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/packages/tavlo-tddp-app', '/pages/landManage'],
  folders: ['platform/tddp', 'platform/zara/land-map.ts', 'platform/outside/weather.ts', 'packages/tavlo-oauth-app/own-parcels.ts'],
  linksTo: ['county'],
  as: 'test4',
} satisfies Area
