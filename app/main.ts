import { log } from '@kit/log'
import { createPages } from '@kit/pages'
import { config } from '@packages/tavlo-core-app/config'
import { settings } from '@packages/tavlo-core-app/settings'
import { dictInstall } from '@packages/tavlo-dist-app/clients'
import filePlugin from '@packages/tavlo-file-app'
import jyxcPlugin from '@packages/tavlo-jyxc-app'
import nbPlugin from '@packages/tavlo-nb-app'
import oauthPlugin from '@packages/tavlo-oauth-app'
import { neededPermissions, offerSignIn } from '@packages/tavlo-oauth-app/guard'
import { oauthOpts, tokenOpts, tokenStreamOpts } from '@packages/tavlo-oauth-app/interceptors'
import tddpPlugin from '@packages/tavlo-tddp-app'
import xccsPlugin from '@packages/tavlo-xccs-app'
import xyloanPlugin from '@packages/tavlo-xyloan-app'
import yktPlugin from '@packages/tavlo-ykt-app'
import { createPinia } from 'pinia'
import pageRoutes from 'virtual:pages'
import { createApp } from 'vue'
import App from './start/App.vue'
import { globals } from './start/globals'
import { guard } from './start/guard'
import { launch } from './start/launch'
import qeltPlugin from './start/plugin'
import { useSettingsStore } from './stores/settings'
// Load the styles of button, field and popup first, so that the styles of other Vant controls override them. Dialog is
// here because it can open on any page.
// All other controls load their styles with the pages that use them.
import 'vant/es/button/style'
import 'vant/es/field/style'
import 'vant/es/popup/style'
import 'vant/es/dialog/style'
import '@kit/theme.css'

const app = createApp(App)

app.use(createPinia())
useSettingsStore().changeSetting({ key: 'title', value: 'Qeltia' })
useSettingsStore().changeSetting({ key: 'packageName', value: 'tavlo-qelt-app' })

// Collect the permissions that pages need, which the guard checks before it opens a page. Then install the pages, and
// the helpers that every template can use.
const permissionsOfAreas = import.meta.glob('./pages/**/needed-permissions.ts', { eager: true, import: 'default' })
Object.assign(neededPermissions, ...Object.values(permissionsOfAreas))
app.use(
  createPages({
    routes: pageRoutes,
    home: '/pages/index',
    tabs: ['/pages/index', '/pages/user/user'],
    guard,
    failedAgain: offerSignIn,
  }),
)
app.use(globals)

// Fill in `config`, which all feature packages read.
const { baseUrl } = settings
Object.assign(config, {
  oauthOpts,
  baseOpts: tokenOpts,
  baseStreamOpts: tokenStreamOpts,
  baseUrl,
  oauthUrl: baseUrl,
  policy: settings.policy,
  agreement: settings.agreement,
  yktBaseUrl: settings.yktBaseUrl,
  nbBaseUrl: settings.nbBaseUrl,
  fileBaseUrl: baseUrl,
  uploadFileBaseUrl: `${baseUrl}/download/`,
})
log(config)

// Each plugin creates service clients from `config`.
const plugins = [
  oauthPlugin,
  nbPlugin,
  yktPlugin,
  xccsPlugin,
  tddpPlugin,
  jyxcPlugin,
  qeltPlugin,
  xyloanPlugin,
  filePlugin,
]
for (const plugin of plugins)
  app.use(plugin, config)
dictInstall(config)

app.mount('#app')
launch()
