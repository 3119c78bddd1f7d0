/*
 * Checks which files count as pages and what routes they get, and that a build fails when a page's
 * template uses a component with the page's own name.
 */
import process from 'node:process'
import vue from '@vitejs/plugin-vue'
import { build } from 'vite'
import { expect, it } from 'vitest'
import { pageRoutes, routeOf } from './page-routes'

// `app/` is dropped from a route, but the folder of a package stays in it. The ending `.page` is
// dropped too.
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

it('refuses a page that has the name of a component in it', async () => {
  const source = '<script setup></script><template><Form /></template>'
  const file = `${process.cwd()}/app/pages/form.vue`
  // `pageRoutes` must come after `vue`, because it searches the compiled code for
  // `_resolveComponent`. The plugin `file` serves the page from memory, so it need not exist on
  // disk.
  const result = build({
    configFile: false,
    logLevel: 'silent',
    plugins: [{ name: 'file', enforce: 'pre', resolveId: id => id === file ? id : undefined, load: id => id === file ? source : undefined }, vue(), pageRoutes()],
    build: { write: false, rolldownOptions: { input: file, external: ['vue'] } },
  })
  await expect(result).rejects.toThrow('Rename this page: because of its name, <Form> means the page itself.')
})
