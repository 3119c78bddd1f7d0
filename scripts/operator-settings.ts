import type { Settings } from '@packages/tavlo-core-app/settings'
import { copyFileSync, existsSync, readFileSync } from 'node:fs'
import process from 'node:process'
import { runInNewContext } from 'node:vm'
import { requiredSettings } from '@packages/tavlo-core-app/settings'

/** The operator's own file. It lies outside of `dist`, which every build makes anew, and in no commit: it holds passwords. */
export const settingsFile = 'settings.js'
const blankFile = 'docs/settings.js'

const baseUrls = ['baseUrl', 'nbBaseUrl', 'yktBaseUrl', 'httpBaseUrl'] as const

/** What the file says, and whether nobody has filled it in yet. The first call lays it out. A fault ends the run: on a phone it would look like a bad line. */
export function readOperatorSettings() {
  if (!existsSync(settingsFile))
    copyFileSync(blankFile, settingsFile)
  const [values, blank] = [read(settingsFile), read(blankFile)].map(({ qeltiaSettings }) => qeltiaSettings ?? {})
  const isBlank = Object.entries(values).every(([key, value]) => JSON.stringify(value) === JSON.stringify(blank[key as keyof Settings]))
  const faults = isBlank ? [] : faultsIn(values)
  if (faults.length)
    stop(faults.join('\n'))
  return { values, isBlank }
}

export function faultsIn(values: Partial<Settings>) {
  return [
    ...requiredSettings.filter(key => !values[key]).map(key => `${key} is empty.`),
    ...baseUrls.filter(key => values[key] && !/^https:\/\/\S*[^\s/]$/.test(values[key]))
      .map(key => `${key} must begin with https:// and end without a slash, unlike "${values[key]}".`),
  ]
}

function read(file: string) {
  const window: { qeltiaSettings?: Partial<Settings> } = {}
  try {
    runInNewContext(readFileSync(file, 'utf8'), { window }, file)
  }
  catch (error) {
    // Above the calls that led there stand the line and its number.
    stop((error as Error).stack!.split('\n    at ')[0]!)
  }
  return window
}

function stop(reason: string): never {
  console.error(`\n${settingsFile} cannot be used:\n\n${reason}`)
  process.exit(1)
}
