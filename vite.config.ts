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
  // The built folder runs from any address, also from inside the phone's package.
  base: './',
  resolve: {
    // The same names as in tsconfig.json.
    alias: [
      { find: /^@codes\/(.+)$/, replacement: `${import.meta.dirname}/proto/$1/codes.ts` },
      { find: /^@proto\//, replacement: `${import.meta.dirname}/proto/gen/` },
      { find: /^@(app|kit|packages|platform)\//, replacement: `${import.meta.dirname}/$1/` },
    ],
  },
  plugins: [
    logSource(),
    iconFont(),
    // Style ids from file paths: hashes of the source would change with every comment, and phones would download the pages again.
    vue({ features: { optionsAPI: false, componentIdGenerator: 'filepath' } }),
    pageRoutes(),
    messagesWithPages(),
    chunks({
      // Every start records the device and ends the splash screen.
      start: /views\/login\/login\.vue$|@capacitor\/(?:device|splash-screen)\//,
      home: /^app\/pages\/index\.vue$|\/get-user-auth\.ts$/,
    }),
    namesByContent(),
    components({
      dirs: ['kit/components'],
      resolvers: [namedComponents, VantResolver()],
      // A build of one area knows only some components and writes their types elsewhere; unit tests know none.
      dts: !process.env.VITEST && (process.env.COMPONENT_TYPES ?? 'components.d.ts'),
    }),
  ],
  // Compiled while the developer still reads the printed accounts.
  server: { warmup: { clientFiles: ['./app/main.ts', './app/pages/index.vue', './packages/tavlo-oauth-app/views/login/*.vue'] } },
  // Libraries that are found only when a page opens would reload the app in mid-flow.
  optimizeDeps: { entries: ['index.html', '{app,kit,packages}/**/*.vue'], exclude: ['vant'] },
  build: {
    // The oldest supported phones; kit/old-browsers.ts brings the functions that they lack.
    target: ['chrome84', 'ios14.5'],
    chunkSizeWarningLimit: 600,
    // Clients load the messages of each call by themselves; those that the start needs anyway are there already.
    rolldownOptions: {
      checks: { ineffectiveDynamicImport: false, pluginTimings: false },
      // Asks the browser to compile these off the main thread while they load, not function by function while the user waits.
      output: { postBanner: ({ name, isEntry }) => isEntry || name === 'echarts' ? '//# allFunctionsCalledOnLoad' : '' },
    },
  },
})
