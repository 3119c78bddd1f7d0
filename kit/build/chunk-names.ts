/** The modules of the app, by path from the project's root, with their static and dynamic imports. */
export type Graph = Map<string, { imports: string[], lazyImports: string[] }>

export interface Roots {
  /** The start-up code, and the first page that a new user sees. */
  start: string[]
  /** What every user needs after signing in. */
  home: string[]
  pages: string[]
}

/** A folder with more pages than this is split: each of its subfolders gets chunks of its own. */
const largestArea = 40

/** Libraries that are small or needed nearly everywhere. Any other library is loaded only by the pages that use it. */
const everyday = /^(?:vant|@vant\/.*|vue|@vue\/.*|@popperjs\/core|big\.js)$/

const libraryOf = (file: string) => /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(file)?.[1]
const schemaOf = (file: string) => /^proto\/gen\/([^/]+)\//.exec(file)?.[1]

/** The name of the heavy library that the file belongs to, if any. Pages that do not need it must not load it. */
function weightOf(file: string) {
  const library = libraryOf(file)
  // Importing this module already loads ECharts, so it counts as heavy too.
  if (file === 'kit/charts/load-echarts.ts')
    return 'charts'
  return library && !everyday.test(library) ? library.replace(/^@|\W.*/g, '') : undefined
}

/**
 * Assigns each module to a chunk. The bundler decides where to put modules that are not in the returned map.
 *
 * The start-up code, the home page and the messages of each service ("schema-zara") have chunks of their own. For any
 * other module, the chunk is named after the deepest folder that contains all areas (groups of pages) that use the
 * module, or "shared" if they have no folder in common.
 * Within a folder, modules are separated by the heavy libraries that they import: "land~charts".
 * With these rules, no two chunks import each other. Otherwise their names could not contain a hash of their content
 * (./names-by-content.ts).
 */
export function chunkNames(graph: Graph, roots: Roots): Map<string, string> {
  const names = new Map<string, string>()

  /** Returns these modules and all their static imports, except those that already have a chunk. */
  function reach(files: string[]) {
    const found = new Set(files.filter(file => graph.has(file) && !names.has(file)))
    for (const file of found)
      graph.get(file)!.imports.forEach(next => graph.has(next) && !names.has(next) && found.add(next))
    return [...found]
  }
  const put = (files: string[], name: string) => files.forEach(file => names.set(file, name))

  const all = [...graph.keys()]
  const messageRuntime = all.filter(file => /^proto\/(?:runtime|gen\/(?:google|protobuf))\//.test(file))
  put(reach([...roots.start, ...messageRuntime]), 'start')
  for (const file of all.filter(file => schemaOf(file) && !names.has(file)))
    names.set(file, `schema-${schemaOf(file)}`)
  put(reach(roots.home), 'home')

  const folders = new Map<string, string[]>()
  for (const [area, pages] of areasOf(roots.pages)) {
    for (const file of reach(pages))
      folders.set(file, commonFolder(area.split('/'), folders.get(file)))
  }
  // A module that is imported on demand and is not a page may be needed in any area: move it to "shared".
  const pages = new Set(roots.pages)
  const onDemand = [...graph.values()].flatMap(({ lazyImports }) => lazyImports).filter(file => !pages.has(file))
  for (const file of reach(onDemand))
    folders.has(file) && folders.set(file, [])

  function nameOf(file: string, folder: string[]) {
    const brought = reach([file])
    const isShared = !folder.length
    // Separate only shared chunks by service ("shared~zara"): the pages of one area mostly call the same ones.
    const schemas = isShared
      ? brought
          .flatMap(file => graph.get(file)!.imports)
          .filter(file => names.get(file) !== 'start')
          .map(schemaOf)
      : []
    const weights = libraryOf(file) && weightOf(file) ? [weightOf(file)] : brought.map(weightOf)
    const place = isShared ? 'shared' : folder.slice(1).filter(part => part !== 'pages').join('-')
    return [place || 'app', ...[...new Set([...weights, ...schemas])].filter(Boolean).sort()].join('~')
  }
  return new Map([...names, ...Array.from(folders, ([file, folder]) => [file, nameOf(file, folder)] as const)])
}

/** Groups the pages by area: a package, a folder of the app's pages, or a subfolder of one that is too large. */
function areasOf(pages: string[], depth = 1): [area: string, pages: string[]][] {
  const folders = new Map<string, string[]>()
  for (const page of pages) {
    const folder = page.split('/').slice(0, -1).slice(0, depth).join('/')
    folders.set(folder, [...folders.get(folder) ?? [], page])
  }
  return [...folders].flatMap(([folder, own]) => {
    if (folder.split('/').length < depth)
      return [[`${folder}/index`, own]]
    return own.length > largestArea || /^(?:app|app\/pages|packages)$/.test(folder)
      ? areasOf(own, depth + 1)
      : [[folder, own]]
  })
}

function commonFolder(one: string[], other = one): string[] {
  const parted = one.findIndex((part, index) => part !== other[index])
  const common = parted < 0 ? one : one.slice(0, parted)
  return /^(?:app|app\/pages|packages)$/.test(common.join('/')) ? [] : common
}
