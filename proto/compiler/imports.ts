import type { DescEnum, DescMessage } from '@bufbuild/protobuf'
import { folderOf, moduleOf } from './place'

type Use = 'type' | 'value'

/** The names that a generated module takes from others. */
export class Imports {
  private modules = new Map<string, Map<string, Use>>()
  private names = new Map<DescMessage | DescEnum, string>()

  /** `taken`: the names that the module defines itself. */
  constructor(private taken = new Set<string>()) {}

  add(module: string, name: string, use: Use) {
    const names = this.modules.get(module) ?? new Map<string, Use>()
    this.modules.set(module, names)
    if (names.get(name) !== 'value')
      names.set(name, use)
  }

  /** What the module calls a message of another one: its name, behind the package's where that is taken. */
  nameOf(type: DescMessage | DescEnum, use: Use): string {
    let name = this.names.get(type)
    if (!name) {
      name = this.taken.has(type.name) ? folderOf(type.file).replace(/\W/g, '') + type.name : type.name
      this.names.set(type, name)
      this.taken.add(name)
    }
    this.add(moduleOf(type.file), name === type.name ? name : `${type.name} as ${name}`, use)
    return name
  }

  toString() {
    return Array.from(this.modules, ([module, names]) => {
      // A module whose types alone are used is not to be loaded.
      const areTypes = [...names.values()].every(use => use === 'type')
      const list = Array.from(names, ([name, use]) => use === 'type' && !areTypes ? `type ${name}` : name)
      return `import ${areTypes ? 'type ' : ''}{ ${list.join(', ')} } from '${module}'\n`
    }).join('')
  }
}
