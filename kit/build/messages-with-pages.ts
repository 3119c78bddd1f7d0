import type { Plugin } from 'vite'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { normalizePath } from 'vite'

/** Finds called methods (`zaraClient.findPage`) and every quoted word: it may be the `name` in `zaraClient[name]`. */
const calls = /client\w*(?:\(\))?\s*\.(\w+)|["'](\w+)["']/gi

/**
 * Bundles the messages of a service with the modules that call it. Otherwise the app would load them only at the first
 * call, which would fail if a new release has replaced their file in the meantime.
 */
export function messagesWithPages(): Plugin {
  let root = ''
  const packagesByMethod = new Map<string, string[]>()

  /** The packages in `proto` whose services have this method. If `code` imports messages of some, only those. */
  function packagesOf(method: string, code: string) {
    const all = packagesByMethod.get(method) ?? []
    const imported = all.filter(name => new RegExp(`@proto/${name}["'/]`).test(code))
    return imported.length ? imported : all
  }

  return {
    name: 'messages-with-pages',
    apply: 'build',
    configResolved(config) {
      root = config.root
    },
    buildStart() {
      for (const name of readdirSync(join(root, 'proto/gen'))) {
        const client = join(root, 'proto/gen', name, 'client.ts')
        const found = existsSync(client) ? readFileSync(client, 'utf8').matchAll(/^ {2}(\w+): (?:\{ open: )?\[/gm) : []
        for (const [, method] of found)
          packagesByMethod.set(method!, [...packagesByMethod.get(method!) ?? [], name])
      }
    },
    transform(code, id) {
      const file = normalizePath(id).replace(`${root}/`, '')
      if (/^proto\/gen\/[^/]+\/messages\.ts$/.test(file))
        return { code, map: null, moduleSideEffects: 'no-treeshake' }
      if (!/^(?:app|packages)\/.*\.(?:ts|vue)$/.test(file))
        return
      const needed = new Set(
        Array.from(code.matchAll(calls), ([, called, quoted]) => packagesOf(called ?? quoted!, code)).flat(),
      )
      return { code: code + Array.from(needed, name => `\nimport '@proto/${name}/messages'`).join(''), map: null }
    },
  }
}
