import { copyFileSync } from 'node:fs'
import { build } from 'vite'
import { readOperatorSettings, settingsFile } from './operator-settings'
import { precompress } from './precompress'
import '../proto/compile'

await build()
await precompress('dist')

const { missing } = readOperatorSettings()
// Without a file of its own, a build that is copied to the server leaves the one there as it is.
if (missing.length)
  console.error(`\nThis build has no settings: ${missing.join(', ')} ${missing.length > 1 ? 'are' : 'is'} empty in ${settingsFile}. Fill them in and build again.`)
else
  copyFileSync(settingsFile, 'dist/settings.js')
