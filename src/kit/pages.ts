import { shallowReactive, shallowRef } from 'vue'
import { Page, type KeptPage, type Query } from './openPage'
import type { PageRow } from './pageRow'
import { findPage, homeAddress, pageRow, type Target } from './routes'

export { everyPage, type Page, type Query } from './openPage'

/** The open pages, the one that the user sees last. A tab page is always the lowest. */
export const stack = shallowReactive<Page[]>([])
/** Tab pages that were opened once; they stay while the user moves about. */
export const tabPages = shallowReactive<Page[]>([])
/** Counts the changes of the stack, for those who follow it. */
export const stackVersion = shallowRef(0)
/** Whether the last step slides: a page in place of another stands there at once. */
export const slides = shallowRef(true)

export const topPage = (): Page | undefined => stack.at(-1)
export const currentPages = (): readonly Page[] => stack

/** The page `steps` below the given one, or below the top one. */
export function pageBelow(page = topPage(), steps = 1): Page | undefined {
  const index = page ? stack.indexOf(page) : -1
  return index < steps ? undefined : stack[index - steps]
}

/** A page that can lie on the stack. */
export const newPage = (row: PageRow, query: Query = {}, former?: KeptPage): Page =>
  new Page(row, query, { top: topPage, goBack: navigateBack }, former)

// Steps from page to page

/** Opens a page on top. Typed texts, titles and addresses travel in `query`, not in the route. */
export function navigateTo(address: string, query?: Record<string, unknown>): boolean {
  const target = find(address, query)
  if (!target) return false
  if (target.row.tab) return openTab(target)
  if (isSecondTap(target)) return false
  topPage()?.hide()
  stack.push(newPage(target.row, target.query))
  return changed()
}

/** Opens a page in place of the current one. */
export function redirectTo(address: string, query?: Record<string, unknown>): boolean {
  const target = find(address, query)
  if (!target) return false
  if (target.row.tab) return openTab(target)
  const former = topPage()
  if (former) leave(former)
  stack.push(newPage(target.row, target.query))
  return changed({ isInPlace: true })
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
  const page = newPage(target.row, target.query)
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

/** Time has passed unseen: what the open pages show is read anew, each as soon as it shows. */
export function agePages(): void {
  for (const page of new Set([...stack, ...tabPages])) page.isOld = page.isLoaded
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
    const page = kept ?? newPage(row, query, formerTab(row))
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

function changed({ isInPlace = false } = {}): true {
  slides.value = !isInPlace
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
    const page = newPage(row!, kept.query, kept)
    if (row!.tab) tabPages.push(page)
    stack.push(page)
  }
  return changed()
}
