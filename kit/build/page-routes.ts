import type { Plugin, ViteDevServer } from 'vite'
import { existsSync, readdirSync } from 'node:fs'
import { join, relative, sep } from 'node:path'

const id = 'virtual:pages'
const resolvedId = `\0${id}`

/**
 * The route of a page's file (its path from the project's root), or undefined when the file is no page.
 * A component beside a page starts with an upper-case letter; a page whose route does so is named `Name.page.vue`.
 */
export function routeOf(file: string): string | undefined {
  const [, route, name] = /^(?:app\/(?=(?:pages|views)\/)|(?=packages\/[^/]+\/(?:pages|views)\/))(.+\/([^/]+?))(?:\.page)?\.vue$/.exec(file) ?? []
  if (!route || file.includes('/components/') || (/^[A-Z]/.test(name) && !file.endsWith('.page.vue')))
    return undefined
  return `/${route}`
}

/** All pages below the project's root: route and file, sorted by route. */
export function findPages(root: string): [route: string, file: string][] {
  return ['app', 'packages']
    .filter(folder => existsSync(join(root, folder)))
    .flatMap(folder => readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .map(file => `${folder}/${file.split(sep).join('/')}`))
    .flatMap(file => routeOf(file) ? [[routeOf(file)!, file] as [string, string]] : [])
    .sort(([a], [b]) => a < b ? -1 : 1)
}

/** Gives `virtual:pages`: a record of every route and the function that loads its page. */
export function pageRoutes(): Plugin {
  let root = process.cwd()
  return {
    name: 'page-routes',
    configResolved(config) {
      root = config.root
    },
    resolveId(source) {
      return source === id ? resolvedId : undefined
    },
    load(source) {
      if (source !== resolvedId)
        return undefined
      const lines = findPages(root).map(([route, file]) => `  ${JSON.stringify(route)}: () => import(${JSON.stringify(`/${file}`)}),`)
      return `export default {\n${lines.join('\n')}\n}\n`
    },
    configureServer(server) {
      for (const event of ['add', 'unlink'])
        server.watcher.on(event, file => routeOf(relative(root, file).split(sep).join('/')) && reload(server))
    },
  }
}

function reload(server: ViteDevServer) {
  for (const environment of Object.values(server.environments)) {
    const module = environment.moduleGraph.getModuleById(resolvedId)
    if (module)
      environment.moduleGraph.invalidateModule(module)
  }
  server.ws.send({ type: 'full-reload' })
}
