import type { Settings } from '@packages/tavlo-core-app/settings'
import { copyFileSync, existsSync, readFileSync } from 'node:fs'
import process from 'node:process'
import { runInNewContext } from 'node:vm'
import { requiredSettings } from '@packages/tavlo-core-app/settings'

/**
 * The operator's settings. The operator edits this file and not its copy in `dist`, because every build empties that
 * folder. Git ignores the file, because it contains secrets.
 */
export const settingsFile = 'settings.js'
const blankFile = 'docs/settings.js'

const baseUrls = ['baseUrl', 'nbBaseUrl', 'yktBaseUrl', 'httpBaseUrl'] as const

/**
 * Reads the operator's settings. If the file is missing, creates it from a template. `isBlank` is true until somebody
 * fills it in. Invalid settings stop the script, because an app with such settings would only show a network error.
 */
export function readOperatorSettings() {
  if (!existsSync(settingsFile))
    copyFileSync(blankFile, settingsFile)
  const values: Partial<Settings> = read(settingsFile).qeltiaSettings ?? {}
  const blank: Partial<Settings> = read(blankFile).qeltiaSettings ?? {}
  const isBlank = Object.entries(values).every(([key, value]) =>
    JSON.stringify(value) === JSON.stringify(blank[key as keyof Settings]),
  )
  const faults = isBlank ? [] : faultsIn(values)
  if (faults.length)
    stop(faults.join('\n'))
  if (!isBlank && !(values.mapHost && values.mapKey)) {
    console.warn(
      `${settingsFile}: mapHost or mapKey is empty, so users must type each address and cannot see the way to it.`,
    )
  }
  if (!isBlank && !values.routeSite)
    console.warn(`${settingsFile}: routeSite is empty, so the web app cannot show the way to a place.`)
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
    // Show only the start of the stack, which names the file and line of the syntax error.
    stop((error as Error).stack!.split('\n    at ')[0]!)
  }
  return window
}

function stop(reason: string): never {
  console.error(`\n${settingsFile} cannot be used:\n\n${reason}`)
  process.exit(1)
}
