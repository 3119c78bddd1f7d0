const assets = document.getElementById('assets')?.textContent.split(' ')
const names = new Map(assets?.map(name => [name.replace(/-.{8}(?=\.\w+$)/, ''), name]))

/** Adds the content hash listed in index.html to the name of a file: "./home.js" becomes "./home-Dqx5HQBv.js". */
const assetName = (file: string) => file.replace(/[^/]+?\.\w+(?=#|$)/, name => names.get(name) ?? name)
Object.assign(globalThis, { assetName })

const fetched = new Map<string, Promise<unknown>>()

/**
 * Replaces Vite's preloader: every `import()` of the built app calls this function.
 * If an import fails, browsers remember that until the app is reloaded. So all files are fetched first, and imported
 * only when they have arrived.
 */
async function preload<Module>(load: () => Promise<Module>, files: string[] = [], base?: string): Promise<Module> {
  await Promise.all(files.map((file) => {
    const [href, isAhead] = new URL(assetName(file), base).href.split('#') as [string, string?]
    if (!fetched.has(href))
      fetched.set(href, fetchFile(href, isAhead ? 'low' : 'auto'))
    // `#ahead` marks a file that the page needs only after it has opened, such as the chart library: don't wait for it.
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
 * Fetches a script into the browser's cache.
 * The import finds it there, unless the server sends "no-cache" or "Vary: Origin".
 * Don't use `<link rel="preload">` instead: browsers remember its failures too.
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
