import { spawn } from 'node:child_process'
import process from 'node:process'
import { launchBrowser } from './browser'
import '../proto/compile'

/** Runs a tool of the project; its output appears at once when it is done, so that parallel tools don't mix. */
function run(name: string, ...args: string[]) {
  const started = Date.now()
  return new Promise<boolean>((resolve) => {
    const child = spawn(`node_modules/.bin/${name}`, args, { shell: process.platform === 'win32', env: { ...process.env, FORCE_COLOR: '1' } })
    const output: Buffer[] = []
    child.stdout.on('data', data => output.push(data))
    child.stderr.on('data', data => output.push(data))
    child.on('close', (code) => {
      console.log(`\n${code ? '✗' : '✓'} ${[name, ...args].join(' ')} (${Math.round((Date.now() - started) / 1000)} s)`)
      process.stdout.write(Buffer.concat(output))
      resolve(code === 0)
    })
  })
}

// Unpacked once, before the tests ask for it side by side.
await (await launchBrowser()).close()

// The build also writes the types of the components that are registered by use.
const built = await run('vite', 'build', '--logLevel', 'warn')
const checks = built
  ? await Promise.all([run('vue-tsc', '--noEmit'), run('eslint', '.', '--cache', '--cache-location', 'node_modules/.cache/eslint'), run('vitest', 'run')])
  : [false]

const passed = checks.filter(Boolean).length
console.log(`\n${passed} passed, ${checks.length - passed} failed`)
process.exit(passed === checks.length ? 0 : 1)
