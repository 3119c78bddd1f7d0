import type { Plugin } from 'vite'
import { createHash } from 'node:crypto'
import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'

/**
 * Adds a content hash to the name of each script and style, so that phones download only what a release has changed.
 *
 * If every file contained the hashed names of others, one change would rename them all. So a script contains only the
 * names of its static imports. An `import()` gets the name from `assetName` (./preload.ts), which reads the list of all
 * names in index.html.
 */
export function namesByContent(): Plugin {
  return {
    name: 'names-by-content',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            entryFileNames: 'assets/[name].js',
            chunkFileNames: 'assets/[name].js',
            assetFileNames: ({ names }) => `assets/[name]${names[0]?.endsWith('.css') ? '' : '-[hash]'}[extname]`,
          },
        },
      },
    }),
    writeBundle({ dir }, bundle) {
      const names = new Map<string, string>()

      function rename(file: string): string {
        if (names.has(file))
          return names.get(file)!
        names.set(file, '')
        const path = join(dir!, file)
        let code = readFileSync(path, 'utf8').replace(/\bimport\(([`"']\.\/[^`"']+[`"'])\)/g, 'import(assetName($1))')
        const output = bundle[file]!
        for (const imported of output.type === 'chunk' ? output.imports : []) {
          const name = rename(imported)
          if (!name)
            throw new Error(`${file} and ${imported} import each other, so neither can be named after its content`)
          code = code.replaceAll(`"./${basename(imported)}"`, `"./${name}"`)
        }
        const hash = createHash('sha256').update(code).digest('base64url').slice(0, 8)
        const name = basename(file).replace(/\.\w+$/, end => `-${hash}${end}`)
        writeFileSync(path, code)
        renameSync(path, join(dir!, 'assets', name))
        names.set(file, name)
        return name
      }

      Object.keys(bundle).filter(file => /^assets\/.*\.(?:js|css)$/.test(file)).forEach(rename)
      const page = join(dir!, 'index.html')
      const html = readFileSync(page, 'utf8')
        .replace(/(?<=\.\/)assets\/[^"]+/g, file => names.has(file) ? `assets/${names.get(file)}` : file)
        .replace(
          '</body>',
          `  <script type="text/plain" id="assets">${[...names.values()].join(' ')}</script>\n  </body>`,
        )
      writeFileSync(page, html)
    },
  }
}
