import { readFileSync, writeFileSync } from 'node:fs'

/** The app's ids and version, which are written into the Android and iOS projects. */
export interface App {
  appId: string
  wxAppId: string
  wxUniversalLink: string
  /** Four numbers: major, minor, patch and build. */
  version: number[]
}

/**
 * Replaces texts in a file that Capacitor has generated. Throws if a text is not found, because then Capacitor's
 * template has changed.
 */
export function change(file: string, ...changes: [place: RegExp, text: string][]) {
  let content = readFileSync(file, 'utf8')
  for (const [place, text] of changes) {
    if (content.search(place) < 0)
      throw new Error(`${file} has no ${place}`)
    content = content.replace(place, text)
  }
  writeFileSync(file, content)
}

/** The version as a single number, by which phones recognise a newer package: 1.2.3 with build 4 is 10203004. */
export function versionCode({ version }: App) {
  const [build = 0, ...parts] = version.toReversed()
  if (build > 999 || parts.some(part => part > 99)) {
    throw new Error(
      `${version.join('.')} cannot be counted: the build goes up to 999, the other parts to 99. Raise the version and begin the build at 0.`,
    )
  }
  return parts.reduceRight((code, part) => code * 100 + part) * 1000 + build
}
