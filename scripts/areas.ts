import type { Plugin } from 'vite'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import process from 'node:process'
import { pathToFileURL } from 'node:url'
import { build, normalizePath } from 'vite'
import { findPages } from '../kit/build/page-routes'

/** What tests/<area>/area.ts says of its area. */
export interface Area {
  /** Its pages: these routes and all below them. */
  routes: string[]
  /** Its folders and files besides those of its pages and tests/<area>. */
  folders?: string[]
  /** The areas, besides the shell, whose pages its flows open. */
  linksTo?: string[]
  /** The account that opens its pages where a visit names none. */
  as: string
}

export const areaNames = readdirSync('tests').filter(name => existsSync(`tests/${name}/area.ts`))

export async function readArea(name: string): Promise<Area> {
  return (await import(/* @vite-ignore */ pathToFileURL(resolve(`tests/${name}/area.ts`)).href)).default
}

export const isBelow = (path: string, folder: string) => `${path}/`.startsWith(`${folder}/`)

/** The routes of an area's pages. */
export function routesOf(area: Area) {
  return findPages(process.cwd()).map(([route]) => route).filter(route => area.routes.some(own => isBelow(route, own)))
}

/** All folders and files of an area, from the project's root. */
export async function foldersOf(name: string) {
  const { routes, folders = [] } = await readArea(name)
  const pages = routes.map(route => route.startsWith('/packages/') ? route.slice(1) : `app${route}`)
  return [...pages.flatMap(path => [path, `${path}.vue`]), ...folders, `tests/${name}`].filter(path => existsSync(path))
}

/** Where the checks of an area keep what they make. */
export function cacheOf(name: string) {
  const folder = resolve('node_modules/.cache/areas', name)
  mkdirSync(folder, { recursive: true })
  return folder
}

/**
 * Makes this process and its children work on one area: with a build of their own, which goes when the process ends,
 * and with a platform that does without the files of other areas that fail to load.
 */
export async function enterArea(name: string) {
  const dist = mkdtempSync(join(cacheOf(name), 'dist-'))
  process.on('exit', () => rmSync(dist, { recursive: true, force: true }))
  Object.assign(process.env, {
    AREA: name,
    AREA_FOLDERS: (await foldersOf(name)).join(','),
    DIST: dist,
    COMPONENT_TYPES: join(cacheOf(name), 'components.d.ts'),
  })
}

/** Where the app is built to be tried: never in `dist`, which holds the operator's settings. */
export const trialBuild = () => process.env.DIST ?? join(cacheOf('all'), 'dist')

/** Builds the app; in an area only its own pages, the shell's and those it links to. */
export async function buildApp() {
  const { AREA } = process.env
  const built = AREA && await Promise.all([AREA, 'shell', ...(await readArea(AREA)).linksTo ?? []].map(readArea))
  await build({
    logLevel: 'warn',
    build: { outDir: trialBuild(), emptyOutDir: true, reportCompressedSize: false },
    plugins: built ? [onlyPages(built.flatMap(routesOf))] : [],
  })
}

/** All other pages keep their routes and say that they are left out. */
function onlyPages(routes: string[]): Plugin {
  const others = new Set(findPages(process.cwd()).filter(([route]) => !routes.includes(route)).map(([, file]) => normalizePath(resolve(file))))
  return {
    name: 'only-pages',
    enforce: 'pre',
    load: id => others.has(id) ? '<template><p>This page is of another area: name it in linksTo.</p></template>' : undefined,
  }
}
