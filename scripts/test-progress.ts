import type { Reporter, TestModule, TestSpecification } from 'vitest/node'
import { statSync } from 'node:fs'
import process from 'node:process'

/** The message that scripts/test.ts receives after each test. */
export interface Progress {
  done: number
  /** Partly an estimate: vitest counts the tests of a file only when it starts the file. */
  total: number
  failed: number
  secondsLeft: number
  /** The name and the error of a test that has just failed. */
  failure?: string
}

/** The tests of every-page.test.ts take less time than others, so their average duration is computed separately. */
const kindOf = (project: string) => project.startsWith('every page') ? 'pages' : 'others'

/** Sends the progress to the process that has started vitest. */
export function sendProgress(): Reporter {
  // The number of tests in a file that has not started is estimated from the file's size. The 3 s, 6 s and 650 bytes per test are averages of earlier runs, used until this run has its own.
  const startCount = (secondsPerTest: number) => ({ bytes: 0, startedBytes: 0, started: 0, done: 0, seconds: 0, secondsPerTest })
  const counts = { pages: startCount(3), others: startCount(6) }
  const usualBytesPerTest = 650
  const startedAt = Date.now()
  let failed = 0

  const sizeOf = ({ moduleId }: TestModule | TestSpecification) => statSync(moduleId).size

  return {
    onTestRunStart(specifications) {
      for (const file of specifications)
        counts[kindOf(file.project.name)].bytes += sizeOf(file)
    },

    onTestModuleCollected(module) {
      const count = counts[kindOf(module.project.name)]
      count.startedBytes += sizeOf(module)
      count.started += [...module.children.allTests()].filter(test => test.options.mode === 'run').length
    },

    onTestCaseResult(test) {
      const { state, errors } = test.result()
      if (state === 'skipped')
        return
      const count = counts[kindOf(test.project.name)]
      count.done++
      count.seconds += (test.diagnostic()?.duration ?? 0) / 1000
      failed += Number(state === 'failed')

      const both = Object.values(counts).map((count) => {
        const bytesPerTest = count.started ? count.startedBytes / count.started : usualBytesPerTest
        const total = count.started + Math.round((count.bytes - count.startedBytes) / bytesPerTest)
        const secondsPerTest = count.done ? count.seconds / count.done : count.secondsPerTest
        return { ...count, total, secondsLeft: (total - count.done) * secondsPerTest }
      })
      const sum = (name: 'done' | 'total' | 'seconds' | 'secondsLeft') => both.reduce((sum, count) => sum + count[name], 0)
      const progress: Progress = {
        done: sum('done'),
        total: sum('total'),
        failed,
        // Tests run in parallel, so less time passes than the sum of their durations. Scale by the ratio so far.
        secondsLeft: sum('secondsLeft') * (Date.now() - startedAt) / 1000 / Math.max(1, sum('seconds')),
        failure: state === 'failed' ? `${test.module.relativeModuleId} > ${test.fullName}\n  ${errors[0]?.message.split('\n')[0]}` : undefined,
      }
      process.send?.(progress)
    },
  }
}
