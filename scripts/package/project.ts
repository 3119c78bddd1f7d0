import { readFileSync, writeFileSync } from 'node:fs'

/** What a native project must know of the app. */
export interface App {
  appId: string
  wxAppId: string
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

/** The one number by which a phone knows the newer package: two digits for each part. */
export const versionCode = ({ version }: App) => version.reduce((code, part) => code * 100 + part)
