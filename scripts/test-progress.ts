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

/**
 * How long a test usually takes, in seconds. Each key is the beginning of the names of some projects in
 * vitest.config.ts. Every project needs one.
 */
const usualSeconds: Record<string, number> = {
  'every page': 3,
  'long flows': 15,
  'other flows': 6,
  'simulated user': 40,
  'unit': 0.1,
}
/** How many bytes of a test file there usually are for each test. */
const usualBytes = 650

/** Sends the progress to the process that has started vitest. */
export function sendProgress(): Reporter {
  const kinds = Object.entries(usualSeconds).map(([name, secondsPerTest]) => ({
    name,
    secondsPerTest,
    bytes: 0,
    startedBytes: 0,
    started: 0,
    done: 0,
    seconds: 0,
  }))
  let failed = 0

  const kindOf = ({ project }: { project: { name: string } }) =>
    kinds.find(({ name }) => project.name.startsWith(name))!
  const sizeOf = ({ moduleId }: TestModule | TestSpecification) => statSync(moduleId).size

  return {
    onTestRunStart(specifications) {
      for (const file of specifications)
        kindOf(file).bytes += sizeOf(file)
    },

    onTestModuleCollected(module) {
      const kind = kindOf(module)
      kind.startedBytes += sizeOf(module)
      kind.started += [...module.children.allTests()].filter(test => test.options.mode === 'run').length
    },

    onTestCaseResult(test) {
      const { state, errors } = test.result()
      if (state === 'skipped')
        return
      const kind = kindOf(test)
      kind.done++
      kind.seconds += (test.diagnostic()?.duration ?? 0) / 1000
      failed += Number(state === 'failed')

      // Estimate the tests in files that have not started by their size, and the time of the tests that are left by
      // that of the others.
      const estimates = kinds.map(({ bytes, startedBytes, started, done, seconds, secondsPerTest }) => {
        const total = started + Math.round((bytes - startedBytes) / usualBytes)
        return { done, total, secondsLeft: (total - done) * (done ? seconds / done : secondsPerTest) }
      })
      const sum = (name: keyof typeof estimates[0]) => estimates.reduce((sum, estimate) => sum + estimate[name], 0)
      const progress: Progress = {
        done: sum('done'),
        total: sum('total'),
        failed,
        secondsLeft: sum('secondsLeft') / test.project.vitest.config.maxWorkers,
        failure: state === 'failed'
          ? `${test.module.relativeModuleId} > ${test.fullName}\n  ${errors[0]?.message.split('\n')[0]}`
          : undefined,
      }
      process.send?.(progress)
    },
  }
}
