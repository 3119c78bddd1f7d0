import { availableParallelism } from 'node:os'
import process from 'node:process'
import { defineConfig } from 'vitest/config'
import vite from './vite.config.ts'

const env = { TZ: 'Asia/Shanghai' }

// A worker drives a browser of several processes. An area's run leaves room for others on the machine.
const workers = Math.max(1, Math.min(process.env.AREA ? 2 : 6, Math.floor(availableParallelism() / 2)))

const everyPage = 'tests/every-page.test.ts'

function inBrowser(name: string, test: object) {
  return {
    resolve: vite.resolve,
    test: { name, env, testTimeout: 90_000, hookTimeout: 90_000, expect: { poll: { timeout: 15_000 } }, ...test },
  }
}

export default defineConfig({
  test: {
    maxWorkers: workers,
    reporters: 'dot',
    silent: 'passed-only',
    projects: [
      {
        ...vite,
        test: {
          name: 'unit',
          include: ['{app,kit,packages,platform,proto,scripts}/**/*.test.ts'],
          environment: 'happy-dom',
          // Its controls bring their styles along, which Node alone cannot read.
          server: { deps: { inline: ['vant'] } },
          env,
          testTimeout: 30_000,
        },
      },
      inBrowser('flows', { include: ['tests/**/*.test.ts'], exclude: [everyPage] }),
      // Each worker opens its share of the pages.
      ...Array.from({ length: workers }, (_, share) => inBrowser(`pages ${share + 1}`, { include: [everyPage], provide: { share, shares: workers } })),
    ],
  },
})
