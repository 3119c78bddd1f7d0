import type { DescFile } from '@bufbuild/protobuf'
import { familyCode } from './family'
import { faultsIn } from './faults'
import { folderOf, placeOf } from './place'
import { clientCode, serviceCode } from './service'

const barrel = (parts: string[]) => parts.map(part => `export * from './${part}'\n`).join('') || 'export {}\n'

/** Generates the files of proto/gen. Returns their contents by path. */
export function generate(schemas: DescFile[]): Map<string, string> {
  const faults = schemas.filter(file => !file.name.startsWith('google/')).flatMap(faultsIn)
  if (faults.length)
    throw new Error(faults.join('\n'))
  const files = new Map([
    ['runtime.ts', `export * from '../runtime'\n`],
    ['types.ts', `export * from '../types'\n`],
  ])
  for (const folder of new Set(schemas.map(folderOf))) {
    const members = schemas.filter(file => folderOf(file) === folder)
    const families = members.filter(file => file.messages.length || file.enums.length)
    const services = members.flatMap(file => file.services)
    for (const file of families)
      files.set(`${placeOf(file)}.ts`, familyCode(file))
    files.set(`${folder}/messages.ts`, barrel(families.map(file => placeOf(file).slice(folder.length + 1))))
    if (services.length) {
      files.set(`${folder}/client.ts`, clientCode(services))
      files.set(`${folder}/service.ts`, serviceCode(services))
    }
    files.set(`${folder}/index.ts`, barrel(services.length ? ['messages', 'client'] : ['messages']))
  }
  return files
}
