import type { Component, Ref } from 'vue'
import type { RouterHistory } from 'vue-router'
import type { Address, Query } from './address'
import { markRaw, nextTick, ref, shallowRef } from 'vue'
import { logError } from '../log'
import { parseUrl, resolveAddress } from './address'

export type PageLoaders = Record<string, () => Promise<{ default: Component }>>

export interface PagesOptions {
  routes: PageLoaders
  home: string
  /** Routes of the pages in the app's main tab bar. These pages stay mounted when the user switches tabs. */
  tabs?: string[]
  /** Called before every page change. Resolves to true to allow it, to a route to redirect, or to false to block it. */
  guard?: (to: GuardTarget) => Promise<true | string | false>
  /**
   * Called with the error if a page fails to open although the user has tapped 重试 (try again). The app is then
   * reloaded, unless this resolves to true.
   */
  failedAgain?: (error: unknown) => Promise<boolean>
  /** Called for a route without a page. By default the user sees "功能开发中" (in development). */
  notFound?: (route: string) => unknown
}

export interface GuardTarget {
  route: string
  /** Same value as `route`, for guards that call it `path`. */
  path: string
  query: Record<string, string>
}

export interface Page extends Address {
  id: number
  /** Position in the stack, 0 for the first page; -1 for a tab page that is not the current tab. */
  depth: number
  /** Undefined if the guard has thrown or the page's code could not be loaded. The user then sees `<PageFailed>`. */
  component?: Component
  /** Why the page has no component. */
  error?: unknown
  shown: Ref<boolean>
  backPress: Set<() => unknown>
  /** The element in which the page scrolls. */
  scroller: Ref<HTMLElement | undefined>
  result?: unknown
  answer: Answer
}

/** `pages.ask` returns `promise`. `give` resolves it with the result of the opened page. */
interface Answer { promise: Promise<any>, give: (result: unknown) => void }

/** How a page is opened. A number is the page's depth in the stack: the history entry at that depth is reused. */
type Way = 'open' | 'replace' | 'relaunch' | 'tab' | number

interface PendingPage { way: Way, url?: string, page?: Promise<Page | undefined> }

/**
 * The stack of open pages, with one history entry for each.
 *
 * Every page change moves the browser history before it updates the pages, so that the browser's back key and the app's
 * own buttons work the same way.
 * 1. `load` runs the guard and fetches the page's code. Any later navigation cancels this.
 * 2. `showOnTop` moves the history, puts the page on top and closes the pages that it replaces.
 *
 * Pages below the top one stay mounted. After a reload they are created again when the user goes back to them.
 * Each history entry stores the `depth` of its page, and the URL of the page `below`, which `pages.below`
 * needs after a reload.
 */
export function createStack() {
  let options: PagesOptions
  let history: RouterHistory
  /** The mounted pages in order of creation, not of the stack: moving an element would reset its scroll position. */
  const mounted = shallowRef<Page[]>([])
  const top = shallowRef<Page>()
  /** The transition of the last page change: 'open' slides the new page in, 'back' slides the old one out. */
  const motion = ref<'open' | 'back'>()
  /** True when the next page takes longer than 150 ms: a progress bar appears. */
  const slow = ref(false)
  /** Close open overlays, such as dialogs. The back key calls the newest one; a page change calls all, with `true`. */
  const overlays = new Set<(hasPageGone?: boolean) => unknown>()

  let lastId = 0
  /** The page that is being loaded. Any later navigation cancels it. */
  const pending = shallowRef<PendingPage>()
  /**
   * Called on a history event that the app itself has caused. Undefined while the app does not move the history: events
   * then come from the user.
   */
  let onMoved: (() => void) | undefined
  /** Resolves when the last change of the history has ended: changes run one after the other. */
  let lastChange: Promise<unknown> = Promise.resolve()

  function enqueue<T>(step: () => Promise<T>): Promise<T> {
    const done = lastChange.then(step)
    lastChange = done.catch(() => {})
    return done
  }

  function clearPending() {
    pending.value = undefined
    slow.value = false
  }

  /** Opens a page when the app starts: the one that the browser's URL names, or the home page if the URL names none. */
  async function start(at: RouterHistory) {
    history = at
    history.listen(() => onMoved ? onMoved() : onUserMove())
    const first = parseUrl(history.location)
    await load(depthHere(), first.route in options.routes ? first : resolveAddress(options.home, first.query))
  }

  /** The depth of the current history entry. An entry made by a plain link or a typed address gets its depth here. */
  function depthHere(): number {
    if (history.state.depth === undefined)
      history.replace(history.location, top.value ? { depth: top.value.depth + 1, below: top.value.url } : { depth: 0 })
    return history.state.depth as number
  }

  /** Called when the user has gone back or forward in the browser, followed a plain link or typed an address. */
  async function onUserMove() {
    const page = top.value
    const depth = depthHere()
    if (page && depth < page.depth && preventsBack(page))
      return enqueue(() => moveTo(page.depth))
    await goToDepth(depth)
  }

  async function goToDepth(depth: number) {
    clearPending()
    const thisLoad: PendingPage = pending.value = { way: depth }
    const missing = await enqueue(async () => {
      await moveTo(depth)
      return showAgain(depth)
    })
    if (missing)
      await load(depth, missing)
    else if (pending.value === thisLoad)
      clearPending()
  }

  /** Shows the page at that depth again. If it is not mounted or the guard redirects, returns the address to load. */
  async function showAgain(depth: number): Promise<Address | undefined> {
    const page = mounted.value.find(page => page.depth === depth)
    if (!page)
      return parseUrl(history.location)
    const allowed = await guardOpen(page)
    if (allowed !== page)
      return allowed ?? void await moveTo(top.value!.depth)
    await showOnTop(page, depth)
  }

  /** Returns what the guard allows: the target or a redirect. Undefined if it blocks the change or there is no page. */
  async function runGuard(target: Address): Promise<Address | undefined> {
    if (!isPage(target))
      return undefined
    const { route, query } = target
    const answer = await options.guard?.({ route, path: route, query }) ?? true
    if (typeof answer === 'string')
      return runGuard(resolveAddress(answer, {}, route))
    return answer ? target : undefined
  }

  /** For a page that is still open: if the guard throws an error, the page stays allowed. */
  function guardOpen(page: Page): Promise<Address | undefined> {
    return runGuard(page).catch((error) => {
      logError(error)
      return page
    })
  }

  function isPage({ route }: Address) {
    if (route in options.routes)
      return true
    options.notFound?.(route)
    return false
  }

  async function go(way: Way | 'finish', to: string, query?: Query): Promise<Page | undefined> {
    const target = resolveAddress(to, query, top.value?.route)
    if (!isPage(target))
      return undefined
    return load(!top.value ? depthHere() : way === 'finish' ? wayToFinish(target) : way, target)
  }

  /** `pages.finish` shows a page where it is already open, or else in place of the form. */
  function wayToFinish({ route }: Address): Way {
    const older = mounted.value.find(page => page.route === route && page.depth >= 0)
    // After a reload, the page below the form is not mounted yet.
    return older ? older.depth : pageBelow()?.route === route ? top.value!.depth - 1 : 'replace'
  }

  function load(way: Way, target: Address): Promise<Page | undefined> {
    // The page is already being loaded, for example after a double tap: don't load it twice.
    if (pending.value?.page && pending.value.way === way && pending.value.url === target.url)
      return pending.value.page
    clearPending()
    const thisLoad: PendingPage = pending.value = { way, url: target.url }
    setTimeout(() => slow.value ||= pending.value === thisLoad, 150)
    thisLoad.page = prepare(way, target).then(page => enqueue(async () => {
      if (pending.value !== thisLoad)
        return undefined
      if (page)
        await showOnTop(page, way)
      else if (top.value)
        await moveTo(top.value.depth)
      if (pending.value === thisLoad)
        clearPending()
      return page
    }))
    return thisLoad.page
  }

  async function prepare(way: Way, target: Address): Promise<Page | undefined> {
    // Prefetch the page's code while the guard waits for a service.
    const prefetch = setTimeout(() => options.routes[target.route]?.().catch(() => {}), 0)
    try {
      const keptTab = way === 'tab'
        ? mounted.value.find(page => page.depth <= 0 && page.route === target.route)
        : undefined
      const allowed = await (keptTab ? guardOpen(keptTab) : runGuard(target)).finally(() => clearTimeout(prefetch))
      if (allowed === keptTab)
        return keptTab
      return allowed && createPage(allowed, (await options.routes[allowed.route]!()).default)
    }
    catch (error) {
      logError(error)
      return Object.assign(createPage(target), { error })
    }
  }

  function createPage({ route, query, url }: Address, component?: Component): Page {
    let give!: Answer['give']
    const promise = new Promise(resolve => give = resolve)
    return markRaw({
      id: ++lastId,
      depth: 0,
      route,
      query,
      url,
      component,
      shown: ref(true),
      backPress: new Set(),
      scroller: shallowRef(),
      answer: { promise, give },
    })
  }

  /** Puts the page on top, in the history and on the screen. */
  async function showOnTop(page: Page, way: Way) {
    const before = top.value
    const newDepth = way === 'open' ? before!.depth + 1 : way === 'replace' ? before!.depth : 0
    const depth = typeof way === 'number' ? way : newDepth
    if (way === 'open') {
      await moveTo(before!.depth)
      history.push(page.url, { depth, below: before!.url })
    }
    else {
      await moveTo(depth)
      if (history.location !== page.url || history.state.depth !== depth)
        history.replace(page.url, { depth, below: depth ? history.state.below : undefined })
    }

    if (way === 'tab') {
      for (const other of mounted.value) {
        if (other.depth === 0 && options.tabs?.includes(other.route))
          other.depth = -1
      }
    }
    else if (way === 'replace') {
      page.answer = before!.answer
    }
    const closed = mounted.value.filter(other => other !== page && other.depth >= (way === 'relaunch' ? -1 : depth))
    if (before && (typeof way === 'number' || way === 'open'))
      motion.value = depth > before.depth ? 'open' : 'back'
    else
      motion.value = undefined
    // Close the previous page's dialogs and loading masks. Messages that the user must read ignore this and stay open.
    if (page !== before)
      overlays.forEach(leave => leave(true))
    page.depth = depth
    top.value = page
    mounted.value = mounted.value
      .filter(other => !closed.includes(other) && other !== page)
      .concat(page)
      .sort((a, b) => a.id - b.id)
    if (before && !closed.includes(before) && before !== page)
      before.shown.value = false
    await nextTick()
    // Set `shown` only now: this page's `onShow` hooks may read what the closed pages have changed in `onUnmounted`.
    page.shown.value = true
    for (const { shown, answer, result } of closed) {
      // The code of a closed page may still be waiting for a reply. `shown` tells this code that the user has left.
      shown.value = false
      if (answer !== page.answer)
        answer.give(result)
    }
  }

  /** Moves the browser history to the entry of that depth. */
  async function moveTo(depth: number) {
    const steps = depth - depthHere()
    // Browsers limit the number of history entries. If the target has been dropped, go to the oldest one left.
    if (steps && !await move(steps) && steps < -1)
      await move(1 - window.history.length)
  }

  /** Moves the browser history by `steps`. Resolves to false if the browser has no such entry: it fires no event. */
  function move(steps: number) {
    return new Promise<boolean>((resolve) => {
      const timer = setTimeout(resolve, 500, false)
      onMoved = () => {
        clearTimeout(timer)
        resolve(true)
      }
      history.go(steps)
    }).finally(() => onMoved = undefined)
  }

  /** Calls the back key's handlers, the newest overlay's first and the page's last, until one returns true to stay. */
  function preventsBack(page: Page) {
    return [...page.backPress, ...overlays].reverse().some(keep => keep() === true)
  }

  async function back(steps = 1) {
    const page = top.value
    if (!page)
      return
    if (page.depth) {
      await goToDepth(Math.max(0, page.depth - steps))
    }
    else if (page.route !== resolveAddress(options.home).route) {
      await tab(options.home)
    }
  }

  /** The page below the top one. After a reload, that page is not mounted yet, and its URL comes from the history. */
  function pageBelow(): Address | undefined {
    const depth = top.value?.depth ?? 0
    return depth
      ? mounted.value.find(page => page.depth === depth - 1) ?? parseUrl(String(history.state.below))
      : undefined
  }

  /**
   * The URLs of the page below the top one and of the top page, for `reopen`. Leaves out the top page if it has
   * parameters that its URL leaves out (`privateKeys`), because it may need them.
   */
  function topUrls(): string[] {
    const page = top.value
    const isWhole = page && Object.keys(page.query).length === Object.keys(parseUrl(page.url).query).length
    return [pageBelow(), isWhole ? page : undefined].flatMap(open => open?.url ?? [])
  }

  /**
   * Opens the last of these pages above the top one. As after a reload, the others are mounted only when the user
   * goes back to them.
   */
  async function reopen(urls: string[]) {
    const missing = urls.filter(url => url !== top.value!.url)
    for (const url of missing)
      history.push(url, { depth: depthHere() + 1, below: history.location })
    if (missing.length)
      await load(depthHere(), parseUrl(history.location))
  }

  async function tab(to: string) {
    return !!await go(options.tabs?.includes(resolveAddress(to).route) ? 'tab' : 'relaunch', to)
  }

  /** Prepares a restart: goes back to the first history entry and makes it the home page. Ignores later navigation. */
  async function end() {
    clearPending()
    lastChange = new Promise(() => {})
    await moveTo(0)
    const home = resolveAddress(options.home).url
    history.replace(home, { depth: 0 })
    // A new entry deletes those after it. Otherwise the next user could open the pages of the previous one with the
    // browser's forward key.
    history.push(home, { depth: 0 })
  }

  return {
    mounted,
    top,
    motion,
    pending,
    slow,
    overlays,
    configure(settings: PagesOptions) {
      options = settings
    },
    start,
    topUrls,
    reopen,
    end,
    failedAgain: async (error: unknown) => options.failedAgain?.(error),
    /**
     * Handles the back key: goes back, unless an overlay or the page prevents it. On the first page, calls `leave` if
     * it is given, instead of opening the home page.
     */
    async pressBack(leave?: () => unknown) {
      const page = top.value
      if (!page || preventsBack(page))
        return
      await (leave && !page.depth ? leave() : back())
    },
    pages: {
      /** Opens a page on top. Resolves to false if it does not exist, or the guard or a later navigation stops it. */
      open: async (to: string, query?: Query) => !!await go('open', to, query),
      /** Opens a page and waits for the result that it passes to `close`; undefined if the user goes back. */
      ask: async <T>(to: string, query?: Query): Promise<T | undefined> =>
        (await go('open', to, query))?.answer.promise,
      replace: async (to: string, query?: Query) => !!await go('replace', to, query),
      /**
       * Opens the page that follows a submitted form, and removes the form from the history. If a page of the same
       * route is already open further down, the new page replaces it and all pages above it.
       */
      finish: async (to: string, query?: Query) => !!await go('finish', to, query),
      /** Closes every page and opens this one. */
      relaunch: async (to: string, query?: Query) => !!await go('relaunch', to, query),
      /** Shows a tab page and closes the pages above it. Opens any other page by `relaunch`. */
      tab,
      /** Closes the top page, or as many pages as the argument says. On the first page, opens the home page instead. */
      back,
      /** Closes the page and returns the result to the page that has opened it by `ask`. */
      async close(result?: unknown) {
        if (top.value)
          top.value.result = result
        await back()
      },
      /** Changes the query of the top page's URL, so that the values survive a reload. */
      keep(query: Query) {
        const page = top.value!
        Object.assign(page, resolveAddress(page.route, { ...page.query, ...query }))
        history.replace(page.url, history.state)
      },
      get current(): Pick<Page, 'route' | 'query'> | undefined {
        return top.value
      },
      /** The route and query of the page below the top one. */
      get below(): Pick<Page, 'route' | 'query'> | undefined {
        return pageBelow()
      },
    },
  }
}
