import type { Plugin, ViteDevServer } from 'vite'
import { existsSync, readdirSync } from 'node:fs'
import { join, relative, sep } from 'node:path'

type Page = [route: string, file: string]

const id = 'virtual:pages'
const resolvedId = `\0${id}`

/**
 * The route of a page, by the file's path from the project's root; undefined if the file is not a page.
 * In the folders of the pages, a file whose name starts with an upper-case letter is a component, unless the name ends
 * with ".page.vue".
 */
export function routeOf(file: string): string | undefined {
  const pattern = /^(?:app\/(?=(?:pages|views)\/)|(?=packages\/[^/]+\/(?:pages|views)\/))(.+\/([^/]+?))(?:\.page)?\.vue$/
  const [, route, name] = pattern.exec(file) ?? []
  if (!route || file.includes('/components/') || (/^[A-Z]/.test(name!) && !file.endsWith('.page.vue')))
    return undefined
  return `/${route}`
}

/** All pages below the project's root, sorted by route. */
export function findPages(root: string): Page[] {
  return ['app', 'packages']
    .filter(folder => existsSync(join(root, folder)))
    .flatMap(folder => readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .map(file => `${folder}/${file.split(sep).join('/')}`))
    .flatMap(file => routeOf(file) ? [[routeOf(file)!, file] as Page] : [])
    .sort(([a], [b]) => a < b ? -1 : 1)
}

/**
 * Provides the module `virtual:pages`: an object with all routes, and for each the function that loads its page.
 * Hundreds of file names would slow down the start. So the file names of each large area (a package, or a folder of
 * pages) are in a separate module, which is imported on demand. The build bundles these modules with the home page,
 * which is loaded after the start-up code.
 */
export function pageRoutes(): Plugin {
  let root = process.cwd()
  return {
    name: 'page-routes',
    configResolved(config) {
      root = config.root
    },
    resolveId(source) {
      return source.startsWith(id) ? `\0${source}` : undefined
    },
    /** In a page `form.vue`, Vue takes `<Form>` for the page itself, which would then render itself without end. */
    transform(code, file) {
      const [, name] = /_resolveComponent\("([^"]+)", true\)/.exec(code) ?? []
      if (name && routeOf(relative(root, file.split('?')[0]!).split(sep).join('/')))
        this.error(`Rename this page: because of its name, <${name}> means the page itself.`)
    },
    load(source) {
      if (!source.startsWith(resolvedId))
        return undefined
      const areas = groupByArea(findPages(root))
      const area = areas[source.slice(resolvedId.length)]
      return area ? `export const pages = {\n${area.map(page).join('\n')}\n}` : listAreas(areas)
    },
    configureServer(server) {
      for (const event of ['add', 'unlink'])
        server.watcher.on(event, file => routeOf(relative(root, file).split(sep).join('/')) && reload(server))
    },
  }
}

function groupByArea(pages: Page[]) {
  const areas: Record<string, Page[]> = {}
  for (const page of pages)
    (areas[page[0].split('/', 3).join('/')] ??= []).push(page)
  return areas
}

function listAreas(areas: Record<string, Page[]>) {
  const lines = Object.entries(areas).flatMap(([area, pages]) => pages.length > 5
    ? `  ...later(() => import('${id}${area}'), ${JSON.stringify(pages.map(([route]) => route))}),`
    : pages.map(page))
  return `
const later = (load, routes) => Object.fromEntries(routes.map(route => [route, async () => (await load()).pages[route]()]))
export default {
${lines.join('\n')}
}`
}

function page([route, file]: Page) {
  return `  ${JSON.stringify(route)}: () => import(${JSON.stringify(`/${file}`)}),`
}

function reload(server: ViteDevServer) {
  for (const { moduleGraph } of Object.values(server.environments)) {
    for (const [id, module] of moduleGraph.idToModuleMap)
      id.startsWith(resolvedId) && moduleGraph.invalidateModule(module)
  }
  server.ws.send({ type: 'full-reload' })
}
