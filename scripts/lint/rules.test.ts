// @vitest-environment node
import { typescript, vue } from '@antfu/eslint-config'
import { Linter } from 'eslint'
import { expect, it } from 'vitest'
import { houseRules } from '.'

/**
 * The presets are loaded only for their parsers, which let ESLint read TypeScript and Vue files.
 */
const parsers = [...await typescript(), ...await vue({ typescript: true })]
/**
 * Copies nothing but the file patterns and language options, so no preset rule can add complaints
 * of its own. The fixed routes keep the results independent of the project's real pages.
 */
const config: Linter.Config[] = [
  ...parsers.flatMap(({ files, languageOptions }) => files && languageOptions ? [{ files, languageOptions }] : []),
  ...houseRules(['/pages/shop/list', '/pages/shop/order/pay', '/packages/tavlo-nb-app/pages/index']),
]
/**
 * A syntax error has no rule ID, so its message takes that place and a broken snippet fails with a
 * readable reason.
 */
const complaints = (file: string, code: string) => new Linter().verify(code, config, file).map(({ ruleId, message }) => ruleId ?? message)
const page = (script: string, template = '') => `<script setup lang="ts">${script}</script>\n<template>${template}</template>`

// The ninth row shows why constants are judged twice: '/pages/shop' passes at its definition, as
// the start of longer routes, and is reported where pages.open uses it as a whole route. With
// 'shop/list' the use is skipped, because no known route continues it.
it.each([
  [`pages.open('/pages/shop/#?id=1')`, 'list', 'lsit'],
  [`pages.open('#/shop/list')`, 'pages', 'page'],
  [`const tiles = [{ to: 'pages/shop/#', icon: './static/shop' }]`, 'list', 'order'],
  [`const menu = ['../#']`, 'shop/order/pay', 'order/pay'],
  [`pages.replace(appRoute('#'))`, 'tavlo-qelt-app/pages/shop/list', 'pages/shop/list'],
  [`tile('tavlo-nb-app/pages/#')`, 'index', 'home'],
  [`pages.open('#tavlo-nb-app/pages/index')`, '/packages/', ''],
  [`const SHOP = '/pages/shop'; open(\`\${SHOP}/#?id=\${id}\`)`, 'order/pay', 'pay'],
  [`const SHOP = '/pages/#'; pages.open(SHOP)`, 'shop/list', 'shop'],
  [`pages.open(\`./#/\${step}\`)`, 'order', 'orders'],
])('in %s, accepts "%s" for #, but not "%s"', (code, right, wrong) => {
  expect(complaints('app/pages/shop/list.vue', page(code.replace('#', right)))).toEqual([])
  // The list must match exactly, so a wrong route that is reported twice fails too.
  expect(complaints('app/pages/shop/list.vue', page(code.replace('#', wrong)))).toEqual(['house/known-route'])
})

it('finds wrong routes in templates too, and reports their lines', () => {
  const code = page('', `<a @click="pages.open('./index')" />\n<a @click="pages.open('./a')" />\n<Tile to="./b" />`)
  expect(new Linter().verify(code, config, 'packages/tavlo-nb-app/pages/index.vue').map(({ line }) => line)).toEqual([3, 4])
})

it('allows a link to a missing page if notBuilt() is around it, and removes notBuilt() once the page exists', () => {
  // Only the last argument differs between input and expected output: the two pages named "later"
  // are not in the routes, so their marks must stay and silence the complaint.
  const code = (list: string) => `open(notBuilt('./later'), notBuilt(appRoute('tavlo-nb-app/pages/later')), ${list})`
  expect(new Linter().verifyAndFix(code(`notBuilt('./list')`), config, 'app/pages/shop/tiles.ts')).toMatchObject({ output: code(`'./list'`), messages: [] })
})

it.each([
  ['packages/a/x.ts', `import '../../app/stores/settings'`, false],
  ['packages/a/x.ts', `import('@app/stores/settings')`, false],
  ['packages/a/x.ts', `import '@kit/data/merge-edits'`, false],
  ['packages/a/x.ts', `import '@kit/data'; import '@kit/date'; import '@kit/components/Tiles.vue'; import('@kit/device/status-bar')`, true],
  ['packages/a/x.ts', `type A = import('@app/stores/settings').A`, false],
  ['packages/a/pages/x.ts', `export * from '../../b/views/y'`, false],
  ['packages/a/pages/x.ts', `import '@packages/b/components/Y.vue'; import '../views/y'`, true],
  ['packages/tavlo-file-app/x.ts', `import '@packages/tavlo-oauth-app/area-code'; import '@packages/tavlo-core-app/config'`, false],
  ['packages/tavlo-oauth-app/x.ts', `import '@packages/tavlo-file-app/store-pictures'; import './area-code'`, true],
  ['kit/x.ts', `import '@codes/zara'`, false],
  ['kit/pages/x.ts', `import './app/y'; import '@capacitor/app'`, true],
  ['platform/x.ts', `import '../kit/date'`, false],
  ['app/pages/shop/x.ts', `import(\`../shopping/\${name}.vue\`)`, false],
  ['app/pages/shop/x.vue', `<style scoped src="@app/pages/user/row.css"></style>`, false],
  ['app/pages/shop/a/x.ts', `import '../b/y'; import '../../RootTabBar.vue'; import '@app/stores/settings'`, true],
  ['app/stores/x.ts', `import type { Y } from '../pages/shop/y'`, false],
  ['app/pages/index.vue', page(`import './home/HomeScreen.vue'`), true],
  ['app/pages/index.vue', page(`import './shop/Row.vue'`), false],
])('in %s, %s is allowed: %s', (file, code, allowed) => {
  expect(complaints(file, code)).toEqual(allowed ? [] : ['house/import-direction'])
})

it('replaces sizes by the theme\'s tokens, and keeps sizes without a token', () => {
  const code = (style: string) => `${page('')}\n<style scoped>\np { width: 16px; ${style} }\n</style>`
  // The width stays because it is no spacing, -8px because the rule needs a space right before the
  // digits, and 14px because no spacing token has that size.
  expect(new Linter().verifyAndFix(code('margin: -8px 14px 8px; font-size: 17px;'), config, 'kit/components/Row.vue').output)
    .toBe(code('margin: -8px 14px var(--space-s); font-size: var(--font-l);'))
})
