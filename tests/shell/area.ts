/*
 * Describes one area of the app as plain data: its routes, the files and folders that belong to
 * it, the areas it links to, and an account. `satisfies` checks the shape but keeps the literal
 * types.
 */
import type { Area } from '../../scripts/areas'
import { areaNames } from '../../scripts/areas'

export default {
  routes: ['/pages/index', '/pages/home', '/pages/detail', '/pages/user', '/views', '/packages/tavlo-oauth-app'],
  folders: [
    'kit',
    'tests/form-troubles.ts',
    'tests/stored-values.ts',
    'app/main.ts',
    'app/start',
    'app/stores',
    'app/pages/root',
    'packages/tavlo-core-app',
    'packages/tavlo-dist-app',
    'packages/tavlo-file-app',
    'platform/oauth',
    'platform/oauth-user',
    'platform/rpc',
  ],
  // The tiles of the home screen open pages of every area.
  linksTo: areaNames,
  as: 'test3',
} satisfies Area
