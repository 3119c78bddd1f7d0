import type { Plugin } from 'vite'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { normalizePath } from 'vite'

/** A method of something named "…client", or its name as a text in a table of calls. */
const calls = /client\w*(?:\(\))?\s*\.(\w+)|["'](\w+)["']/gi

/**
 * A module that calls a service brings the messages of that service's package along. Else the first call would fetch
 * its reply's class, and could not be made without a connection for that, or after a new deployment.
 */
export function messagesWithPages(): Plugin {
  let root = ''
  const packagesByMethod = new Map<string, string[]>()

  /** Of several packages with such a method, the one is meant whose messages the module takes. */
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
        for (const [, method] of existsSync(client) ? readFileSync(client, 'utf8').matchAll(/^ {2}(\w+): (?:\{ open: )?\[/gm) : [])
          packagesByMethod.set(method!, [...packagesByMethod.get(method!) ?? [], name])
      }
    },
    transform(code, id) {
      const file = normalizePath(id).replace(`${root}/`, '')
      if (/^proto\/gen\/[^/]+\/messages\.ts$/.test(file))
        return { code, map: null, moduleSideEffects: 'no-treeshake' }
      if (!/^(?:app|packages)\/.*\.(?:ts|vue)$/.test(file))
        return
      const needed = new Set(Array.from(code.matchAll(calls), ([, called, quoted]) => packagesOf(called ?? quoted!, code)).flat())
      return { code: code + Array.from(needed, name => `\nimport '@proto/${name}/messages'`).join(''), map: null }
    },
  }
}
