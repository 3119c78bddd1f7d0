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
  /** Routes of the tab pages, which stay alive beside each other. */
  tabs?: string[]
  /** Asked before every page change: true lets it go on, a route leads there instead, false stops it. */
  guard?: (to: GuardTarget) => Promise<true | string | false>
  /** Called when a route names no page; without it the user is told that the feature is to come. */
  notFound?: (route: string) => unknown
}

export interface GuardTarget {
  route: string
  /** The same as `route`. */
  path: string
  query: Record<string, string>
}

export interface Page extends Address {
  id: number
  /** Its place in the stack, 0 for the first page; -1 for a tab page that waits beside it. */
  depth: number
  /** Absent when the page could not be loaded. */
  component?: Component
  shown: Ref<boolean>
  backPress: Set<() => unknown>
  /** The element in which the page scrolls. */
  scroller: Ref<HTMLElement | undefined>
  result?: unknown
  answer: Answer
}

interface Answer { promise: Promise<any>, give: (result: unknown) => void }

/** How a page comes: a number is the depth of the history entry for which it is built anew. */
type Way = 'open' | 'replace' | 'relaunch' | 'tab' | number

interface Coming { way: Way, url?: string, page?: Promise<Page | undefined> }

/**
 * The stack of pages, with one entry of the history for each.
 * The history moves first and the pages follow, so that the browser's back key and the app's take the same road.
 */
export function createStack() {
  let options: PagesOptions
  let history: RouterHistory
  /** In the order in which they were made, so that no element ever moves and loses its scroll position. */
  const living = shallowRef<Page[]>([])
  const top = shallowRef<Page>()
  /** How the last change moves over the screen. */
  const motion = ref<'open' | 'back'>()
  const slow = ref(false)
  /** How each thing that lies over the pages, a dialog for one, is closed: by the back key, or because its page goes. */
  const overlays = new Set<(hasPageGone?: boolean) => unknown>()

  let made = 0
  /** The page that is on its way. Any later change takes its place: then it no longer comes. */
  const coming = shallowRef<Coming>()
  let moved: (() => void) | undefined
  let last: Promise<unknown> = Promise.resolve()

  function inOrder<T>(step: () => Promise<T>): Promise<T> {
    const done = last.then(step)
    last = done.catch(() => {})
    return done
  }

  function awaitNone() {
    coming.value = undefined
    slow.value = false
  }

  /** Opens the page that the address names: the one on top before a reload, or the home page. */
  async function start(at: RouterHistory) {
    history = at
    history.listen(() => moved ? moved() : follow())
    const first = parseUrl(history.location)
    await load(depthHere(), first.route in options.routes ? first : resolveAddress(options.home, first.query))
  }

  /** The depth of the entry at which the history stands. One that a plain link or a typed address made has none yet. */
  function depthHere(): number {
    if (history.state.depth === undefined)
      history.replace(history.location, top.value ? { depth: top.value.depth + 1, below: top.value.url } : { depth: 0 })
    return history.state.depth as number
  }

  /** The user has moved in the history. */
  async function follow() {
    const page = top.value
    const depth = depthHere()
    if (page && depth < page.depth && isKept(page))
      return inOrder(() => reach(page.depth))
    await arrive(depth)
  }

  async function arrive(depth: number) {
    awaitNone()
    const own: Coming = coming.value = { way: depth }
    const missing = await inOrder(async () => {
      await reach(depth)
      return comeBack(depth)
    })
    if (missing)
      await load(depth, missing)
    else if (coming.value === own)
      awaitNone()
  }

  /** Shows the living page at that depth again; answers the address to load when there is none. */
  async function comeBack(depth: number): Promise<Address | undefined> {
    const page = living.value.find(page => page.depth === depth)
    if (!page)
      return parseUrl(history.location)
    const admitted = await admit(page).catch(logError)
    if (admitted !== page)
      return admitted ?? void await reach(top.value!.depth)
    await put(page, depth)
  }

  /** The target itself, or where the guard leads instead; undefined when it stops the change. */
  async function admit(target: Address): Promise<Address | undefined> {
    if (!isPage(target))
      return undefined
    const { route, query } = target
    const answer = await options.guard?.({ route, path: route, query }) ?? true
    if (typeof answer === 'string')
      return admit(resolveAddress(answer, {}, route))
    return answer ? target : undefined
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
    const older = way === 'finish' && living.value.find(page => page.route === target.route && page.depth >= 0)
    return load(!top.value ? depthHere() : older ? older.depth : way === 'finish' ? 'replace' : way, target)
  }

  function load(way: Way, target: Address): Promise<Page | undefined> {
    // The second tap of two.
    if (coming.value?.page && coming.value.way === way && coming.value.url === target.url)
      return coming.value.page
    awaitNone()
    const own: Coming = coming.value = { way, url: target.url }
    setTimeout(() => slow.value ||= coming.value === own, 150)
    own.page = prepare(way, target).then(page => inOrder(async () => {
      if (coming.value !== own)
        return undefined
      if (page)
        await put(page, way)
      else if (top.value)
        await reach(top.value.depth)
      if (coming.value === own)
        awaitNone()
      return page
    }))
    return own.page
  }

  async function prepare(way: Way, target: Address): Promise<Page | undefined> {
    // A guard that has to ask a service leaves time to fetch the page meanwhile.
    const ahead = setTimeout(() => options.routes[target.route]?.().catch(() => {}), 0)
    try {
      const admitted = await admit(target).finally(() => clearTimeout(ahead))
      if (!admitted)
        return undefined
      const waiting = way === 'tab' && living.value.find(page => page.depth <= 0 && page.route === admitted.route)
      return waiting || make(admitted, (await options.routes[admitted.route]!()).default)
    }
    catch (error) {
      logError(error)
      return make(target)
    }
  }

  function make({ route, query, url }: Address, component?: Component): Page {
    let give!: Answer['give']
    const promise = new Promise(resolve => give = resolve)
    return markRaw({
      id: ++made,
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

  /** Makes the page the top one, in the history and on the screen. */
  async function put(page: Page, way: Way) {
    const before = top.value
    const depth = typeof way === 'number' ? way : way === 'open' ? before!.depth + 1 : way === 'replace' ? before!.depth : 0
    if (way === 'open') {
      await reach(before!.depth)
      history.push(page.url, { depth, below: before!.url })
    }
    else {
      await reach(depth)
      if (history.location !== page.url || history.state.depth !== depth)
        history.replace(page.url, { depth, below: depth ? history.state.below : undefined })
    }

    if (way === 'tab') {
      for (const other of living.value) {
        if (other.depth === 0 && options.tabs?.includes(other.route))
          other.depth = -1
      }
    }
    else if (way === 'replace') {
      page.answer = before!.answer
    }
    const closed = living.value.filter(other => other !== page && other.depth >= (way === 'relaunch' ? -1 : depth))
    if (before && (typeof way === 'number' || way === 'open'))
      motion.value = depth > before.depth ? 'open' : 'back'
    else
      motion.value = undefined
    // A question, a choice or a mask over a page goes with it.
    if (page !== before)
      overlays.forEach(leave => leave(true))
    page.depth = depth
    top.value = page
    living.value = living.value.filter(other => !closed.includes(other) && other !== page).concat(page).sort((a, b) => a.id - b.id)
    if (before && !closed.includes(before) && before !== page)
      before.shown.value = false
    await nextTick()
    // Closed pages have ended before the one below them is shown again.
    page.shown.value = true
    for (const { shown, answer, result } of closed) {
      // Their watchers are gone; what they still wait for learns that the user has left.
      shown.value = false
      if (answer !== page.answer)
        answer.give(result)
    }
  }

  /** Moves the history to the entry of that depth. */
  async function reach(depth: number) {
    const steps = depth - depthHere()
    // Browsers forget the oldest of many entries: then the oldest that is left takes the place.
    if (steps && !await move(steps) && steps < -1)
      await move(1 - window.history.length)
  }

  /** False when the browser has no such entry: then it tells nothing. */
  function move(steps: number) {
    return new Promise<boolean>((resolve) => {
      const timer = setTimeout(resolve, 500, false)
      moved = () => {
        clearTimeout(timer)
        resolve(true)
      }
      history.go(steps)
    }).finally(() => moved = undefined)
  }

  /** What came last, an open sheet for one, is asked first. */
  function isKept(page: Page) {
    return [...page.backPress, ...overlays].reverse().some(keep => keep() === true)
  }

  async function back(steps = 1) {
    const page = top.value
    if (!page)
      return
    if (page.depth) {
      await arrive(Math.max(0, page.depth - steps))
    }
    else if (page.route !== resolveAddress(options.home).route) {
      await tab(options.home)
    }
  }

  async function tab(to: string) {
    return !!await go(options.tabs?.includes(resolveAddress(to).route) ? 'tab' : 'relaunch', to)
  }

  /** Leaves one entry in the history, for the home page. No page comes any more. */
  async function end() {
    awaitNone()
    last = new Promise(() => {})
    await reach(0)
    history.replace(resolveAddress(options.home).url, { depth: 0 })
  }

  return {
    living,
    top,
    motion,
    coming,
    slow,
    overlays,
    configure(settings: PagesOptions) {
      options = settings
    },
    start,
    end,
    /** The user's own back: the page may keep itself. `leave` takes the place of the way home from the first page. */
    async pressBack(leave?: () => unknown) {
      const page = top.value
      if (!page || isKept(page))
        return
      await (leave && !page.depth ? leave() : back())
    },
    pages: {
      /** Opens a page on top. False when the route names no page or the guard stopped it. */
      open: async (to: string, query?: Query) => !!await go('open', to, query),
      /** Opens a page and waits for its result; undefined when it just closes. */
      ask: async <T>(to: string, query?: Query): Promise<T | undefined> => (await go('open', to, query))?.answer.promise,
      /** Replaces the top page. */
      replace: async (to: string, query?: Query) => !!await go('replace', to, query),
      /** Leads on from what has been sent, so that going back does not offer it again: the page takes its place, or that of an older copy further down. */
      finish: async (to: string, query?: Query) => !!await go('finish', to, query),
      /** Closes every page and opens this one. */
      relaunch: async (to: string, query?: Query) => !!await go('relaunch', to, query),
      /** Shows a tab page and closes the pages above; a route that is no tab is relaunched. */
      tab,
      /** Closes that many pages; on the first page it leads to the home route. */
      back,
      /** Closes the page and hands the result to the one that asked. */
      async close(result?: unknown) {
        if (top.value)
          top.value.result = result
        await back()
      },
      /** Puts changed values into the address of the top page: a reload finds them. */
      keep(query: Query) {
        const page = top.value!
        Object.assign(page, resolveAddress(page.route, { ...page.query, ...query }))
        history.replace(page.url, history.state)
      },
      get current(): Pick<Page, 'route' | 'query'> | undefined {
        return top.value
      },
      /** The page under the top one, also when it is yet to be built anew after a reload. */
      get below(): Pick<Page, 'route' | 'query'> | undefined {
        const depth = top.value?.depth ?? 0
        return depth ? living.value.find(page => page.depth === depth - 1) ?? parseUrl(String(history.state.below)) : undefined
      },
    },
  }
}
