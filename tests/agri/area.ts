/*
 * Ties the greenhouse and crop pages to their simulated service modules and an account.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/greenHouse', '/pages/cropDiscern'],
  folders: ['greenhouse', 'moods', 'pests', 'video-cloud'].map(name => `platform/outside/${name}.ts`),
  as: 'test4',
} satisfies Area
