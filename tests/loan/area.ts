/*
 * Describes the loan area by its page routes, its source folders and its account.
 */
import type { Area } from '../../scripts/areas'

const loans = 'packages/tavlo-xyloan-app'

export default {
  routes: ['index/index', 'review/guide', 'certification', 'application', 'myloan'].map(route => `/${loans}/pages/${route}`),
  folders: [loans, 'platform/xyloan'],
  as: 'test4',
} satisfies Area
