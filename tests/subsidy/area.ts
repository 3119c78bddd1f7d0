/*
 * Names the routes, source folders and account for the subsidy tests.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/packages/tavlo-nb-app'],
  folders: ['platform/nbapp', 'proto/nbapp/codes.ts'],
  as: '农补：负责人',
} satisfies Area
