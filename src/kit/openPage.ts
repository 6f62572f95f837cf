import { nextTick, reactive, shallowReactive, shallowRef } from 'vue'
import { Listeners } from './listeners'
import { fetchLostPictures } from './lostPictures'
import type { PageRow } from './pageRow'
import { passedTime } from './passedTime'
import { setPath } from './setPath'

/** Values reach a page as they were given; the address bar alone encodes them. */
export type Query = Record<string, string>

export interface ShareCard {
  title?: string
  desc?: string
  imageUrl?: string
  path?: string
  /** Of a timeline card, in place of `path`. */
  query?: string
}

/** What happens to a page, with what its handlers get. */
export interface PageEvents {
  load: (query: Query) => void
  show: () => void
  ready: () => void
  hide: () => void
  unload: () => void
  pageScroll: (event: { scrollTop: number }) => void
  reachBottom: () => void
  /** The network answers again after it has lost something that the page has asked for. */
  reconnect: () => void
  /**
   * The app was away for minutes, and what is only shown here may be old, unless the showing has asked for
   * it since that moment of `passedTime`.
   */
  renew: (since: number) => void
  share: () => ShareCard | Promise<ShareCard>
  shareTimeline: () => ShareCard | Promise<ShareCard>
}
type EventName = keyof PageEvents

/** What a page was, for when the phone loads the app anew. */
export interface KeptPage {
  route: string
  query: Query
  /** How far it was scrolled. */
  scrollTop: number
  /** What its parts have kept, by their names. */
  parts: Record<string, unknown>
}

/** What a page knows of the stack that it lies on. */
export interface Stack {
  top: () => Page | undefined
  goBack: () => void
}

const hooksOfEveryPage: ((page: Page) => Partial<PageEvents>)[] = []
/** Adds handlers to every page, run before the page's own. */
export function everyPage(hook: (page: Page) => Partial<PageEvents>): void {
  hooksOfEveryPage.push(hook)
}

/** By then a showing has asked for what it asks for. */
const SOON = 100

let lastId = 0

/** An open page: its fields, its events and what ends with it. */
export class Page {
  readonly id = ++lastId
  readonly route: string
  /** The page's data under the names that other pages know. */
  data: Record<string, any> = {}
  readonly window: { title: string; barColor: string; textStyle: 'white' | 'black' }
  /**
   * Whether the page gives a card of itself, to chats and to the timeline. It is held back while what
   * the page is about isn't there.
   */
  readonly cards = shallowReactive({ share: false, shareTimeline: false, held: false })
  /** The element that scrolls, once the page is drawn. */
  scroller?: HTMLElement
  scrollTop: number
  isClosed = false
  isLoaded = false
  /** Somebody has tapped or typed here. */
  isTouched = false
  /** The network has lost something that the page has asked for. */
  isLacking = false
  /** What it shows is from before the app was away for minutes. */
  isOld = false
  /** What was kept of it, until the part takes it that it belongs to. */
  readonly former?: KeptPage
  /** It has begun, or nothing comes of it. */
  readonly opened: Promise<void>
  settle!: () => void
  private readonly question = shallowRef('')
  private readonly parts = new Map<string, () => unknown>()
  private isShown = false
  private readonly listeners = new Listeners<PageEvents>()
  private readonly offers: Record<string, (...args: any[]) => unknown> = {}
  private readonly timers = new Set<ReturnType<typeof setTimeout>>()

  constructor(
    readonly row: PageRow,
    readonly query: Query,
    private readonly stack: Stack,
    former?: KeptPage,
  ) {
    this.route = row.route
    this.former = former && { ...former, parts: { ...former.parts } }
    this.scrollTop = former?.scrollTop ?? 0
    this.opened = new Promise((resolve) => (this.settle = resolve))
    this.window = reactive({
      title: row.title,
      barColor: row.barColor ?? '#fff',
      textStyle: row.textStyle ?? 'black',
    })
    for (const hook of hooksOfEveryPage) {
      for (const [name, handler] of Object.entries(hook(this))) this.on(name as EventName, handler)
    }
  }

  get isTop(): boolean {
    return this.stack.top() === this
  }

  /** The text that the user is asked before he leaves by a back button; none when empty. */
  get leaveQuestion(): string {
    return this.question.value
  }
  set leaveQuestion(text: string) {
    this.question.value = text
  }

  on<Name extends EventName>(name: Name, handler: PageEvents[Name]): void {
    this.listeners.on(name, handler)
    this.countCards()
  }

  off<Name extends EventName>(name: Name, handler: PageEvents[Name]): void {
    this.listeners.off(name, handler)
    this.countCards()
  }

  private countCards(): void {
    for (const kind of ['share', 'shareTimeline'] as const)
      this.cards[kind] = this.listeners.to(kind).length > 0
  }

  fire<Name extends EventName>(name: Name, ...values: Parameters<PageEvents[Name]>): void {
    this.listeners.tell(name, ...values)
  }

  /** The card of the handler registered last, or nothing when the page has none. */
  async shareCard(kind: 'share' | 'shareTimeline'): Promise<ShareCard | undefined> {
    return this.listeners.to(kind).at(-1)?.()
  }

  /** The page is set up: it loads, and shows at once when nothing covers it. */
  start(): void {
    if (this.isLoaded || this.isClosed) return
    this.isLoaded = true
    this.fire('load', this.query)
    this.settle()
    if (this.isTop) this.show()
  }

  show(): void {
    if (!this.isLoaded || this.isShown || this.isClosed) return
    this.isShown = true
    const since = passedTime()
    this.fire('show')
    if (!this.isOld) return
    this.isOld = false
    if (!this.row.asOpened) this.after(SOON, () => this.fire('renew', since))
  }

  /** What a showing asks for is asked for again: most of what a page lacks comes by itself like this. */
  reconnect(): void {
    if (this.isShown) this.fire('show')
    this.fire('reconnect')
    fetchLostPictures()
    this.isLacking = false
  }

  hide(): void {
    if (!this.isShown) return
    this.isShown = false
    this.fire('hide')
  }

  close(): void {
    if (this.isClosed) return
    if (this.isLoaded) this.fire('unload')
    this.isClosed = true
    this.isShown = false
    this.settle()
    for (const timer of this.timers) clearTimeout(timer)
  }

  /**
   * What `read` answers is there again when the phone has loaded the app anew: `former` is what was kept.
   * Parts of one name are told apart by their order.
   */
  keep<T>(name: string, read: () => T | undefined): { former?: T; end: () => void } {
    let key = name
    while (this.parts.has(key)) key += "'"
    this.parts.set(key, read)
    const former = this.former?.parts[key] as T | undefined
    delete this.former?.parts[key]
    return { former, end: () => void this.parts.delete(key) }
  }

  /** What was typed and chosen here has been sent: it doesn't come back. */
  forgetParts(): void {
    this.parts.clear()
    if (this.former) this.former.parts = {}
  }

  record(): KeptPage {
    const { route, query, scrollTop } = this
    const parts = { ...this.former?.parts }
    for (const [name, read] of this.parts) {
      const value = read()
      if (value !== undefined) parts[name] = value
    }
    return { route, query, scrollTop, parts }
  }

  /** Writes fields by path (`query.merchantId`, `list[2].name`), here or from another page. */
  readonly setData = (changes: Record<string, unknown>, afterRefresh?: () => void): void => {
    if (this.isClosed) return
    // One that was open before the app began anew, and has not been looked at since.
    if (!this.isLoaded) return this.on('load', () => this.setData(changes, afterRefresh))
    this.isTouched = true
    for (const [path, value] of Object.entries(changes)) setPath(this.data, path, value)
    if (typeof afterRefresh === 'function') void nextTick(afterRefresh)
  }

  /** Offers functions to other pages by name. */
  offer(functions: Record<string, (...args: any[]) => unknown>): void {
    Object.assign(this.offers, functions)
  }

  /** Calls an offered function; where there is none, nothing happens. */
  async call(name: string, ...args: unknown[]): Promise<unknown> {
    return this.isClosed ? undefined : this.offers[name]?.(...args)
  }

  /** Goes back, but closes nothing than this page, however late it is called. */
  readonly back = (): void => {
    if (this.isTop) this.stack.goBack()
  }

  /** Runs `action` in `ms`, unless the page is closed by then. Answers how to call it off. */
  readonly after = (ms: number, action: () => void): (() => void) => {
    const callOff = this.every(ms, () => {
      callOff()
      action()
    })
    return callOff
  }

  /** Runs `action` every `ms` until the page is closed or the answered function is called. */
  readonly every = (ms: number, action: () => void): (() => void) => {
    if (this.isClosed) return () => {}
    const timer = setInterval(action, ms)
    this.timers.add(timer)
    return () => {
      clearInterval(timer)
      this.timers.delete(timer)
    }
  }

  /** An answer that comes after the page is gone ends with it. */
  readonly whileOpen = <T>(answer: Promise<T>): Promise<T> =>
    new Promise((resolve) => void answer.then((value) => this.isClosed || resolve(value)))

  readonly scrollTo = (top: number, duration = 300): void => {
    this.scroller?.scrollTo?.({ top, behavior: duration ? 'smooth' : 'instant' })
  }
}
