import type { App, Component } from 'vue'
import type { Page } from '../pages/stack'
import type { Loaded } from './use-loaded'
import { afterAll, beforeAll, expect, inject, it, vi } from 'vitest'
import { createApp, h, nextTick, reactive, ref, shallowRef } from 'vue'
import Form from '../components/Form.vue'
import FormDialog from '../components/FormDialog.vue'
import { layerKey, pageKey } from '../pages/page-hooks'
import { stack } from '../pages/pages'
import { createOnce, restoreSubmissions } from './create-once'
import { mayHaveArrived, resendIfLost } from './replies'
import { useEdited, useLoaded } from './use-loaded'
import { useWrite } from './use-write'

/* eslint-disable ts/no-use-before-define -- the class `Life`, its pages and the mocked modules refer to each other. */

/*
 * A simulated user on a weak connection. In each run (a "life") the user taps, types, goes back, opens pages, restarts the app and
 * puts the phone away at random. The pages are small and made of the kit's parts. Calls get lost, refused or hang for a minute,
 * searches miss records, and a colleague changes the same data. `fault` reports what no user would want: something stored twice
 * without asking the user, a typed text that is gone, a tap without any effect.
 *
 * Every life has a seed, so a fault can be repeated: `SEED=123 LIVES=1 npx vitest run kit/data/simulated-user`
 * prints all steps up to the first fault.
 */
const lives = Number(process.env.LIVES ?? 3000)
const firstSeed = Number(process.env.SEED ?? 1)

vi.mock('../log')
vi.mock('../pages/pages', async () => {
  const { shallowRef, watch } = await import('vue')
  const top = shallowRef<Page>()
  function noteLeaving() {
    let isLeft = false
    watch(top, () => isLeft = true, { once: true, flush: 'sync' })
    return () => isLeft
  }
  return { stack: { top }, noteLeaving, pages: { back: async () => life.goBack() } }
})
vi.mock('../messages/choose-one', () => ({ chooseOne: async (choices: { name: string }[]) => life.chooses(choices) }))
vi.mock('../messages/feedback', () => {
  const say = async (text: string) => void life.say(text)
  return {
    toast: say,
    sayBusy: () => say('正在提交，请稍候'),
    alert: say,
    toastError: (error: Error | string) => say(typeof error === 'string' ? error : error.message),
    messageOf: (error: Error) => error.message,
    hideToast() {},
    loading: () => () => {},
    confirm: ({ message }: { message: string }) => life.isAsked(message),
  }
})

interface Lease { id: string, state: 'new' | 'agreed' | 'refused', version: number }
interface Person { name: string, phone: string, hidden: string, version: number }
interface House { id: string, name: string, area: string, more: object }
interface Post { id: string, title: string, created: number }
/** What the user has answered in the confirmation dialogs for one post, since they tapped 发布 (publish). */
interface Consent {
  /** A dialog said that an earlier post is stored, or may be. The user chose to send this post anyway. */
  isSent?: boolean
  /** The time at which that dialog was shown. Set only if the dialog said that the earlier post may (可能) be stored, not that it is. */
  doubtAt?: number
  choice?: string
}
interface Opened {
  page: Page
  app: App
  body: HTMLElement
  name: string
  typed: Map<string, string>
  added: Set<string>
  /** The form has been stored, and the page is about to close. */
  isDone?: boolean
  /** The app loads the data again before each write (`shared`), and may then show what a colleague has changed. */
  isShared?: boolean
  /** The person was already deleted when the page last loaded them. */
  isPersonGone?: boolean
  /** The id of the stored post that the user is changing with this form, until the change has succeeded. */
  changed?: string
  /** The title of the last post sent from this page, until its reply arrives. */
  unanswered?: string
  /** `saidAt`: when the user last tapped a button or answered a dialog on this page. `answeredAt`: when they last answered a dialog. */
  saidAt: number
  answeredAt: number
  sent: Map<string, string>
  /** `before`: the value of each field before the user typed into it. `undone`: the fields in which the user has typed the old value again. */
  before: Map<string, string>
  undone: Set<string>
}

const moves = { 同意: ['new', 'agreed'], 拒绝: ['new', 'refused'], 撤回: ['agreed', 'new'], 重来: ['refused', 'new'] } as const
type Move = keyof typeof moves

let life: Life

class Life {
  steps: string[] = []
  faults: string[] = []
  isConnectionGood = false
  /** The connection is broken until this time. */
  deadUntil = 0
  opened: Opened[] = []
  told = 0
  thinksUntil = 0
  lastText = ''
  /** When the app last told the user to check what has changed. */
  changedAt = 0
  /** Answers the topmost confirmation dialog. Undefined while none is open. */
  answer?: (isYes: boolean) => void
  leases: Lease[] = [1, 2, 3].map(id => ({ id: `l${id}`, state: 'new', version: 1 }))
  person: Person = { name: 'n', phone: 'p', hidden: 'no', version: 1 }
  /** A colleague has deleted the person. The service then replies with an empty record, and accepts changes without storing them. */
  isPersonDeleted = false
  posts: Post[]
  /** How many posts with each title the user knows to be stored. */
  posted: Map<string, number>
  /** One entry for each post that is about to be sent. There can be several, as two confirmation dialogs may be open at the same time. */
  consent = new Set<Consent>()
  lastTitle = ''
  /**
   * When the app last requested the existing posts, just before sending a new post (only with `undated`). If the user leaves the page
   * within the next 0.2 s, the post is still sent: that is no fault.
   */
  listedAt = 0
  /** The titles of posts that may be stored without the user knowing, and when each was last sent. */
  unanswered = new Map<string, number>()
  /** `underWay`: the titles of the posts that are being sent. `sent`: the titles of all posts that were ever sent. */
  underWay: string[] = []
  sent: string[] = []
  /** The titles in `unanswered` about which the user has answered a question: the app need not ask again. */
  toldOf = new Set<string>()
  /**
   * Whether a post was ever left without a reply. From then on, the app may search for that post before it sends the next one,
   * which takes time. Until then, it must not delay a post by more than 0.2 s.
   */
  everLost = false
  /**
   * `found`: titles for which a search has found a stored post that the user does not know of. `missing`: titles for which a search since
   * the last tap has found nothing.
   */
  found = new Set<string>()
  missing = new Set<string>()
  /** For each title: when the reply to its post arrived. */
  answered = new Map<string, number>()
  /**
   * `isFinal`: posts cannot be changed later. `undated`: the list of posts does not tell when each was added. `inDialog`: the user can
   * enter the next post while one is being sent, as in a dialog that can be closed and opened again.
   */
  isFinal: boolean
  undated: boolean
  inDialog: boolean
  /** In some lives the user opens almost only the posting page. */
  isPosting: boolean
  /** The last tapped button, if its write has failed: the user often taps it again. */
  tapped?: HTMLElement
  /**
   * `foreign`: the values that a colleague has entered. `replaced`: the old values that the colleague has overwritten, which a page may
   * still show.
   */
  foreign = new Set<string>()
  replaced = new Set<string>()
  /**
   * Names of houses that were changed by a colleague, or by a page that had not added them. After a lost reply, the page that has added
   * such a house does not recognise the changed house as its own and may add it again. So the check for duplicates ignores these names.
   */
  changedElsewhere = new Set<string>()
  houses: House[] = [{ id: 'h1', name: 'h1', area: '1', more: {} }, { id: 'h2', name: 'h2', area: '2', more: {} }]
  /** All changes of leases. `by`: the page that made the change, or undefined if the reply was lost. */
  changes: { record: string, by?: Page | 'colleague' }[] = []
  /** The pages whose last write was stored although its reply was lost, until the user is told that it may have succeeded. */
  inDoubt = new Set<Page>()
  everStored = new Set<string>()
  written = 0
  /** `made`: a counter that makes every typed text different. `first`: where it starts. */
  first = 0
  made = 0

  constructor(private seed: number) {
    this.made = this.first = seed * 1000
    this.posts = [{ id: 'p0', title: `old${seed}`, created: 0 }]
    this.posted = new Map([[`old${seed}`, 1]])
    this.isFinal = this.random() < 0.5
    this.undated = this.random() < 0.5
    this.inDialog = this.random() < 0.3
    this.isPosting = this.random() < 0.3
  }

  random() {
    this.seed = (this.seed + 0x6D2B79F5) | 0
    let t = Math.imul(this.seed ^ this.seed >>> 15, 1 | this.seed)
    t = t + Math.imul(t ^ t >>> 7, 61 | t) ^ t
    return ((t ^ t >>> 14) >>> 0) / 2 ** 32
  }

  pick = <T>(from: T[]) => from[Math.floor(this.random() * from.length)]!
  note = (step: string) => this.steps.push(`${((Date.now() - start) / 1000).toFixed(1).padStart(7)} ${step}`)

  fault(text: string) {
    this.note(`FAULT ${text}`)
    this.faults.push(text)
  }

  say(text: string) {
    this.told++
    this.lastText = text
    if (text.includes('可能已经成功'))
      this.inDoubt.clear()
    if (text.startsWith('内容有更新'))
      this.changedAt = Date.now()
    this.note(`  “${text}”`)
  }

  /** The user sometimes takes a while to answer. */
  thinks = () => new Promise(resolve => setTimeout(resolve, !this.isConnectionGood && this.random() < 0.2 ? this.pick([30_000, 60_000]) : 0))

  consents(isKnown = true) {
    const asking = [...this.consent]
    return (answer: Consent) => {
      // If the dialog said that the posts in `found` are stored, not only that they may be (可能), the user now knows of them.
      if (isKnown)
        this.found.forEach(title => this.unanswered.delete(title))
      asking.forEach(consent => Object.assign(consent, answer))
      this.unanswered.forEach((_, title) => this.toldOf.add(title))
    }
  }

  async isAsked(message: string) {
    this.say(message)
    this.thinksUntil = this.random() < 0.4 ? Date.now() + this.pick([15_000, 70_000]) : 0
    const [consents, doubtAt] = [this.consents(!message.includes('可能')), message.includes('可能') ? Date.now() : undefined]
    // Another dialog may be open below this one: the user answers it next.
    const below = this.answer
    return new Promise<boolean>(resolve => this.answer = (isYes) => {
      this.note(isYes ? 'yes' : 'no')
      if (isYes && message.includes('已经保存'))
        consents({ isSent: true, doubtAt })
      this.top!.saidAt = this.top!.answeredAt = Date.now()
      this.answer = below
      resolve(isYes)
    })
  }

  async chooses(choices: { name: string }[]) {
    const [own, consents] = [this.top!, this.consents()]
    this.told++
    await this.thinks()
    // If the user has left the page, the sheet with the choices has closed without an answer.
    if (this.top !== own)
      return undefined
    const choice = this.isConnectionGood ? choices[0] : this.pick([choices[0], ...choices, undefined])
    this.note(`chooses ${choice?.name ?? 'nothing'}`)
    if (choice)
      consents({ choice: choice.name })
    if (this.random() < 0.3)
      this.loseConnection()
    this.top!.saidAt = this.top!.answeredAt = Date.now()
    return choice
  }

  /** A call that takes 0.2 to 5 s. On the weak connection some calls or their replies are lost, some hang for a minute, and some are refused. */
  call<T>(name: string, work: () => T, by?: Page, isAgain = false): Promise<T> {
    return this.hasEnded ? this.lostAtEnd : Promise.race([this.lostAtEnd, this.reach(name, work, by, isAgain)])
  }

  private async reach<T>(name: string, work: () => T, by?: Page, isAgain = false): Promise<T> {
    const isPost = name.includes(' as new')
    // Some new posts are stored only after 15 s, when the app already allows the next write.
    const time = this.isConnectionGood ? 100 : isPost && this.random() < 0.1 ? 15_003 : 100 + this.random() * 2400
    const fate = this.isConnectionGood ? 1 : Date.now() < this.deadUntil ? 0 : this.random()
    // Let posts fail most often, because most of the checks are about posts.
    const [dead, lostLater, refused] = name.includes('post') ? [0.1, 0.4, name.includes(' as p') ? 0.5 : 0.8] : [0.06, 0.12, 0.97]
    if (by && !isAgain && !by.shown.value && Date.now() - this.listedAt > 200)
      this.fault(`${name}, although the user had left`)
    const from = by && this.opened.find(({ page }) => page === by)
    if (from && Date.now() - from.saidAt > 10_000)
      this.fault(`${name}, ${(Date.now() - from.saidAt) / 1000} s after the tap`)
    await new Promise(resolve => setTimeout(resolve, time))
    const lost = Object.assign(new Error(`lost: ${name}`), { mayHaveArrived: true, again: () => this.call(`again: ${name}`, work, by, true) })
    if (fate < dead!)
      throw lost
    if (fate > refused! && !this.isConnectionGood)
      throw new Error('refused')
    const before = this.changes.length
    const answer = structuredClone(work()) ?? 'done' as T
    const changes = this.changes.slice(before)
    if (by) {
      this.written++
      this.note(`  stored: ${name}`)
    }
    // Some replies come only after 20 s, when the app already allows the next write. Some calls hang for a minute and then fail.
    await new Promise(resolve => setTimeout(resolve, !this.isConnectionGood && this.random() < 0.01 ? 20_000 : fate < dead! + (isPost ? 0.1 : 0.02) ? 60_007 : time))
    if (fate < lostLater!) {
      // Often the next calls are lost too.
      if (this.random() < 0.5)
        this.loseConnection()
      changes.forEach(change => change.by = undefined)
      if (by)
        this.inDoubt.add(by)
      throw lost
    }
    return answer
  }

  private endCalls!: (failure: unknown) => void
  private lostAtEnd!: Promise<never>
  hasEnded = false

  startApp() {
    this.hasEnded = false
    this.lostAtEnd = new Promise((_, reject) => this.endCalls = reject)
    this.lostAtEnd.catch(() => {})
    restoreSubmissions()
    this.open('list')
  }

  /** The user closes the app and opens it again. Calls under way still arrive, but their replies are lost. */
  async restart() {
    this.note('restarts the app')
    const kept = { ...localStorage }
    const [{ steps, faults }, { inDoubt }] = [this, this]
    this.answer = undefined
    this.close()
    this.hasEnded = true
    this.endCalls(Object.assign(new Error('ended'), { mayHaveArrived: true }))
    await vi.advanceTimersByTimeAsync(12_000)
    Object.assign(this, { steps, faults, inDoubt: new Set(inDoubt) })
    localStorage.clear()
    Object.entries(kept).forEach(([key, value]) => localStorage.setItem(key, value))
    this.underWay = []
    this.startApp()
  }

  close() {
    for (const { app, body, page } of this.opened.splice(0)) {
      page.shown.value = false
      app.unmount()
      body.remove()
    }
    stack.top.value = undefined
  }

  loseConnection() {
    this.note('loses the connection')
    this.deadUntil = Date.now() + 20_000
  }

  /** A colleague changes the person, a house or a lease, or adds a house. Sometimes the colleague deletes the person. */
  meetColleague() {
    if (this.random() < 0.1) {
      this.note('a colleague deletes the person')
      this.isPersonDeleted = true
      return
    }
    const text = `c${++this.made}`
    this.note(`a colleague enters ${text}`)
    this.foreign.add(text)
    this.everStored.add(text)
    const [field, house] = [this.pick(['name', 'phone'] as const), this.pick(this.houses)]
    this.replaced.add(this.person[field]).add(house?.area ?? '')
    const change = this.pick([
      () => this.person = { ...this.person, [field]: text, version: this.person.version + 1 },
      () => {
        if (house) {
          this.changedElsewhere.add(house.name)
          house.area = text
        }
      },
      () => this.houses.push({ id: `h${text}`, name: '', area: text, more: {} }),
      () => this.decide(this.pick(this.leases), 'colleague'),
    ])
    change()
  }

  /** Changes the state of a lease, by default by the first of the possible moves. */
  decide(lease: Lease, by: Page | 'colleague', name = movesOf(lease)[0]!) {
    lease.state = moves[name][1]
    lease.version++
    this.changes.push({ record: lease.id, by })
  }

  open(name: keyof typeof components) {
    const body = document.createElement('div')
    body.className = 'page'
    document.body.append(body)
    const before = this.top
    const page = { id: ++this.made, url: `${name}?life=${this.first}`, shown: ref(true), scroller: shallowRef(), backPress: new Set() } as unknown as Page
    const own: Opened = { page, body, name: `${name}${this.made}`, typed: new Map(), added: new Set(), sent: new Map(), before: new Map(), undone: new Set(), saidAt: 0, answeredAt: 0, app: createApp(components[name]) }
    this.note(`opens ${own.name}`)
    if (before)
      before.page.shown.value = false
    this.opened.push(own)
    stack.top.value = page
    own.app.provide(pageKey, page).provide(layerKey, body).provide('own', own).mount(body)
  }

  get top() {
    return this.opened.at(-1)
  }

  goBack() {
    if (this.opened.length < 2)
      return
    this.answer?.(false)
    const { app, page, body, name, isDone, typed } = this.opened.pop()!
    this.note(`leaves ${name}`)
    if (isDone && typed.size && !this.isTapping)
      this.fault(`${name} closes as stored over ${[...typed.values()]}, which was not sent`)
    app.unmount()
    body.remove()
    page.shown.value = false
    stack.top.value = this.top!.page
    this.top!.page.shown.value = true
  }

  isTapping = false

  tap<T>(act: () => T) {
    this.isTapping = true
    const answer = act()
    this.isTapping = false
    return answer
  }

  pressBack() {
    this.tap(() => [...this.top!.page.backPress].reverse().some(keep => keep()) || this.goBack())
  }

  putAway() {
    const minutes = this.pick([1, 20, 60])
    this.note(`puts the phone away for ${minutes} min`)
    for (const hidden of [true, false]) {
      vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
      hidden || vi.setSystemTime(Date.now() + minutes * 60_000)
      document.dispatchEvent(new Event('visibilitychange'))
    }
  }
}

const start = Date.UTC(2026, 4, 1, 2)

/** For each button: how many of its taps are still being handled, and until when another tap counts as a double tap. */
const underWay = new Map<string, { count: number, until: number }>()

/** A button that reports a fault if a tap has no effect: each tap must lead to a write or a message, except the second one of a double tap. */
function button(own: Opened, text: string, write: () => Promise<boolean>, key = '') {
  const id = `${own.name} ${text}${key}`
  const onClick = async (event: Event) => {
    // In a browser, no tap reaches a button while the screen ignores taps.
    if (document.body.style.pointerEvents)
      return
    life.note(`taps ${id}`)
    own.saidAt = Date.now()
    life.inDoubt.delete(own.page)
    const { told } = life
    life.lastText = ''
    const tappedAt = Date.now()
    const isTooEarly = tappedAt - life.changedAt < 300
    const others = underWay.get(id) ?? { count: 0, until: 0 }
    underWay.set(id, others)
    const isUnderWay = others.count++ > 0
    // `useWrite` finds the tapped button by `window.event`. Set it only during the tap, as browsers do.
    vi.stubGlobal('event', event)
    const reply = write()
    vi.stubGlobal('event', undefined)
    const isWritten = await reply
    life.tapped = isWritten ? undefined : event.target as HTMLElement
    if (life.lastText.startsWith('等待时间过长') && !isWritten && !key && Date.now() - own.answeredAt < 9000)
      life.fault(`${id} has not gone out, though the user has just confirmed it`)
    if (!isWritten && !isUnderWay && others.until < tappedAt && life.told === told)
      life.fault(`the tap on ${id} was swallowed`)
    if (!isWritten && life.inDoubt.has(own.page) && !isUnderWay && !key)
      life.fault(`the user is not told after ${id} that it may be stored`)
    if (isWritten && isUnderWay && !key)
      life.fault(`one gesture on ${id} was written twice`)
    if (isWritten && isTooEarly)
      life.fault(`${id} was written before the user could read what has changed`)
    others.count--
    others.until = Date.now() + 300
  }
  return h('button', { key: id, name: id, onClick }, text)
}

/** Draws loaded data, and a retry button if loading has failed. */
function loaded<T>({ data, state, reload }: Loaded<T>, draw: (data: NonNullable<T>) => unknown) {
  return [state === 'failed' && h('button', { name: 'retry', onClick: reload }, '重试'), data && draw(data as NonNullable<T>)]
}

function input(own: Opened, name: string, record: Record<string, string>, field: string) {
  return h('input', {
    name,
    key: name,
    value: record[field],
    onInput: (event: Event) => {
      record[field] = (event.target as HTMLInputElement).value
      if (!own.typed.has(name) && !own.undone.delete(name))
        own.before.set(name, formers.get(event.target as HTMLInputElement)!)
      own.typed.set(name, record[field]!)
      if (own.before.get(name) === record[field] && (own.sent.get(name) ?? record[field]) === record[field]) {
        own.undone.add(name)
        own.typed.delete(name)
      }
      if (record.id === '')
        own.added.add(record[field]!)
      life.note(`types "${record[field]}" into ${name}`)
    },
  })
}

const alreadyDecided = '该记录已处理'

/** Changes the state of a lease, and checks that it was still in the state that the user saw. */
function move(own: Opened, seen: Lease, name: Move) {
  return life.call(`${own.name} ${name} ${seen.id}`, () => {
    const lease = life.leases.find(({ id }) => id === seen.id)!
    const since = life.changes.filter(({ record }) => record === seen.id).slice(seen.version - 1)
    if (since.some(({ by }) => by !== own.page && by !== 'colleague'))
      life.fault(`${name} of ${seen.id}, which had changed elsewhere`)
    // The app cannot know what a colleague has changed since the page was loaded, but the service refuses the move.
    if (since.some(({ by }) => by === 'colleague'))
      throw new Error(alreadyDecided)
    if (lease.state !== moves[name][0])
      life.fault(`${name} of ${seen.id}, which was ${lease.state}`)
    life.decide(lease, own.page, name)
  }, own.page)
}

const movesOf = ({ state }: Lease) => (Object.keys(moves) as Move[]).filter(name => moves[name][0] === state)

function noteSent(own: Opened) {
  own.sent = new Map(Array.from(own.body.querySelectorAll('input'), ({ name, value }) => [name, value]))
}

/** Removes the saved texts from `own.typed`, so that `checkFields` reports no fault if they later disappear from the page. */
function noteSaved(own: Opened, sent: Map<string, string>) {
  for (const [name, text] of sent) {
    if (own.typed.get(name) === text)
      own.typed.delete(name)
  }
}

async function findPerson(own: Opened) {
  const [stored] = await life.call('person', () => life.isPersonDeleted ? [] : [life.person])
  own.isPersonGone = !stored
  return stored
}

const components = {
  /** A list of leases. Its buttons agree to or refuse a new lease, or take that decision back. */
  list: page((own) => {
    const list = useLoaded(() => life.call('leases', () => life.leases))
    own.isShared = life.random() < 0.5
    const write = useWrite((row: Lease, name: Move) => move(own, row, name), { shared: own.isShared, ask: (_, name) => name === '撤回' ? '确定？' : undefined, then: list.reload })
    return () => loaded(list, rows => rows.map(row => h('p', { key: row.id }, [row.state, ...movesOf(row).map(name => button(own, name, () => write(row, name), row.id))])))
  }),

  /** The detail page of a lease. Its buttons depend on the lease's state. */
  detail: page((own) => {
    const lease = useLoaded(() => life.call('lease', () => life.leases[0]!))
    // Some pages reload after a write, others set the new state themselves.
    function show(name: Move) {
      const { id } = lease.data!
      const version = life.changes.filter(({ record }) => record === id).findLastIndex(({ by }) => by === own.page) + 2
      return life.random() < 0.5 ? lease.reload() : void (lease.data = { id, state: moves[name][1], version })
    }
    const writes = Object.fromEntries((Object.keys(moves) as Move[]).map(name => [name, useWrite(() => move(own, lease.data!, name), { then: () => show(name) })]))
    return () => loaded(lease, data => [data.state, ...movesOf(data).map(name => button(own, name, () => writes[name]!()))])
  }),

  /** A form with two submit buttons. */
  form: page((own) => {
    const person = useEdited(async () => {
      const stored = await findPerson(own)
      if (!stored)
        return
      // If the reply contains a text that the user has typed, that text is already stored. It is no fault if it later disappears from the
      // page, as a colleague may change it.
      noteSaved(own, new Map(['name', 'phone', 'hidden'].flatMap(field => own.typed.get(field)?.trim() === `${Reflect.get(stored, field)}` ? [[field, own.typed.get(field)!]] : [])))
      return stored
    })
    const stays = life.random() < 0.5
    own.isShared = life.random() < 0.5
    async function send() {
      const [{ name, phone, hidden }, typed] = [person.data!, new Map(own.typed)]
      noteSent(own)
      if (own.isDone)
        life.fault(`${own.name} sends what is stored already`)
      if (own.isPersonGone)
        life.fault(`${own.name} saves a person who was deleted`)
      await resendIfLost(life.call(`${own.name} saves ${name}, ${phone}`, () => {
        for (const [field, value] of Object.entries({ name, phone, hidden }) as ['name' | 'phone' | 'hidden', string][]) {
          if (!typed.has(field) && !own.undone.has(field) && value.trim() !== life.person[field] && !life.foreign.has(life.person[field]))
            life.fault(`an old ${field} was sent back`)
        }
        if (life.isPersonDeleted)
          return
        life.person = { name: name.trim(), phone: phone.trim(), hidden: hidden.trim(), version: life.person.version + 1 }
        Object.values(life.person).forEach(text => life.everStored.add(`${text}`))
      }, own.page))
      noteSaved(own, typed)
      own.isDone = !stays
    }
    const then = stays ? person.reload : 'back'
    const [save, report] = [useWrite(send, { shared: own.isShared, wait: 1500, then }), useWrite(send, { shared: own.isShared, then })]
    return inForm(own, send => loaded(person, data => [
      ...['name', 'phone', 'hidden'].map(field => input(own, field, data as never, field)),
      h('button', { name: `${own.name} 匿名`, onClick: () => enter(own.body.querySelector('[name=hidden]')!, `tick${++life.made}`) }, '匿名'),
      button(own, '保存', () => send(save)),
      button(own, '上报', () => send(report)),
    ]))
  }),

  /** A page with a dialog that changes the person's name. The back key closes the dialog. */
  rename: page((own) => {
    const person = useLoaded(() => findPerson(own))
    const [open, name] = [ref(false), ref('')]
    const save = useWrite((text: string) => resendIfLost(life.call(`${own.name} renames to ${text}`, () => {
      life.person = { ...life.person, name: text, version: life.person.version + 1 }
      life.everStored.add(text)
    }, own.page)), { then: person.reload })
    let sent = ''
    function turn(isOpen: boolean) {
      if (!isOpen && !life.isTapping && name.value !== sent)
        life.fault(`${own.name} closed its dialog over "${name.value}"`)
      open.value = isOpen
    }
    function submit() {
      sent = name.value
      own.saidAt = Date.now()
      return save(sent)
    }
    function ask() {
      name.value = `n${++life.made}`
      life.note(`opens the dialog of ${own.name} for "${name.value}"`)
      turn(true)
    }
    return () => loaded(person, data => [
      data.name,
      // Leave out the button while the dialog is open, because the dialog covers it.
      !open.value && h('button', { name: `${own.name} 改名`, onClick: ask }, '改名'),
      h(FormDialog, { 'title': '改名', 'open': open.value, 'onUpdate:open': turn, 'onSubmit': submit }, () => h('p', name.value)),
    ])
  }),

  /** Adds posts, one after the other. `createOnce` has to store each only once, even if a reply is lost. */
  posting: page((own) => {
    const { isFinal, undated } = life
    const titled = (title: string) => life.posts.filter(post => post.title === title)
    /**
     * Whether the search finds the post. On the weak connection it misses some posts, most often new ones. But a list without dates
     * (`undated`) is always complete. Otherwise the app, which compares the lists from before and after it sends a post, would take an
     * old post that was missing in the first list for the new one.
     */
    const isFound = ({ created }: Post) => undated || life.isConnectionGood || life.random() > (Date.now() - created < 15_000 ? 0.6 : 0.3)
    const form = reactive({ title: '' })
    const store = createOnce(async ({ title }: { title: string }, since) => {
      if (!since)
        life.listedAt = Date.now()
      const found = await life.call('posts', () => titled(title).filter(post => (undated || post.created >= since) && isFound(post)).map(({ id }) => id))
      if (!found.length)
        life.missing.add(title)
      if (found.length > (life.posted.get(title) ?? 0) && Date.now() - own.saidAt < 10_000)
        life.found.add(title)
      return found
    }, () => 'done', { isFinal, undated })
    /** For each title: how many posts with it the user knew to be stored when they tapped 发布 (publish). */
    const knownAt = new Map<string, number>()
    const post = useWrite(async (title: string) => {
      const known = knownAt.get(title)!
      const consent: Consent = {}
      life.consent.add(consent)
      const lastSent = life.unanswered.get(title) ?? Date.now()
      const actedAt = Date.now()
      life.everLost ||= life.unanswered.size > 0
      life.missing.clear()
      life.lastTitle = title
      let isSent = false

      /** Called before a post is sent as a new one. Reports a fault if the user would not want that. */
      function judgeNew() {
        const isMissing = (title: string) => !isFinal && life.missing.has(title) && !life.found.has(title) && !life.underWay.includes(title)
        const isAsked = consent.isSent || consent.choice === '另外新增'
        if (life.unanswered.has(title) && !isAsked && !isMissing(title))
          life.fault(`${title} may be stored, and is sent again without a question`)
        const unknown = [...life.unanswered.keys()].filter(other => other !== title && !life.toldOf.has(other))
        // Not checked with `inDialog`: there the user can enter two posts and answer the questions about them before either is sent. So the
        // question about the second could not mention the first.
        if (isFinal && unknown.length && !life.inDialog)
          life.fault(`${title} is sent, though ${unknown} may be stored`)
        if (own.unanswered && !life.unanswered.has(title) && !life.inDialog && life.unanswered.has(own.unanswered) && !life.toldOf.has(own.unanswered) && !isMissing(own.unanswered))
          life.fault(`${title} is sent without a question whether it corrects ${own.unanswered}`)
        // Not checked with `inDialog` either: there the user can enter a new post while an earlier change is still being sent.
        if (own.changed && !isAsked && !life.inDialog)
          life.fault(`${title} is stored as another, though the user has called it a change`)
        if (consent.doubtAt && life.sent.filter(other => other === title).length === 1 && (life.answered.get(title) ?? 0) > consent.doubtAt)
          life.fault(`${title} is sent, though it was answered while the user read the question`)
        if (isFinal && isSent)
          life.fault(`${title} is sent twice by itself`)
        if (!life.everLost && Date.now() - actedAt > 200)
          life.fault(`${title} had to wait`)
      }

      function judgeChange(id: string) {
        const old = life.posts.find(post => post.id === id)!
        if (own.changed && own.changed !== id && consent.choice !== '修改已保存的内容')
          life.fault(`${title} changes ${id}, not ${own.changed}`)
        if (old.title !== title && !own.changed && titled(old.title).length <= (life.posted.get(old.title) ?? 0))
          life.fault(`${title} was written over ${old.title}`)
        own.changed = id
        life.unanswered.delete(old.title)
      }

      await store({ title }, async ({ title }, id) => {
        if (life.hasEnded)
          return life.call('nothing', () => '')
        // If the user has answered a dialog about an earlier post, they know of it. `found` is only for posts that they do not know of.
        if (consent.isSent || consent.choice)
          life.found.delete(title)
        const { changed, unanswered } = own
        id ? judgeChange(id) : judgeNew()
        const [before, wasTold] = [life.unanswered.get(title), life.toldOf.has(title)]
        if (!id) {
          life.underWay.push(title)
          life.sent.push(title)
          life.unanswered.set(title, Date.now())
          life.toldOf.delete(title)
          // If several pages have sent the same title, only the last one has to ask the user about it.
          life.opened.filter(({ unanswered }) => unanswered === title).forEach(page => page.unanswered = undefined)
          own.unanswered = title
        }
        try {
          life.consent.delete(consent)
          return await life.call(`${own.name} posts ${title} as ${id ?? 'new'}`, () => {
            const old = life.posts.find(post => post.id === id)
            old ? old.title = title : life.posts.push({ id: `p${++life.made}`, title, created: Date.now() })
            return 'done'
          }, own.page, isSent)
        }
        catch (error) {
          life.everLost ||= mayHaveArrived(error)
          if (!mayHaveArrived(error)) {
            Object.assign(own, { changed, unanswered })
            if (wasTold)
              life.toldOf.add(title)
            if (!id)
              before && !((life.answered.get(title) ?? 0) > before) ? life.unanswered.set(title, before) : life.unanswered.delete(title)
          }
          throw error
        }
        finally {
          if (!id)
            life.underWay.splice(life.underWay.indexOf(title), 1)
          isSent = true
        }
      })
      life.unanswered.delete(title)
      life.found.delete(title)
      life.answered.set(title, Date.now())
      if (titled(title).length <= known && !own.changed)
        life.fault(`${title} is told to be stored, and is not`)
      life.posted.set(title, Math.min(titled(title).length, (life.posted.get(title) ?? 0) + 1))
      Object.assign(own, { changed: undefined, unanswered: undefined })
      if (isFinal && !isSent && actedAt - lastSent > 10 * 60_000)
        life.fault(`${title} is told to be stored, and only the one from long before is`)
      life.written++
      if (form.title === title)
        form.title = ''
      noteSaved(own, new Map([['title', title]]))
    }, { check: title => !title && '请输入' })
    const isPosting = new Set<string>()
    async function tap() {
      const { title } = form
      if (isPosting.has(title))
        return post(title)
      knownAt.set(title, life.posted.get(title) ?? 0)
      isPosting.add(title)
      return post(title).finally(() => isPosting.delete(title))
    }
    // A `Form` ignores input while a post is being sent. Leave it out with `inDialog`, where the user can enter the next post meanwhile.
    return life.inDialog
      ? () => [input(own, 'title', form, 'title'), button(own, '发布', tap, ' in a dialog')]
      : inForm(own, send => [input(own, 'title', form, 'title'), button(own, '发布', () => send(tap))])
  }),

  /** A list of houses that is edited as a whole and saved with one call. */
  entries: page((own) => {
    const houses = useEdited(async () => ({ houses: await life.call('houses', () => life.houses) }))
    const removed = new Set<string>()
    const save = useWrite(async () => {
      noteSent(own)
      const [sent, typed] = [structuredClone(JSON.parse(JSON.stringify(houses.data!.houses)) as House[]), new Map(own.typed)]
      await life.call(`${own.name} saves ${sent.map(house => `${house.id || 'new'} ${house.name} ${house.area}`)}`, () => {
        for (const house of life.houses) {
          const now = sent.find(({ id }) => id === house.id)
          if (now && house.id.startsWith('hc') && own.added.has(now.name))
            life.fault(`${now.name} is written over the house of a colleague`)
          if (!now && !removed.has(house.id) && !removed.has(house.name) && !life.foreign.has(house.area))
            life.fault(`${house.id} has gone`)
          if (now && removed.has(house.name) && !life.foreign.has(house.area))
            life.fault(`${house.name} is stored again, though the user has removed it`)
          if (now && now.area !== house.area && !own.added.has(now.name))
            life.changedElsewhere.add(now.name)
          for (const field of ['name', 'area'] as const) {
            if (now && now[field] !== house[field] && ![...typed.values()].includes(now[field]) && !life.foreign.has(house[field]))
              life.fault(`an old ${field} of ${house.id} was sent back`)
          }
        }
        life.houses = sent.map(({ id, name, area }) => ({ id: id || `h${++life.made}`, name: name.trim(), area: area.trim(), more: {} }))
        life.houses.forEach(({ name, area }) => life.everStored.add(name).add(area))
        const names = life.houses.map(({ name }) => name).filter(name => name && !life.changedElsewhere.has(name))
        if (new Set(names).size < names.length)
          life.fault('a house is stored twice')
      }, own.page)
      noteSaved(own, typed)
    }, { then: houses.reload })
    const keys = new WeakMap<object, number>()
    const keyOf = (house: House) => keys.get(house) ?? keys.set(house, ++life.made).get(house)!
    return inForm(own, send => loaded(houses, data => [
      ...data.houses.map(house => h('p', { key: keyOf(house) }, [
        input(own, `name${keyOf(house)}`, house as never, 'name'),
        input(own, `area${keyOf(house)}`, house as never, 'area'),
        h('button', { name: `${own.name} × ${house.id || house.name}`, onClick: () => {
          life.note(`takes ${house.id || house.name} off ${own.name}`)
          own.typed.delete(`name${keyOf(house)}`)
          own.typed.delete(`area${keyOf(house)}`)
          const sentName = own.sent.get(`name${keyOf(house)}`)?.trim()
          // A new house has no id: note its name, and also the name that was last sent, with which it may already be stored.
          removed.add(house.id || house.name).add(house.id || sentName || house.name)
          houses.data!.houses = houses.data!.houses.filter(other => other !== house)
        } }, '×'),
      ])),
      h('button', { name: `${own.name} +`, onClick: () => {
        const name = `new${++life.made}`
        life.note(`adds ${name} to ${own.name}`)
        own.added.add(name)
        houses.data!.houses.push({ id: '', name, area: '', more: {} })
        own.typed.set(`name${keyOf(houses.data!.houses.at(-1)!)}`, name)
      } }, '+'),
      button(own, '保存', () => send(save)),
    ]))
  }),

  /** Sends a phone number that another page may have changed. */
  purchase: page((own) => {
    const person = useLoaded(() => findPerson(own))
    const buy = useWrite(() => {
      const { phone } = person.data!
      return life.call(`${own.name} buys with ${phone}`, () => phone !== life.person.phone && !life.replaced.has(phone) && life.fault('an order went out with an old number'), own.page)
    })
    return () => loaded(person, ({ phone }) => [phone, button(own, '购买', buy)])
  }),
}

/** Wraps the page in a `Form`. */
function inForm(own: Opened, draw: (send: (write: () => Promise<boolean>) => Promise<boolean>) => unknown) {
  const form = ref<{ send: (action: () => unknown) => unknown }>()
  async function send(write: () => Promise<boolean>) {
    let isWritten = false
    await form.value!.send(async () => isWritten = await write())
    return isWritten
  }
  return () => h(Form, { ref: form }, () => draw(send))
}

function page(setup: (own: Opened) => () => unknown): Component {
  return { inject: ['own'], setup: () => setup(life.top!) } as Component
}

/** Reports a typed text that has disappeared before it was stored. */
function checkFields({ body, name, typed }: Opened) {
  const shown = Array.from(body.querySelectorAll('input'), ({ value }) => value.trim())
  for (const [field, text] of typed) {
    const [own] = body.querySelectorAll<HTMLInputElement>(`[name=${field}]`)
    const isThere = own ? own.value.trim() === text.trim() : shown.includes(text.trim()) || life.everStored.has(text.trim())
    if (!isThere) {
      life.fault(`"${text}" has gone from ${field} of ${name}`)
      typed.delete(field)
    }
  }
}

async function liveOn(steps: number) {
  for (let step = 0; step < steps; step++) {
    await vi.advanceTimersByTimeAsync(life.pick([20, 100, 400, 1500, 6000]))
    life.opened.forEach(checkFields)
    const { body } = life.top!
    const [buttons, fields] = [[...body.querySelectorAll('button')], [...body.querySelectorAll('input')]]
    const chance = life.random()
    if (life.random() < 0.03) {
      life.loseConnection()
    }
    if (life.answer) {
      await vi.advanceTimersByTimeAsync(Math.max(0, life.thinksUntil - Date.now()))
      life.answer?.(chance < 0.7)
    }
    else if (chance < 0.1) {
      life.pressBack()
    }
    // The user no longer waits for the reply to the last post: they open the posting page anew, or post again.
    else if (chance < 0.2 && life.unanswered.has(life.lastTitle) && body.querySelector('[name=title]')) {
      if (chance < 0.12) {
        life.tap(() => life.goBack())
        life.open('posting')
      }
      else {
        // The user corrects the title, or sends the same title again.
        if (chance < 0.18)
          enter(fields[0]!, `t${++life.made}`)
        await nextTick()
        life.tap(() => buttons.find(({ textContent }) => textContent === '发布')?.click())
      }
    }
    else if (chance < 0.25 && life.opened.length < 4) {
      life.open(life.pick(life.isPosting ? ['posting'] : [...Object.keys(components), 'posting', 'posting'] as (keyof typeof components)[]))
    }
    else if (chance < 0.28) {
      life.putAway()
    }
    else if (chance < 0.31) {
      life.meetColleague()
    }
    else if (chance < 0.32) {
      await life.restart()
      if (life.random() < 0.7)
        life.open('posting')
    }
    else if (chance < 0.5 && fields.length) {
      type(life.pick(fields))
    }
    // The user mostly repeats a failed write, sometimes with a correction.
    else if (chance < 0.8 && life.tapped?.isConnected && body.contains(life.tapped)) {
      if (fields.length && life.random() < 0.5)
        type(life.pick(fields))
      await nextTick()
      life.tap(() => life.tapped?.click())
    }
    else if (buttons.length) {
      life.tap(() => life.pick(buttons).click())
    }
    await nextTick()
  }
}

const formers = new WeakMap<HTMLInputElement, string>()

function type(field: HTMLInputElement) {
  // Types a new text, or sometimes an old one: the field's former value or, if the field is empty, the title of an earlier post.
  // An old text is more likely while the last post has no reply.
  const isUnanswered = life.unanswered.has(life.lastTitle)
  const former = field.value ? formers.get(field) : isUnanswered ? life.lastTitle : [...life.posted.keys()].at(-1)
  enter(field, former && life.random() < (isUnanswered ? 0.6 : 0.3) ? former : `t${++life.made}${life.pick(['', ' '])}`)
}

function enter(field: HTMLInputElement, text: string) {
  // A form that is being sent prevents `beforeinput`. As in a browser, the field then keeps its text.
  if (!life.tap(() => field.dispatchEvent(new Event('beforeinput', { bubbles: true, cancelable: true }))))
    return
  formers.set(field, field.value)
  field.value = text
  field.dispatchEvent(new Event('input'))
}

/** On a good connection each page must show what is stored, and its next write must succeed, unless it is about a deleted person. */
async function comeToRest() {
  life.isConnectionGood = true
  for (let second = 0; second < 90; second++) {
    life.answer?.(false)
    await vi.advanceTimersByTimeAsync(1000)
  }
  while (life.top) {
    const own = life.top
    life.note(`rests on ${own.name}`)
    await vi.advanceTimersByTimeAsync(1000)
    own.body.querySelector<HTMLElement>('[name=retry]')?.click()
    await vi.advanceTimersByTimeAsync(1000)
    // A form that has been stored closes as soon as it is the top page again.
    if (life.top !== own)
      continue
    checkFields(own)
    // Ignore houses with unsaved edits: they stay on this page even if another page has deleted them.
    const typed = Array.from([...own.typed.keys(), ...own.undone], name => name.replace(/^\D+/, ''))
    const shown = [...own.body.querySelectorAll('input')].filter(({ name }) => !typed.includes(name.replace(/^\D+/, ''))).map(({ value }) => value)
    const stored = [...Object.values(life.person), ...life.houses.flatMap(({ id, name, area }) => [id, name, area])]
    // Also ignore houses that were added on this page. If another page has deleted such a house before this page reloads, this
    // page takes it for an unsaved one and keeps it.
    const old = shown.filter(value => value && !stored.includes(value.trim()) && !own.added.has(value) && !life.replaced.has(value))
    // A form keeps the user's texts on the screen if the person was deleted while it was being saved.
    if (old.length && !own.isPersonGone)
      life.fault(`${own.name} shows ${old}, which is not stored`)
    const empty = own.body.querySelector<HTMLInputElement>('[name=title]')
    if (empty && !empty.value)
      type(empty)
    // Every other time, a colleague has changed the first lease, which the next tap is about if the page shows leases.
    if (life.random() < 0.5)
      life.decide(life.leases[0]!, 'colleague')
    const { written } = life
    async function tapFirst() {
      const tapped = [...own.body.querySelectorAll('button')].find(({ textContent }) => !['×', '+', '重试', '取消', '匿名'].includes(textContent!.trim()))
      tapped?.click()
      await vi.advanceTimersByTimeAsync(1000)
      own.body.querySelector<HTMLElement>('.submit-button')?.click()
      await vi.advanceTimersByTimeAsync(1000)
      life.answer?.(true)
      await vi.advanceTimersByTimeAsync(1000)
      return tapped?.name ?? 'nothing to tap'
    }
    let tapped = await tapFirst()
    // After these messages the page has to show what the colleague has changed, so that the next tap succeeds.
    if (life.lastText.startsWith(alreadyDecided) || (own.isShared && life.lastText.startsWith('内容有更新')))
      tapped = await tapFirst()
    if (life.written === written && !own.isPersonGone)
      life.fault(`${own.name}: ${tapped} was not written`)
    if (life.opened.length === 1)
      return
    if (life.top === own)
      life.goBack()
  }
}

beforeAll(() => void vi.useFakeTimers())
afterAll(() => void vi.useRealTimers())

it(`neither loses nor repeats what a simulated user sends on a weak connection (${lives} runs)`, { timeout: lives * 300 }, async () => {
  const failed: string[] = []
  for (let seed = firstSeed + inject('share'); seed < firstSeed + lives && failed.length < 3; seed += inject('shares')) {
    vi.setSystemTime(start)
    life = new Life(seed)
    underWay.clear()
    localStorage.clear()
    life.startApp()
    await liveOn(40)
    await comeToRest()
    if (life.faults.length)
      failed.push(`life ${seed}\n${life.steps.slice(0, life.steps.findIndex(step => step.includes('FAULT')) + 1).join('\n')}`)
    life.close()
  }
  expect(failed.join('\n\n')).toBe('')
})
