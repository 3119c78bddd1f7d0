// Runs all checks, or those that the arguments select:
//
// npm test -- village                    one area
// npm test -- village types              one step: types, lint, unit, flows or pages
// npm test -- village pages personEdit   of that step, only tests with this text in their name. Tests of pages are
//                                        named after the route
// npm test -- village notices party      only test files with one of these texts in their path
import type { Progress } from './test-progress'
import { spawn } from 'node:child_process'
import { readdirSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import process from 'node:process'
import { areaNames, buildApp, cacheOf, enterArea, foldersOf, isBelow } from './areas'
import '../proto/compile'

const args = process.argv.slice(2)
const area = areaNames.includes(args[0]!) ? args.shift() : undefined
const only = args[0]!
const isStep = ['types', 'lint', 'unit', 'flows', 'pages'].includes(only)
const folders = area ? await foldersOf(area) : ['app', 'kit', 'packages', 'platform', 'proto', 'scripts', 'tests']
const cache = cacheOf(area ?? 'all')
if (area)
  await enterArea(area)

const files = folders.flatMap(path => statSync(path).isDirectory()
  ? readdirSync(path, { recursive: true, encoding: 'utf8' }).map(file => `${path}/${file.replaceAll('\\', '/')}`)
  : path)
const everyPage = 'tests/every-page.test.ts'
const tests = files.filter(file => file.endsWith('.test.ts') && file !== everyPage)

/**
 * The arguments that are a part of a test file's path: only these files are run. The other arguments select tests by
 * their names, as do all arguments after a step such as `unit`.
 */
const paths = isStep ? [] : args.filter(text => tests.some(file => file.includes(text)))
const named = args.slice(isStep ? 1 : 0).filter(text => !paths.includes(text)).join(' ')

// Copy the variables before the build: it sets NODE_ENV to `production`, which the tests must not inherit.
const env = { ...process.env, NO_COLOR: '1' }

interface Result { passed: boolean, output: string }

/** Runs a tool from node_modules. Collects its output, since several tools run at once. */
function run(tool: string, args: string[] = [], showProgress = (_: Progress) => {}) {
  return new Promise<Result>((resolve) => {
    // The type check needs more memory than Node's default limit on a small machine.
    const child = spawn(process.execPath, ['--max-old-space-size=6144', `node_modules/${tool}`, ...args], {
      env,
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    })
    child.on('message', showProgress)
    let output = ''
    for (const stream of [child.stdout!, child.stderr!])
      stream.setEncoding('utf8').on('data', text => output += text)
    child.on('close', code => resolve({ passed: code === 0, output }))
  })
}

async function types(): Promise<Result> {
  const check = (...args: string[]) => run('vue-tsc/bin/vue-tsc.js', ['--pretty', 'false', ...args])
  if (!area)
    return check()
  // Type declarations that the pages of every area need, for example of `$config` in templates. The types of the
  // components are not among them: the area's build writes them to the file that the environment variable
  // COMPONENT_TYPES names.
  const declarations = ['app/start/globals.ts', 'app/**/*.d.ts', 'kit/**/*.d.ts', '*.d.ts']
  const project = join(cache, 'tsconfig.json')
  writeFileSync(project, JSON.stringify({
    extends: resolve('tsconfig.json'),
    compilerOptions: { incremental: true, rootDir: resolve() },
    include: [...folders, ...declarations].map(path => resolve(path)),
    exclude: [resolve('components.d.ts')],
    files: [process.env.COMPONENT_TYPES],
  }))
  const { passed, output } = await check('-p', project)
  const errors = output.split(/\n(?=\S)/).filter(error => error.trim())
  // Ignore errors in imported files of other areas. But keep syntax errors (TS1xxx) and errors that name no file: after
  // one of them, the compiler checks no types.
  const own = errors.filter((error) => {
    const [, file, code] = /^(\S+)\(\d+,\d+\): error TS(\d+)/.exec(error) ?? []
    return !file || /^1\d{3}$/.test(code!) || folders.some(folder => isBelow(file, folder))
  })
  const others = new Set(errors.filter(error => !own.includes(error)).map(error => error.split('(')[0]))
  return {
    passed: passed || (errors.length > 0 && !own.length),
    output: [...own, others.size ? `Warning: errors outside the area, in ${[...others].join(', ')}` : ''].join('\n'),
  }
}

function lint() {
  return run('eslint/bin/eslint.js', [
    '--cache',
    '--cache-location',
    join(cache, 'eslint'),
    '--no-warn-ignored',
    '--no-error-on-unmatched-pattern',
    ...area ? folders : ['.'],
  ])
}

let hasTested = false

const isTerminal = process.stdout.isTTY
/** In a log, the progress line cannot be overwritten. So a new one is printed only after this many ms. */
const logPause = 30_000
let loggedAt = Date.now()

/** Removes the progress line from the terminal. */
function clearLine() {
  if (isTerminal)
    process.stdout.write('\r\x1B[K')
}

function showProgress(step: string, { done, total, failed, secondsLeft, failure }: Progress) {
  clearLine()
  if (failure)
    console.log(`✗ ${failure}`)
  const line = `${step}: ${done} of ${total} tests, ${failed} failed, about ${Math.ceil(secondsLeft / 60)} min left`
  if (isTerminal) {
    process.stdout.write(line)
  }
  else if (Date.now() - loggedAt > logPause) {
    loggedAt = Date.now()
    console.log(line)
  }
}

async function vitest(step: string, files: string[]): Promise<Result> {
  const { passed, output } = await run(
    'vitest/vitest.mjs',
    ['run', ...files, ...named ? ['-t', named] : []],
    progress => showProgress(step, progress),
  )
  if (!passed) {
    return {
      passed,
      output: output.replace(/^(?:[·x*-]+| RUN .*|⎯+\[.*|- Expected|\+ Received)$/gm, '').replace(/\n{2,}/g, '\n'),
    }
  }
  hasTested ||= /Tests.*passed/.test(output)
  return {
    passed,
    output: [...new Set(output.match(/Warning: .*| +Tests .*|passed at the second try: .*/g))].join('\n'),
  }
}

const results: boolean[] = []

async function step(name: string, work: () => Promise<Result>) {
  const started = Date.now()
  console.log(`${name} ...`)
  const { passed, output } = await work().catch(error => ({ passed: false, output: String(error) }))
  clearLine()
  console.log(`${passed ? '✓' : '✗'} ${name} (${Math.round((Date.now() - started) / 1000)} s)\n${output.trim()}`.trim())
  results.push(passed)
  return passed
}

const wants = (name: string) => !only || only === name
function picked(kind: string, files: string[]) {
  return files.filter(file => wants(kind) || paths.some(text => file.includes(text)))
}
const unit = picked('unit', tests.filter(file => !isBelow(file, 'tests')))
const inBrowser = [
  ...picked('flows', tests.filter(file => isBelow(file, 'tests'))),
  ...wants('pages') ? [everyPage] : [],
]

// The build also writes components.d.ts, which the type check needs.
const isBuilt = (wants('types') || inBrowser.length > 0)
  && await step('build', () => buildApp().then(() => ({ passed: true, output: '' })))

const checks = [
  () => isBuilt && wants('types') && step('types', types),
  () => wants('lint') && step('lint', lint),
  () => unit.length && step('unit', () => vitest('unit', unit)),
]
// Run the checks of a single area one after another, to leave processor time for an `npm test` of another area.
if (area) {
  for (const check of checks)
    await check()
}
else {
  await Promise.all(checks.map(check => check()))
}

// Start the browser tests after the other checks, which would slow the browsers down until tests time out.
if (isBuilt && inBrowser.length) {
  // Unpack the browser before several workers need it at once.
  const { launchBrowser } = await import('./browser')
  await (await launchBrowser()).close()
  await step('browser', () => vitest('browser', inBrowser))
}

// Vitest also succeeds if no test has this name: report that as a failure.
if (named && !hasTested && results.length && results.every(Boolean))
  await step(`no test is called "${named}"`, async () => ({ passed: false, output: '' }))

const passed = results.filter(Boolean).length
console.log(
  results.length
    ? `\n${passed} passed, ${results.length - passed} failed`
    : `Nothing is called "${only}". The areas: ${areaNames.join(', ')}.`,
)
process.exit(passed && passed === results.length ? 0 : 1)
