import { expect, it } from 'vitest'
import { routeOf } from './page-routes'

it.each([
  ['app/pages/index.vue', '/pages/index'],
  ['app/pages/index/index.vue', '/pages/index/index'],
  ['app/views/guide.vue', '/views/guide'],
  ['packages/tavlo-nb-app/views/index.vue', '/packages/tavlo-nb-app/views/index'],
  ['packages/tavlo-nb-app/pages/user/Authentication.page.vue', '/packages/tavlo-nb-app/pages/user/Authentication'],
  ['app/pages/user/PersonRow.vue', undefined],
  ['app/pages/user/components/row.vue', undefined],
  ['app/components/pages/row.vue', undefined],
  ['packages/tavlo-nb-app/components/row.vue', undefined],
  ['app/pages/user/about.ts', undefined],
])('%s has the route %s', (file, route) => {
  expect(routeOf(file)).toBe(route)
})
