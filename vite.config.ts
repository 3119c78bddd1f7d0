import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { namedComponents } from './app/start/named-components.ts'
import { chunks } from './kit/build/chunks.ts'
import { iconFont } from './kit/build/icon-font.ts'
import { logSource } from './kit/build/log-source.ts'
import { messagesWithPages } from './kit/build/messages-with-pages.ts'
import { namesByContent } from './kit/build/names-by-content.ts'
import { pageRoutes } from './kit/build/page-routes.ts'

export default defineConfig({
  // Relative URLs: the build also runs from a subfolder of a server and from inside the phone's package.
  base: './',
  resolve: {
    // Keep in step with `paths` in tsconfig.json.
    alias: [
      { find: /^@codes\/(.+)$/, replacement: `${import.meta.dirname}/proto/$1/codes.ts` },
      { find: /^@proto\//, replacement: `${import.meta.dirname}/proto/gen/` },
      { find: /^@(app|kit|packages|platform)\//, replacement: `${import.meta.dirname}/$1/` },
    ],
  },
  plugins: [
    logSource(),
    iconFont(),
    // Derive the ids of scoped styles from file paths. Hashes of the source would change with every comment, and phones
    // would download the pages again.
    vue({ features: { optionsAPI: false, componentIdGenerator: 'filepath' } }),
    pageRoutes(),
    messagesWithPages(),
    chunks({
      // The code that every start needs, even before sign-in. It reads the device's data and hides the splash screen.
      start: /views\/login\/login\.vue$|@capacitor\/(?:device|splash-screen)\//,
      // The home page shows where the phone is.
      home: /^app\/pages\/index\.vue$|\/get-user-auth\.ts$|@capacitor\/(?:geolocation|synapse)\//,
    }),
    namesByContent(),
    components({
      dirs: ['kit/components'],
      resolvers: [namedComponents, VantResolver()],
      // The build of a single area finds only some components, so it writes their types to a file of its own. Unit
      // tests write none.
      dts: !process.env.VITEST && (process.env.COMPONENT_TYPES ?? 'components.d.ts'),
    }),
  ],
  // Compile these files at once, while the developer still reads the accounts printed by `npm start`.
  server: {
    warmup: { clientFiles: ['./app/main.ts', './app/pages/index.vue', './packages/tavlo-oauth-app/views/login/*.vue'] },
  },
  // Scan all pages for libraries at the start. Otherwise Vite finds a new one when a page opens, and reloads the app.
  optimizeDeps: { entries: ['index.html', '{app,kit,packages}/**/*.vue'], exclude: ['vant'] },
  build: {
    // The oldest supported phones. kit/old-browsers.ts adds the functions that they lack.
    target: ['chrome84', 'ios14.5'],
    chunkSizeWarningLimit: 600,
    // Service clients import their messages dynamically. Don't warn if the start screen imports them statically.
    rolldownOptions: {
      checks: { ineffectiveDynamicImport: false, pluginTimings: false },
      // This comment makes the browser compile the whole file in the background while it loads, not function by
      // function while the user waits.
      output: {
        postBanner: ({ name, isEntry }) => isEntry || name === 'echarts' ? '//# allFunctionsCalledOnLoad' : '',
      },
    },
  },
})
