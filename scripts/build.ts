import { copyFileSync } from 'node:fs'
import { requiredSettings } from '@packages/tavlo-core-app/settings'
import { build } from 'vite'
import { readOperatorSettings, settingsFile } from './operator-settings'
import { precompress } from './precompress'
import '../proto/compile'

const { isBlank } = readOperatorSettings()
await build()
await precompress('dist')

// Without a file of its own, a build that is copied to the server leaves the one there as it is.
if (isBlank)
  console.error(`\nThis build has no settings. Fill in at least ${requiredSettings.join(', ')} in ${settingsFile} and build again.`)
else
  copyFileSync(settingsFile, 'dist/settings.js')
