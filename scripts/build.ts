import { copyFileSync } from 'node:fs'
import { requiredSettings } from '@packages/tavlo-core-app/settings'
import { build } from 'vite'
import { readOperatorSettings, settingsFile } from './operator-settings'
import { precompress } from './precompress'
import '../proto/compile'

const { isBlank } = readOperatorSettings()
await build()
await precompress('dist')

// If the operator has not filled in the settings yet, leave settings.js out of the build. Otherwise the blank file
// would overwrite the server's settings.js when the build is copied there.
if (isBlank) {
  console.error(
    `\nThis build has no settings. Fill in at least ${requiredSettings.join(', ')} in ${settingsFile} and build again. Also needed: mapHost and mapKey, to search for addresses, routeSite, to show the way to a place, and hotline, operator and address, for the privacy policy.`,
  )
}
else {
  copyFileSync(settingsFile, 'dist/settings.js')
}
