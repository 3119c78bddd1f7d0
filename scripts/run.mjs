// Runs a command such as `npm start`. First installs the packages on a fresh clone or if package-lock.json has changed.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import process from 'node:process'

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Qeltia needs Node 20.19 or newer; this is ${process.version}.`)
  process.exit(1)
}

const root = new URL('..', import.meta.url)
if (!installed()) {
  console.log('Installing packages ...')
  const install = spawnSync('npm', ['ci', '--no-fund', '--no-audit'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  // `status` is null if npm could not start or was killed by a signal: exit with 1 then.
  if (install.status !== 0)
    process.exit(install.status ?? 1)
}

/** Whether the installed packages have the versions of package-lock.json. */
function installed() {
  const read = file => JSON.parse(readFileSync(new URL(file, root), 'utf8')).packages
  const present = new URL('node_modules/.package-lock.json', root)
  if (!existsSync(present))
    return false
  const packages = read(present)
  // The key '' stands for the project itself, which npm does not list in node_modules. Optional
  // packages may be absent, such as those for another operating system.
  return Object.entries(read('package-lock.json'))
    .every(([path, { version, optional }]) => !path || optional || packages[path]?.version === version)
}

/**
 * `start --x` runs scripts/start.ts with the argument `--x`.
 */
const [command, ...args] = process.argv.slice(2)
const child = spawn(
  process.execPath,
  ['--import', 'tsx', `scripts/${command}.ts`, ...args],
  { cwd: root, stdio: 'inherit' },
)
// Without these handlers, a signal sent to this process alone would end it and leave the child
// running.
for (const signal of ['SIGINT', 'SIGTERM'])
  process.on(signal, () => child.kill(signal))
// `code` is null if a signal ended the child, which counts as failure.
child.on('exit', (code, signal) => process.exit(code ?? (signal ? 1 : 0)))
