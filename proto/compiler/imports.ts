import type { DescEnum, DescMessage } from '@bufbuild/protobuf'
import { folderOf, moduleOf } from './place'

type Use = 'type' | 'value'

/** Collects the imports of a generated module, and avoids conflicts between their names. */
export class Imports {
  private modules = new Map<string, Map<string, Use>>()
  private names = new Map<DescMessage | DescEnum, string>()

  /** `taken`: the names that the module itself defines. */
  constructor(private taken = new Set<string>()) {}

  add(module: string, name: string, use: Use) {
    const names = this.modules.get(module) ?? new Map<string, Use>()
    this.modules.set(module, names)
    if (names.get(name) !== 'value')
      names.set(name, use)
  }

  /**
   * Imports a message or enum, and returns its name. If the module already uses this name, the name of the package is
   * put in front: `zaraLandDetail`.
   */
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
      // Use `import type` if only types are needed, so that the module is not loaded.
      const areTypes = [...names.values()].every(use => use === 'type')
      const list = Array.from(names, ([name, use]) => use === 'type' && !areTypes ? `type ${name}` : name)
      return `import ${areTypes ? 'type ' : ''}{ ${list.join(', ')} } from '${module}'\n`
    }).join('')
  }
}
