// npm run package: makes the projects android/ and ios/ anew, around a new build with the settings of dist/settings.js.
import type { Settings } from '@packages/tavlo-core-app/settings'
import { spawnSync } from 'node:child_process'
import { readdirSync, readFileSync, rmSync } from 'node:fs'
import process from 'node:process'
import { runInNewContext } from 'node:vm'
import { appId } from '../../capacitor.config.json'
import { buildNumber, version } from '../../package.json'
import { completeAndroid } from './android'
import { completeIos } from './ios'
import { drawPictures } from './pictures'
import '../build'

const window: { qeltiaSettings?: Partial<Settings> } = {}
runInNewContext(readFileSync('dist/settings.js', 'utf8'), { window })
const { baseUrl = '', wxAppId = '' } = window.qeltiaSettings ?? {}
if (!baseUrl.startsWith('https://')) {
  console.error('\nA package has no server of its own: set baseUrl in dist/settings.js to the https address of the platform, and run this again.')
  process.exit(1)
}

/** Capacitor's tool wants Node 22, so it is fetched only here, with that Node where ours is older. */
function capacitor(...args: string[]) {
  const core = JSON.parse(readFileSync('node_modules/@capacitor/core/package.json', 'utf8')).version
  const tools = [`@capacitor/cli@${core}`, ...Number.parseInt(process.versions.node) < 22 ? ['node@22'] : []]
  const { status } = spawnSync('npx', ['--yes', '--loglevel=error', ...tools.map(tool => `--package=${tool}`), 'cap', ...args], { stdio: 'inherit', shell: process.platform === 'win32' })
  if (status !== 0)
    process.exit(status ?? 1)
}

for (const system of ['android', 'ios']) {
  rmSync(system, { recursive: true, force: true })
  capacitor('add', system)
}
// Only a web server needs the compressed copies.
for (const folder of ['android/app/src/main/assets/public/assets', 'ios/App/App/public/assets'])
  readdirSync(folder).filter(name => name.endsWith('.br')).forEach(name => rmSync(`${folder}/${name}`))

const app = { appId, wxAppId, version: [...version.split('.').map(Number), buildNumber] }
completeAndroid(app)
completeIos(app)
await drawPictures(['android/app/src/main/res', 'ios/App/App/Assets.xcassets'])

console.log(`\nQeltia ${app.version.join('.')} for ${baseUrl}: open android/ in Android Studio, ios/App in Xcode.`)
