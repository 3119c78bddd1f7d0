import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/index', '/pages/home', '/pages/detail', '/pages/user', '/views', '/packages/tavlo-oauth-app'],
  folders: [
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
  linksTo: ['village'],
  as: 'test3',
} satisfies Area
