/*
 * Assigns two routes and one platform folder to user test4.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/packages/tavlo-xccs-app', '/pages/cockpit'],
  folders: ['platform/xccs'],
  as: 'test4',
} satisfies Area
