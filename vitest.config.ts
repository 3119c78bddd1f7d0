import type { Reporter } from 'vitest/node'
import { availableParallelism } from 'node:os'
import process from 'node:process'
import { defineConfig } from 'vitest/config'
import vite from './vite.config.ts'

/** In hours east of Greenwich, where a date alone is the same day: flows live where it is day, so that no today ends under their hands. */
const [zone] = Array.from({ length: 15 }, (_, ahead) => ahead).sort((one, other) => toNoon(one) - toNoon(other))
function toNoon(ahead: number) {
  return Math.abs((new Date().getUTCHours() + ahead) % 24 - 12)
}

// A worker drives a browser of several processes. An area's run leaves room for others on the machine.
const workers = Math.max(1, Math.min(process.env.AREA ? 2 : 6, Math.floor(availableParallelism() * 5 / 8)))

const everyPage = 'tests/every-page.test.ts'

/** Names each test that has needed its second try: a race, to be mended where it lies. */
const secondTries: Reporter = {
  onTestRunEnd(modules) {
    for (const module of modules) {
      for (const test of module.children.allTests('passed')) {
        if (test.diagnostic()?.flaky)
          console.log(`passed at the second try: ${module.relativeModuleId}: ${test.fullName}`)
      }
    }
  },
}

function inBrowser(name: string, test: object) {
  return {
    resolve: vite.resolve,
    test: { name, env: { TZ: `Etc/GMT-${zone}` }, retry: 1, testTimeout: 90_000, hookTimeout: 90_000, expect: { poll: { timeout: 15_000 } }, ...test },
  }
}

export default defineConfig({
  test: {
    maxWorkers: workers,
    reporters: ['dot', secondTries],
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
          env: { TZ: 'Asia/Shanghai' },
          testTimeout: 30_000,
        },
      },
      inBrowser('flows', { include: ['tests/**/*.test.ts'], exclude: [everyPage] }),
      // Each worker opens its share of the pages.
      ...Array.from({ length: workers }, (_, share) => inBrowser(`pages ${share + 1}`, { include: [everyPage], provide: { share, shares: workers } })),
    ],
  },
})
