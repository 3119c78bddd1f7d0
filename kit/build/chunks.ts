import type { Plugin, Rolldown } from 'vite'
import type { Graph } from './chunk-names.ts'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { normalizePath } from 'vite'
import { chunkNames } from './chunk-names.ts'
import { routeOf } from './page-routes.ts'

/** Barrel files, which only re-export modules: patterns for the path, and for the name in an import (`@kit/data`). */
const barrels: [file: RegExp, source: RegExp][] = [
  [/node_modules\/vant\/es\/index\.mjs$/, /^vant(?:\/es)?$/],
  ...['data', 'device', 'files', 'forms', 'messages'].map((folder): [RegExp, RegExp] => [
    new RegExp(`/kit/${folder}/index\\.ts$`),
    new RegExp(`/${folder}$`),
  ]),
]

/**
 * Bundles the modules of an area into a few files, instead of one for each module: on a slow connection, many small
 * files take longer to load than a few files with some unneeded code. `chunkNames` has the rules.
 */
export function chunks({ start, home }: Record<'start' | 'home', RegExp>): Plugin {
  let root = ''
  let names = new Map<string, string>()
  let echartsFile = ''
  const fileOf = (id: string) => normalizePath(id).replace(`${root}/`, '')
  const groups: Rolldown.CodeSplittingGroup[] = [
    {
      debugName: 'by rule',
      name: id => id.startsWith('\0rolldown/') ? 'start' : names.get(fileOf(id)),
      includeDependenciesRecursively: false,
      priority: 1,
    },
    // ECharts with the usual chart types. The other types get files of their own.
    { name: 'echarts', test: /kit[\\/]charts[\\/]echarts\.ts$/, includeDependenciesRecursively: true },
  ]

  /**
   * The files that the preloader (./preload.ts) fetches for an `import()`. For a page with charts, ECharts is one of
   * them. The page can open without it, so `#ahead` tells the preloader not to wait for it.
   */
  function filesToFetch(file: string, imported: string[]) {
    // Vite passes an empty list for a file without imports, but the preloader has to fetch that file too.
    const files = imported.length ? imported : [file]
    return files.some(name => name.includes('~charts')) ? [...files, `${echartsFile}#ahead`] : files
  }

  return {
    name: 'chunks',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          polyfill: false,
          resolveDependencies: (file, files, { hostType }) => hostType === 'js' ? filesToFetch(file, files) : files,
        },
        rolldownOptions: {
          output: { codeSplitting: { groups } },
          preserveEntrySignatures: 'allow-extension',
        },
      },
    }),
    configResolved(config) {
      root = config.root
    },
    load: {
      filter: { id: /vite\/preload-helper\.js$/ },
      handler: () => ({ code: readFileSync(join(import.meta.dirname, 'preload.ts'), 'utf8'), moduleType: 'ts' }),
    },
    renderStart() {
      const graph: Graph = new Map()
      for (const id of this.getModuleIds()) {
        const module = this.getModuleInfo(id)!
        graph.set(fileOf(id), {
          imports: importsOf(module, this).map(fileOf),
          lazyImports: module.dynamicallyImportedIds.map(fileOf),
        })
      }
      const files = [...graph.keys()]
      names = chunkNames(graph, {
        start: files.filter(file => file === 'index.html' || file.startsWith('\0vite/') || start.test(file)),
        // Load the page lists of the large areas (./page-routes.ts) with the home page. Otherwise the first page of
        // each area would have to wait for its list.
        home: files.filter(file => file.startsWith('\0virtual:pages/') || home.test(file)),
        pages: files.filter(routeOf),
      })
    },
    generateBundle(_, bundle) {
      echartsFile = Object.values(bundle).find(({ name }) => name === 'echarts')?.fileName ?? ''
    },
  }
}

/** The modules that a module imports. In place of a barrel file, returns the modules that define the imported names. */
function importsOf({ importedIds, code }: Rolldown.ModuleInfo, build: Rolldown.PluginContext): string[] {
  const imports = Array.from(code?.matchAll(/\{([^{}]*)\}\s*from\s*["']([^"']+)["']/g) ?? [], ([, names, source]) => ({
    names: names!.split(/\W+/),
    source: source!,
  }))
  return importedIds.flatMap((id) => {
    const [, source] = barrels.find(([file]) => file.test(normalizePath(id))) ?? []
    if (!source)
      return id
    const named = imports.filter(one => source.test(one.source)).flatMap(({ names }) => names)
    const parts = build.getModuleInfo(id)!.importedIds
    return parts.filter(part => build.getModuleInfo(part)!.exports.some(name => named.includes(name)))
  })
}
