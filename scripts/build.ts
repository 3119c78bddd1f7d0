import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { build } from 'vite'
import { precompress } from './precompress'
import '../proto/compile'

// The operator fills this file in; a build empties its folder.
const settings = 'dist/settings.js'
const filledIn = existsSync(settings) && readFileSync(settings)
try {
  await build()
  await precompress('dist')
}
finally {
  if (filledIn) {
    writeFileSync(settings, filledIn)
    console.log(`${settings} is kept as it was. New settings are described in public/settings.js.`)
  }
}
