import type { Plugin } from 'vite'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import process from 'node:process'
import { pathToFileURL } from 'node:url'
import { build, normalizePath } from 'vite'
import { findPages } from '../kit/build/page-routes'

/** A part of the app that can be built and tested alone, such as "loan". Each tests/<area>/area.ts exports one. */
export interface Area {
  /** The area's pages: each of these routes and all routes below it. */
  routes: string[]
  /** Further folders and files of the area. Those of its pages and tests/<area> are added automatically. */
  folders?: string[]
  /** Other areas whose pages this area's browser tests open. "shell" (home screen, sign-in) is always included. */
  linksTo?: string[]
  /** The account that every-page.test.ts and the screenshots sign in with. The area's visits.ts can name another. */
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

/** All folders and files of an area, relative to the project's root. */
export async function foldersOf(name: string) {
  const { routes, folders = [] } = await readArea(name)
  const pages = routes.map(route => route.startsWith('/packages/') ? route.slice(1) : `app${route}`)
  return [...pages.flatMap(path => [path, `${path}.vue`]), ...folders, `tests/${name}`].filter(path => existsSync(path))
}

/** The folder for the cached results and builds of an area's checks. */
export function cacheOf(name: string) {
  const folder = resolve('node_modules/.cache/areas', name)
  mkdirSync(folder, { recursive: true })
  return folder
}

/**
 * Sets environment variables so that this process and its child processes build and test only one area. Builds are
 * written to a temporary folder, which is deleted when this process exits.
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

/** The folder for test builds. They must not overwrite `dist`, which is the operator's build. */
export const trialBuild = () => process.env.DIST ?? join(cacheOf('all'), 'dist')

/** Builds the app. After `enterArea`, the build has only the pages of that area, "shell" and the areas in `linksTo`. */
export async function buildApp() {
  const { AREA } = process.env
  const built = AREA && await Promise.all([AREA, 'shell', ...(await readArea(AREA)).linksTo ?? []].map(readArea))
  await build({
    logLevel: 'warn',
    build: { outDir: trialBuild(), emptyOutDir: true, reportCompressedSize: false },
    plugins: built ? [onlyPages(built.flatMap(routesOf))] : [],
  })
}

/** Replaces each page that is not in `routes` by a short notice, so that its route still exists. */
function onlyPages(routes: string[]): Plugin {
  const others = new Set(
    findPages(process.cwd())
      .filter(([route]) => !routes.includes(route))
      .map(([, file]) => normalizePath(resolve(file))),
  )
  return {
    name: 'only-pages',
    enforce: 'pre',
    load: id => others.has(id)
      ? '<template><p>Not in this build: add the page to `routes` in area.ts, or its area to `linksTo`.</p></template>'
      : undefined,
  }
}
