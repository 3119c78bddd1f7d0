/*
 * Assigns the service page and its platform folder to one area.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/servicePage'],
  folders: ['platform/bmfw'],
  as: 'test4',
} satisfies Area
