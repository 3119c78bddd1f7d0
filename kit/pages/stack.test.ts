/*
 * Runs the page stack against vue-router's in-memory history, so that neither a browser nor a
 * rendered component is needed. `start` gives a test its own stack, and a history of its own
 * unless one is passed in. The tests then change pages through `pages`, or through `press` as the
 * user's browser keys would, and compare the open URLs with the history entry. Calls are awaited
 * one by one, except where a test is about changes that overlap or about a result that comes
 * later.
 */
import type { RouterHistory } from 'vue-router'
import type { PagesOptions } from './stack'
import { expect, it, vi } from 'vitest'
import { createMemoryHistory } from 'vue-router'
import { createStack } from './stack'

/**
 * Nothing is rendered here, so an empty object will do as the component; the stack only stores it.
 */
const page = async () => ({ default: {} })

/**
 * Passing the history of an earlier stack imitates a reload: the entries keep their URLs and
 * states, but no page is mounted. `options.routes` is spread inside `routes`, so a test adds to
 * the default pages instead of replacing them.
 */
async function start(options: Partial<PagesOptions> = {}, history = createMemoryHistory()) {
  const stack = createStack()
  stack.configure({
    home: '/home',
    tabs: ['/home', '/mine'],
    ...options,
    routes: { '/home': page, '/mine': page, '/a': page, '/b': page, '/c': page, ...options.routes },
  })
  await stack.start(history)
  return {
    ...stack,
    history,
    /** The URLs of the open pages, from the first to the top one: "/home /a?id=1". */
    get urls() {
      // A tab page in the background has depth -1 and is left out. `mounted` is in order of
      // creation, hence the sort; `filter` has made a copy, so the stack's own array keeps its
      // order.
      return stack.mounted.value.filter(page => page.depth >= 0).sort((a, b) => a.depth - b.depth).map(page => page.url).join(' ')
    },
  }
}

/** Presses the browser's back (-1) or forward (1) key. */
async function press(history: RouterHistory, steps: number) {
  // `go` returns before the stack has reacted. The timer fires only after the chain of promises
  // that the history event has started, so the guard and the page change are done by then.
  history.go(steps)
  await new Promise(resolve => setTimeout(resolve))
}

// Each step starts from the result of the one before, so their order matters. `tab('b')` acts as
// `relaunch`, because `/b` is not among the tabs. The first `back` after it opens the home page,
// the second finds nothing left to do.
it('opens, replaces and closes pages, and keeps the browser history in step', async () => {
  const stack = await start()
  const { pages, history } = stack
  const steps: [() => Promise<unknown>, string][] = [
    [() => pages.open('a', { id: 1 }), '/home /a?id=1'],
    [() => pages.open('a', { id: 1 }), '/home /a?id=1 /a?id=1'],
    [() => pages.replace('b'), '/home /a?id=1 /b'],
    [() => pages.back(), '/home /a?id=1'],
    [() => pages.open('c'), '/home /a?id=1 /c'],
    [() => pages.back(2), '/home'],
    [() => pages.open('c'), '/home /c'],
    [() => press(history, -1), '/home'],
    [() => press(history, 1), '/home /c'],
    [() => pages.tab('mine'), '/mine'],
    [() => pages.open('c'), '/mine /c'],
    [() => pages.relaunch('a'), '/a'],
    [() => pages.tab('b'), '/b'],
    [() => pages.back(), '/home'],
    [() => pages.back(), '/home'],
  ]
  for (const [change, urls] of steps) {
    await change()
    expect(stack.urls).toBe(urls)
    expect(history.location).toBe(urls.split(' ').pop())
    expect(history.state.depth).toBe(urls.split(' ').length - 1)
  }
})

// `toBe` compares the page objects themselves: a page that had been created again would have the
// same URL but fail. `relaunch` also closes tab pages in the background, so its home page is a new
// object.
it('keeps a page mounted while another page covers it or another tab is open', async () => {
  const { pages, top } = await start()
  const home = top.value!
  await pages.open('a')
  expect(home.shown.value).toBe(false)
  const left = top.value!
  await pages.back()
  expect(top.value).toBe(home)
  expect(home.shown.value).toBe(true)
  expect(left.shown.value).toBe(false)

  await pages.tab('mine')
  const mine = top.value!
  await pages.open('a')
  await pages.tab('home')
  expect(top.value).toBe(home)
  await pages.tab('mine')
  expect(top.value).toBe(mine)

  await pages.relaunch('home')
  expect(top.value).not.toBe(home)
})

it('loads one page at a time: a double tap opens it once, and opening another page cancels it', async () => {
  let arrive: ((page: { default: object }) => void) | undefined
  const slow = () => new Promise<{ default: object }>(resolve => arrive = resolve)
  const stack = await start({ routes: { '/slow': slow } })
  const taps = [stack.pages.open('slow'), stack.pages.open('slow')]
  // `arrive` is undefined until the stack calls the loader. Calling it then throws, which makes
  // `waitFor` try again.
  await vi.waitFor(() => arrive!({ default: {} }))
  expect(await Promise.all(taps)).toEqual([true, true])
  expect(stack.urls).toBe('/home /slow')

  const left = stack.pages.open('slow')
  expect(await stack.pages.open('a')).toBe(true)
  // The code of `/slow` arrives when `/a` is already open. Its load is no longer the pending one,
  // so it resolves to false and leaves the stack alone.
  arrive!({ default: {} })
  expect(await left).toBe(false)
  expect(stack.urls).toBe('/home /slow /a')
})

it('opens a page that is requested while another page is still closing', async () => {
  const stack = await start()
  await stack.pages.open('a')
  await stack.pages.open('b')
  // `back` enters the queue first. The depth of `/c` is worked out only when its turn comes: `/a`
  // is then on top at depth 1, so `/c` gets 2 and not 3.
  await Promise.all([stack.pages.back(), stack.pages.open('c')])
  expect(stack.urls).toBe('/home /a /c')
})

it('`ask` returns the result of the opened page or of its replacement, and undefined if the user goes back', async () => {
  const { pages, history } = await start()
  // Not awaited here: the promise resolves only when the page closes, so waiting would block the
  // test.
  const asked = pages.ask('a')
  await vi.waitFor(() => expect(pages.current?.route).toBe('/a'))
  // `/b` takes over the answer of `/a`. Closing `/a` therefore resolves nothing, and the result
  // given to `close` reaches the first caller.
  await pages.replace('b')
  await pages.close('chosen')
  expect(await asked).toBe('chosen')

  const left = pages.ask('a')
  await vi.waitFor(() => expect(pages.current?.route).toBe('/a'))
  await press(history, -1)
  expect(await left).toBeUndefined()
})

it('runs the guard for every page, also for the first one and when going back', async () => {
  let signedIn = false
  // `/c` is blocked even for a signed-in user. A redirect passes through the guard again, so `/a`
  // has to be allowed while signed out, or the redirects would never end.
  const guard = vi.fn(async ({ route }) => route === '/c' ? false : signedIn || route === '/a' || './a?from=guard')
  const stack = await start({ guard })
  expect(stack.urls).toBe('/a?from=guard')

  signedIn = true
  await stack.pages.relaunch('home')
  await stack.pages.open('b')
  expect(await stack.pages.open('c')).toBe(false)
  expect(stack.urls).toBe('/home /b')

  signedIn = false
  // The history is already at the home entry when the guard redirects. `/a` is loaded into that
  // entry at depth 0, which closes both the home page and `/b`.
  await press(stack.history, -1)
  expect(stack.urls).toBe('/a?from=guard')
})

it('still lets the user return to an open page or tab if the guard throws an error', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  let isDown = false
  const stack = await start({ guard: async () => {
    if (isDown)
      throw new Error('the permissions cannot be loaded')
    return true
  } })
  const home = stack.top.value
  // Only now, so that the home page has opened normally. A new page then opens with the error,
  // while a page that is still mounted stays allowed when the guard throws.
  isDown = true
  for (const open of [() => stack.pages.open('a'), () => stack.pages.tab('mine')]) {
    await open()
    expect(stack.top.value!.error).toBeInstanceOf(Error)
    await stack.pages.back()
    expect(stack.top.value).toBe(home)
  }
})

it('reports an unknown route and stays on the page', async () => {
  const notFound = vi.fn()
  const stack = await start({ notFound })
  expect(await stack.pages.open('/')).toBe(false)
  expect(await stack.pages.ask('nowhere')).toBeUndefined()
  // The second route was asked for as `nowhere`: the handler receives the resolved route, once for
  // each attempt.
  expect(notFound.mock.calls).toEqual([['/'], ['/nowhere']])
  expect(stack.urls).toBe('/home')
})

it('lets a page block the back key, but not `pages.back()`', async () => {
  const stack = await start()
  await stack.pages.open('a')
  stack.top.value!.backPress.add(() => true)
  // The browser has already moved when the page objects, so the stack has to move the history
  // forward again. That is why the location is checked too, not just the open pages.
  await press(stack.history, -1)
  await stack.pressBack()
  expect(stack.urls).toBe('/home /a')
  expect(stack.history.location).toBe('/a')
  await stack.pages.back()
  expect(stack.urls).toBe('/home')
})

it('going back closes an open overlay instead of the page, and opening another page closes the overlay too', async () => {
  const stack = await start()
  // `delete` returns true when it has removed the entry, and true is what tells the back key to
  // stay on the page.
  const close = vi.fn(() => stack.overlays.delete(close))
  await stack.pages.open('a')
  stack.overlays.add(close)
  await press(stack.history, -1)
  expect([stack.urls, close.mock.calls.length]).toEqual(['/home /a', 1])

  stack.overlays.add(close)
  await stack.pages.open('b')
  expect(close).toHaveBeenCalledTimes(2)
})

it('`finish` replaces the form with the new page. If a page of the same route is already open, the new page replaces it and all pages above it', async () => {
  const stack = await start()
  await stack.pages.open('a', { id: 1 })
  const older = stack.top.value
  await stack.pages.open('b')
  await stack.pages.open('c')
  // `/a` is open at depth 1, so that entry is reused with the new URL, and the old `/a`, `/b` and
  // `/c` all close.
  await stack.pages.finish('a', { id: 2 })
  expect([stack.urls, stack.top.value === older]).toEqual(['/home /a?id=2', false])
  await stack.pages.open('b')
  await stack.pages.finish('c')
  expect(stack.urls).toBe('/home /a?id=2 /c')

  stack.pages.keep({ state: 1 })
  // Only `/c` is mounted now, at depth 2. `finish` recognises `/a` by the URL below that the
  // history entry stores, and so goes to depth 1 instead of replacing the form.
  const reloaded = await start({}, stack.history)
  expect(reloaded.pages.current).toMatchObject({ route: '/c', query: { state: '1' } })
  await reloaded.pages.finish('a')
  expect([reloaded.pages.current!.route, reloaded.history.state.depth]).toEqual(['/a', 1])
})

it('restores the top page after a reload, and the page below when the user goes back', async () => {
  const { pages, history } = await start()
  await pages.open('a', { name: '王' })
  await pages.open('b')

  const reloaded = await start({}, history)
  // `/b` is still at depth 2, but it is the only page mounted; the others are created from their
  // history entries on the way back.
  expect(reloaded.urls).toBe('/b')
  expect(reloaded.pages.below).toMatchObject({ route: '/a', query: { name: '王' } })
  await reloaded.pages.back()
  expect(reloaded.pages.current).toMatchObject({ route: '/a', query: { name: '王' } })
  await reloaded.pages.back()
  expect(reloaded.urls).toBe('/home')
})

it('opens a page without its component if the code cannot be loaded, and loads the code on retry', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Only the first call fails. Without a guard to wait for, the prefetch is cancelled before it
  // runs, so this failure reaches the page itself and the retry gets the code.
  const routes = { '/offline': vi.fn(page).mockRejectedValueOnce(new Error('offline')) }
  const stack = await start({ routes })
  await stack.pages.open('offline')
  expect(stack.top.value).toMatchObject({ route: '/offline', component: undefined })
  await stack.pages.replace('offline')
  expect(stack.top.value!.component).toBeDefined()
  expect(stack.urls).toBe('/home /offline')
})

it('reopens a page above the home page after a restart, with the page from which the user had opened it, or only that one if the top page has private parameters', async () => {
  const before = await start()
  await before.pages.open('b')
  await before.pages.open('a')
  await before.pages.open('c', { id: 1 })

  // The page can be restored a second time, although the page below it has not been mounted again.
  for (let urls = before.topUrls(), times = 0; times < 2; times++) {
    const restarted = await start()
    await restarted.reopen(urls)
    // `/c` is at depth 2, but `/a` at depth 1 is only a history entry so far, so `urls` skips it
    // while `below` finds it.
    expect([restarted.urls, restarted.pages.below?.route]).toEqual(['/home /c?id=1', '/a'])
    urls = restarted.topUrls()
    for (const page of ['/a', '/home']) {
      await restarted.pages.back()
      expect(restarted.pages.current!.route).toBe(page)
    }
    // The home page itself is not opened twice.
    await restarted.reopen(restarted.topUrls())
    // Had the home page been pushed again, the depth would be 1.
    expect(restarted.history.state.depth).toBe(0)
  }

  await before.pages.open('a', { idCard: '1' })
  // `idCard` is in the page's query but not in its URL, so the top page is left out and just the
  // page below it remains.
  expect(before.topUrls()).toEqual(['/c?id=1'])
})
