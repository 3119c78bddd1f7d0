const names = new Map(document.getElementById('assets')?.textContent.split(' ').map(name => [name.replace(/-.{8}(?=\.\w+$)/, ''), name]))

/** The name that a script or style of the build has in this release: "./home.js" is "./home-Dqx5HQBv.js". */
const assetName = (file: string) => file.replace(/[^/]+?\.\w+(?=#|$)/, name => names.get(name) ?? name)
Object.assign(globalThis, { assetName })

const fetched = new Map<string, Promise<unknown>>()

/**
 * In the built app every `import()` goes through here, in place of Vite's own preloader. A browser remembers a script
 * that it has failed to import until the app is loaded anew, so nothing is imported before all its files have come.
 */
async function preload<Module>(load: () => Promise<Module>, files: string[] = [], base?: string): Promise<Module> {
  await Promise.all(files.map((file) => {
    const [href, isAhead] = new URL(assetName(file), base).href.split('#')
    if (!fetched.has(href))
      fetched.set(href, fetchFile(href, isAhead ? 'low' : 'auto'))
    // What the page will want next comes beside it, and is not waited for.
    return isAhead ? void fetched.get(href)!.catch(() => {}) : fetched.get(href)
  }))
  return load()
}

async function preloadThunk(load: () => Promise<(() => unknown) | undefined>, files?: string[], base?: string) {
  return (await preload(load, files, base))?.()
}

export { preload as __vitePreload, preloadThunk as __vitePreloadThunk }

async function fetchFile(href: string, priority: RequestPriority) {
  const present = Array.from(document.querySelectorAll<HTMLLinkElement & HTMLScriptElement>('link, script'))
  if (present.some(element => (element.href ?? element.src) === href))
    return
  await (href.endsWith('.css') ? addStyle(href) : cacheScript(href, priority)).catch((error) => {
    fetched.delete(href)
    throw error
  })
}

/**
 * Into the browser's cache, where the import finds it unless the server says "no-cache" or "Vary: Origin".
 * A failed `<link rel="preload">` would be remembered too.
 */
async function cacheScript(href: string, priority: RequestPriority) {
  const response = await fetch(href, { priority })
  if (!response.ok || response.headers.get('Content-Type')?.includes('html'))
    throw new Error(`${href} could not be fetched`)
  await response.arrayBuffer()
}

function addStyle(href: string) {
  return new Promise((resolve, reject) => {
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href, onload: resolve })
    link.onerror = () => {
      link.remove()
      reject(new Error(`${href} could not be fetched`))
    }
    document.head.append(link)
  })
}
