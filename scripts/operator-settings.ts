import type { Settings } from '@packages/tavlo-core-app/settings'
import { copyFileSync, existsSync, readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'
import { requiredSettings } from '@packages/tavlo-core-app/settings'

/** The operator's own file. It lies outside of `dist`, which every build makes anew, and in no commit: it holds passwords. */
export const settingsFile = 'settings.js'

/** What it says, and which of the settings that nobody can do without are still empty. The first call lays out a blank one. */
export function readOperatorSettings() {
  if (!existsSync(settingsFile))
    copyFileSync('docs/settings.js', settingsFile)
  const window: { qeltiaSettings?: Partial<Settings> } = {}
  runInNewContext(readFileSync(settingsFile, 'utf8'), { window })
  const values = window.qeltiaSettings ?? {}
  return { values, missing: requiredSettings.filter(key => !values[key]) }
}
