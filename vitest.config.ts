import type { Reporter } from 'vitest/node'
import { availableParallelism, totalmem } from 'node:os'
import process from 'node:process'
import { defineConfig } from 'vitest/config'
import { sendProgress } from './scripts/test-progress.ts'
import vite from './vite.config.ts'

/**
 * The time zone for the browser tests, in hours east of Greenwich: the one where it is closest to noon now, so that the
 * date does not change during a test.
 */
const [zone] = Array.from({ length: 15 }, (_, ahead) => ahead).sort((one, other) => toNoon(one) - toNoon(other))
function toNoon(ahead: number) {
  return Math.abs((new Date().getUTCHours() + ahead) % 24 - 12)
}

// Each worker starts a browser, which needs about 1 GB of memory. Tests of a single area use at most two workers, so
// that several areas can be tested at once.
const memory = Math.min(totalmem(), process.constrainedMemory() || Infinity) / 2 ** 30
const workers = Math.max(1, Math.min(process.env.AREA ? 2 : 8, availableParallelism(), Math.floor(memory - 2)))

const everyPage = 'tests/every-page.test.ts'
/** Browser tests that take much longer than the others. */
const longTests = ['tests/**/*forms.test.ts', 'tests/loan-staff/whole-loan.test.ts', 'tests/shell/tiles.test.ts']
const simulatedUser = 'kit/data/simulated-user.test.ts'

/** Lists the tests that passed only at the second try. They have a race that needs fixing. */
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
    test: {
      name,
      env: { TZ: `Etc/GMT-${zone}` },
      retry: 1,
      testTimeout: 90_000,
      hookTimeout: 90_000,
      expect: { poll: { timeout: 15_000 } },
      ...test,
    },
  }
}

function inNode(name: string, test: object) {
  return {
    ...vite,
    test: {
      name,
      environment: 'happy-dom',
      // Vant's components import CSS files, which only Vite can load, not Node.
      server: { deps: { inline: ['vant'] } },
      env: { TZ: 'Asia/Shanghai' },
      testTimeout: 30_000,
      ...test,
    },
  }
}

/**
 * Runs a long test file in all workers at once. In the file, `inject('share')` and `inject('shares')` tell which part
 * of the work to do.
 */
function inShares(name: string, file: string, run: typeof inNode | typeof inBrowser) {
  return Array.from({ length: workers }, (_, share) =>
    run(`${name} ${share + 1}`, { include: [file], provide: { share, shares: workers } }))
}

export default defineConfig({
  test: {
    maxWorkers: workers,
    reporters: ['dot', secondTries, sendProgress()],
    silent: 'passed-only',
    projects: [
      // Vitest starts the projects in alphabetical order. "every page" is first, because the number of its tests is
      // known only once it has started. "long flows" comes before "other flows", so that no worker is busy long after
      // the others at the end.
      ...inShares('every page', everyPage, inBrowser),
      inBrowser('long flows', { include: longTests }),
      inBrowser('other flows', { include: ['tests/**/*.test.ts'], exclude: [everyPage, ...longTests] }),
      ...inShares('simulated user', simulatedUser, inNode),
      // `vmForks` runs many test files in one process, so each starts much faster. With a single worker the files
      // would disturb each other. The simulated user does not work in it, nor does ESLint, which
      // scripts/lint/rules.test.ts runs.
      inNode('unit', {
        pool: workers > 1 ? 'vmForks' : 'forks',
        include: ['{app,kit,packages,platform,proto}/**/*.test.ts'],
        exclude: [simulatedUser],
      }),
      inNode('unit (scripts)', { include: ['scripts/**/*.test.ts'] }),
    ],
  },
})
