import { nextTick, reactive, shallowReactive, shallowRef } from 'vue'
import { Listeners } from './listeners'
import type { PageRow } from './pageRow'
import { fetchLostPictures } from './lostPictures'
import { findPage, homeAddress, pageRow, type Target } from './routes'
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

let lastId = 0
const hooksOfEveryPage: ((page: Page) => Partial<PageEvents>)[] = []

/** A page of the stack: its fields, its events and what ends with it. */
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
  /** What parts of the page say in place of what they can't show; "" while they don't know yet. */
  readonly excuses = new Set<() => string | undefined>()
  /** The element that scrolls, once the page is drawn. */
  scroller?: HTMLElement
  scrollTop: number
  isClosed = false
  isLoaded = false
  /** Somebody has tapped or typed here. */
  isTouched = false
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
    return topPage() === this
  }

  /** The text that the user is asked before he leaves by a back button; none when empty. */
  get leaveQuestion(): string {
    return this.question.value
  }
  set leaveQuestion(text: string) {
    this.question.value = text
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
    this.fire('show')
  }

  /** Whether the network has lost something that the page has asked for. */
  isLacking = false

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
    if (this.isTop) navigateBack()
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

// The stack

/** The open pages, the one that the user sees last. A tab page is always the lowest. */
export const stack = shallowReactive<Page[]>([])
/** Tab pages that were opened once; they stay while the user moves about. */
export const tabPages = shallowReactive<Page[]>([])
/** Counts the changes of the stack, for those who follow it. */
export const stackVersion = shallowRef(0)

export const topPage = (): Page | undefined => stack.at(-1)
export const currentPages = (): readonly Page[] => stack

/** The page `steps` below the given one, or below the top one. */
export function pageBelow(page = topPage(), steps = 1): Page | undefined {
  const index = page ? stack.indexOf(page) : -1
  return index < steps ? undefined : stack[index - steps]
}

/** Adds handlers to every page, run before the page's own. */
export function everyPage(hook: (page: Page) => Partial<PageEvents>): void {
  hooksOfEveryPage.push(hook)
}

// Steps from page to page

/** Opens a page on top. Typed texts, titles and addresses travel in `query`, not in the route. */
export function navigateTo(address: string, query?: Record<string, unknown>): boolean {
  const target = find(address, query)
  if (!target) return false
  if (target.row.tab) return openTab(target)
  if (isSecondTap(target)) return false
  topPage()?.hide()
  stack.push(new Page(target.row, target.query))
  return changed()
}

/** Opens a page in place of the current one. */
export function redirectTo(address: string, query?: Record<string, unknown>): boolean {
  const target = find(address, query)
  if (!target) return false
  if (target.row.tab) return openTab(target)
  const former = topPage()
  if (former) leave(former)
  stack.push(new Page(target.row, target.query))
  return changed()
}

/** Closes every page and opens the one given. */
export function reLaunch(address: string, query?: Record<string, unknown>): boolean {
  const target = find(address, query)
  if (!target) return false
  for (const page of [...stack].reverse()) page.close()
  for (const page of tabPages) page.close()
  stack.length = 0
  tabPages.length = 0
  forgetTabs()
  const page = new Page(target.row, target.query)
  if (target.row.tab) tabPages.push(page)
  stack.push(page)
  return changed()
}

/** Goes to one of the tab pages and closes every other page. */
export function switchTab(address: string): boolean {
  const target = find(address)
  if (!target) return false
  if (!target.row.tab) {
    console.warn(`no tab page: ${target.row.route}`)
    return false
  }
  return openTab(target)
}

/** Closes the top pages. The only page, when it is no tab page, gives way to the home tab. */
export function navigateBack(steps = 1): boolean {
  if (stack.length <= 1) return topPage()?.row.tab || !topPage() ? false : reLaunch(homeAddress())
  for (let count = Math.min(steps, stack.length - 1); count > 0; count--) leave(stack.at(-1)!)
  topPage()?.show()
  return changed()
}

/** Closes the page below the given one: what was begun there is finished. */
export function closeBelow(page: Page): void {
  const below = pageBelow(page)
  if (!below) return
  leave(below)
  changed()
}

/** Closes every page but the top one. */
export function closeOthers(): void {
  const top = topPage()
  forgetTabs()
  for (const pages of [stack, tabPages]) {
    for (const page of pages) if (page !== top) page.close()
    const isThere = top && pages.includes(top)
    pages.splice(0, pages.length, ...(isThere ? [top] : []))
  }
  changed()
}

/** The steps by name, for messages and records that carry the name as text. */
export const routerSteps = { navigateTo, redirectTo, reLaunch, switchTab, navigateBack }

const find = (address: string, query?: Record<string, unknown>): Target | undefined =>
  findPage(address, query, topPage()?.route)

function leave(page: Page): void {
  page.close()
  stack.splice(stack.indexOf(page), 1)
  const tab = tabPages.indexOf(page)
  if (tab >= 0) tabPages.splice(tab, 1)
}

function openTab({ row, query }: Target): boolean {
  while (topPage() && !topPage()!.row.tab) leave(topPage()!)
  const kept = tabPages.find((page) => page.route === row.route)
  if (topPage() !== kept || !kept) {
    topPage()?.hide()
    const page = kept ?? new Page(row, query, formerTab(row))
    if (!kept) tabPages.push(page)
    stack.splice(0, stack.length, page)
  }
  topPage()!.show()
  return changed()
}

let lastOpened = { text: '', time: 0 }

/** Two taps that both open the same page within a moment open it once. */
function isSecondTap({ row, query }: Target): boolean {
  const text = row.route + JSON.stringify(query)
  const time = performance.now()
  const again =
    text === lastOpened.text && time - lastOpened.time < 400 && topPage()?.route === row.route
  lastOpened = { text, time }
  return again
}

function changed(): true {
  stackVersion.value++
  return true
}

// What is open comes back when the phone has loaded the app anew

/** Tab pages that were open when the phone loaded the app anew, until they are opened again. */
let formerTabs: KeptPage[] = []
const formerTab = ({ route }: PageRow) => formerTabs.find((tab) => tab.route === route)
export const forgetTabs = (): void => void (formerTabs = [])

/** What is open, the page on top last, and what is kept of the other tabs. */
export function recordPages(): { pages: KeptPage[]; tabs: KeptPage[] } {
  const others = tabPages.filter((page) => !stack.includes(page)).map((page) => page.record())
  const opened = new Set(tabPages.map((page) => page.route))
  return {
    pages: stack.map((page) => page.record()),
    tabs: [...formerTabs.filter(({ route }) => !opened.has(route)), ...others],
  }
}

/** Opens the pages again that were open when the phone loaded the app anew; answers whether it could. */
export function reopenPages({ pages, tabs }: ReturnType<typeof recordPages>): boolean {
  const found = pages.map((kept) => ({ kept, row: pageRow(kept.route) }))
  if (!found.length || found.some(({ row }, place) => !row || (row.tab && place > 0))) return false
  formerTabs = tabs
  for (const { kept, row } of found) {
    const page = new Page(row!, kept.query, kept)
    if (row!.tab) tabPages.push(page)
    stack.push(page)
  }
  return changed()
}
