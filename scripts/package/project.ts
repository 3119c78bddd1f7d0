import { readFileSync, writeFileSync } from 'node:fs'

/** What a native project must know of the app. */
export interface App {
  appId: string
  wxAppId: string
  wxUniversalLink: string
  /** Four parts. */
  version: number[]
}

/** Changes a generated file. A place that is not found ends the run: the template has changed, and the package would lack something. */
export function change(file: string, ...changes: [place: RegExp, text: string][]) {
  let content = readFileSync(file, 'utf8')
  for (const [place, text] of changes) {
    if (content.search(place) < 0)
      throw new Error(`${file} has no ${place}`)
    content = content.replace(place, text)
  }
  writeFileSync(file, content)
}

/** The one number by which a phone knows the newer package: two digits for each part of the version, three for the build. */
export function versionCode({ version }: App) {
  const [build = 0, ...parts] = version.toReversed()
  if (build > 999 || parts.some(part => part > 99))
    throw new Error(`${version.join('.')} cannot be counted: the build goes up to 999, the other parts to 99. Raise the version and begin the build at 0.`)
  return parts.reduceRight((code, part) => code * 100 + part) * 1000 + build
}
