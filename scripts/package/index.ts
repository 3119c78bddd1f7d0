// npm run package: creates the projects android/ and ios/ from scratch, with a new build and the operator's settings.
import { spawnSync } from 'node:child_process'
import { readdirSync, readFileSync, rmSync } from 'node:fs'
import process from 'node:process'
import { appId } from '../../capacitor.config.json'
import { buildNumber, version } from '../../package.json'
import { readOperatorSettings, settingsFile } from '../operator-settings'
import { completeAndroid } from './android'
import { completeIos } from './ios'
import { drawPictures } from './pictures'

const { values: { baseUrl, wxAppId = '', wxUniversalLink = '' }, isBlank } = readOperatorSettings()
const fault = isBlank
  ? 'A package carries its settings with it: fill them in.'
  : wxAppId
    && !wxUniversalLink.startsWith('https://')
    && 'With wxAppId, wxUniversalLink must be the https address by which WeChat returns to the iPhone\'s app.'
if (fault) {
  console.error(`${settingsFile}: ${fault}`)
  process.exit(1)
}
await import('../build')

/**
 * Runs the Capacitor CLI. package.json does not list the CLI, because it needs Node 22. npx downloads it, together with
 * Node 22 if the installed Node is older.
 */
function capacitor(...args: string[]) {
  const core = JSON.parse(readFileSync('node_modules/@capacitor/core/package.json', 'utf8')).version
  const tools = [`@capacitor/cli@${core}`, ...Number.parseInt(process.versions.node) < 22 ? ['node@22'] : []]
  const { status } = spawnSync(
    'npx',
    ['--yes', '--loglevel=error', ...tools.map(tool => `--package=${tool}`), 'cap', ...args],
    { stdio: 'inherit', shell: process.platform === 'win32' },
  )
  if (status !== 0)
    process.exit(status ?? 1)
}

for (const system of ['android', 'ios']) {
  rmSync(system, { recursive: true, force: true })
  capacitor('add', system)
}
// Delete the Brotli copies, which only a web server uses.
for (const folder of ['android/app/src/main/assets/public/assets', 'ios/App/App/public/assets'])
  readdirSync(folder).filter(name => name.endsWith('.br')).forEach(name => rmSync(`${folder}/${name}`))

const app = { appId, wxAppId, wxUniversalLink, version: [...version.split('.').map(Number), buildNumber] }
completeAndroid(app)
completeIos(app)
await drawPictures(['android/app/src/main/res', 'ios/App/App/Assets.xcassets'])

console.log(`\nQeltia ${app.version.join('.')} for ${baseUrl}: open android/ in Android Studio, ios/App in Xcode.`)
