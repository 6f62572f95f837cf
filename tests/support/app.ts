import { createApp, nextTick, watch, type App as VueApp } from 'vue'
import { expect, vi } from 'vitest'
import { waitFor, within } from '@testing-library/dom'
import { createPlatform } from '@server/index'
import { tokens, people } from '@server/people'
import type { Fault } from '@server/faults'
import type { Platform } from '@server/platform'
import App from '@/app/App.vue'
import { registerComponents } from '@/app/components'
import { forgetConfig } from '@/app/config'
import { startUp } from '@/app/launch'
import { appState } from '@/app/state'
import { setAudioSpeed, stopAudio } from '@/kit/audioPlayer'
import { logOutOfChat } from '@/kit/chatClient'
import {
  currentPages,
  everyPage,
  recordPages,
  reLaunch,
  reopenPages,
  stack,
  stackVersion,
  tabPages,
  topPage,
  type Page,
} from '@/kit/pages'
import { dialogs, modals } from '@/kit/dialogs'
import { forgetLastBack } from '@/kit/leaving'
import { resetMessaging } from '@/kit/messaging'
import { forgetAhead } from '@/kit/network'
import { openScanner } from '@/kit/scanner'
import { clearStored } from '@/kit/storage'
import { openPlaceChooser } from '@/composables/placeChooser'
import { forgetSharing, forgetVisitorTokens, ownPages, setStorage } from '@/utils/request'
import './media'
import { endTimers } from './timers'

interface Start {
  /** The address that is opened: "/mine/address/address?isChoose=1". */
  route?: string
  query?: Record<string, unknown>
  /** Id of the person who is signed in already. */
  user?: number
  platform?: Platform
  /** What was open when the phone dropped the app, in place of a route. */
  pages?: ReturnType<typeof recordPages>
}

/** What could not be drawn or done. A test that provokes an error takes it out again. */
export const troubles: unknown[] = []

let running: { vue: VueApp; platform: Platform; callOff: () => void } | undefined

/** Starts the app against a platform of its own, in-process, and opens a page. */
export async function openApp(start: Start = {}) {
  const { route = '/pages/index/index', query, user, platform, pages } = start
  const server = platform ?? createPlatform()
  connect(server)
  if (user) signIn(server, user)
  ownPages()
  document.body.innerHTML = '<div id="app"></div>'
  // Two apps would both draw the one stack of pages.
  running?.callOff()
  running?.vue.unmount()
  const callOff = startUp()
  const vue = createApp(App).use(registerComponents)
  vue.config.warnHandler = (message) => {
    throw new Error(message)
  }
  // As for users: what cannot be drawn leaves its own place empty.
  vue.config.errorHandler = (error) => troubles.push(error)
  running = { vue, platform: server, callOff }
  if (!pages || !reopenPages(pages)) reLaunch(route, query)
  vue.mount('#app')
  await settled()
  return server
}

/** The phone has dropped the app, as it may while another one is open, and loads it anew. */
export async function loadAnew(): Promise<void> {
  const { platform } = running!
  const pages = JSON.parse(JSON.stringify(recordPages()))
  await closeApp()
  await openApp({ platform, pages })
}

/** Near midnight, and on the first of a month or year, little of the day or period is there yet. */
export function beAtNoonInJune(): void {
  const now = new Date(new Date().getFullYear(), 5, 15, 12)
  vi.useFakeTimers({ toFake: ['Date'], now })
}

/** Lets somebody be signed in, as if he had come back to the app. */
export function signIn(platform: Platform, id: number): void {
  const user = platform.rows(people).find((person) => person.id === id)
  if (!user) throw new Error(`nobody has the id ${id}`)
  const token = `user-${platform.newId()}`
  platform.rows(tokens).push({ token, uid: id })
  setStorage('AUTH_TOKEN', token)
  setStorage('userInfos', { ...user, token })
  ownPages()
}

const CODE = /^(id|status|mode|is[A-Z].*)$|Id$|[sS]tate$|[tT]ype$/

/** Half of the servers write ids, states, types and switches as text: here they do, in journeys not. */
const withTexts = (name: string, value: unknown) =>
  typeof value === 'number' && CODE.test(name) ? String(value) : value

/** Requests and uploads of the app end in this platform. */
export function connect(platform: Platform): void {
  platform.writes = withTexts
  vi.stubGlobal('fetch', (address: string, options?: RequestInit) => {
    if (/^(blob|data):/.test(address)) return realFetch(address, options)
    const { signal, ...rest } = options ?? {}
    const answer = platform.fetch(new Request(new URL(address, 'http://localhost'), rest))
    const waiting = new AbortController()
    const call = Promise.race([answer, aborted(signal), aborted(waiting.signal)])
    const over = () => underWay.delete(waiting)
    underWay.add(waiting)
    call.then(over, over)
    return call
  })
  vi.stubGlobal('XMLHttpRequest', uploadsTo(platform))
}

const realFetch = globalThis.fetch
const underWay = new Set<AbortController>()

/** A late answer belongs to the test that has asked; whoever waits for one that never comes is told so. */
async function answersCome(): Promise<void> {
  for (let tries = 0; underWay.size && tries < 10; tries++)
    await new Promise((resolve) => setTimeout(resolve, 10))
  for (const call of underWay) call.abort()
  await new Promise((resolve) => setTimeout(resolve, 0))
}

const aborted = (signal?: AbortSignal | null) =>
  new Promise<never>((_, reject) =>
    signal?.addEventListener('abort', () => reject(new Error('aborted'))),
  )

/** From now on calls to these paths get no answer, or all calls; `connect` mends it. */
export function cutOff(...paths: string[]): void {
  const answer = globalThis.fetch
  vi.stubGlobal('fetch', (address: string, options?: RequestInit) => {
    const { pathname } = new URL(address, 'http://localhost')
    const isLost = !paths.length || paths.includes(pathname)
    return isLost ? Promise.reject(new TypeError('offline')) : answer(address, options)
  })
}

/** The little that an upload asks of a request with progress. */
function uploadsTo(platform: Platform) {
  return class {
    status = 0
    responseText = ''
    upload: { onprogress?: (event: object) => void } = {}
    onload?: () => void
    onerror?: () => void
    private readonly headers: Record<string, string> = {}
    private address = ''
    open(_method: string, address: string) {
      this.address = address
    }
    setRequestHeader(name: string, value: string) {
      this.headers[name] = value
    }
    async send(body: FormData) {
      const { headers } = this
      const address = new URL(this.address, 'http://localhost')
      const request = new Request(address, { method: 'POST', headers, body })
      const answer = await platform.fetch(request)
      this.status = answer.status
      this.responseText = await answer.text()
      this.onload?.()
    }
  }
}
/** Where the page on top is drawn. One that was just closed stays for a moment more. */
const frame = () => topPage()?.scroller?.closest<HTMLElement>('.page-frame')
const isWaiting = () => !!frame()?.querySelector('.page-waiting')

/** Waits until the page is drawn and no call is under way. */
export async function settled(): Promise<void> {
  for (let still = 0; still < 4; still++) {
    const calls = running?.platform.calls.length
    await new Promise((resolve) => setTimeout(resolve, 0))
    await nextTick()
    if (isWaiting() || calls !== running?.platform.calls.length) still = 0
  }
}

/** The page that the user sees. */
export function screen() {
  const drawn = frame()
  if (!drawn) throw new Error(`no page is drawn, ${route()} is on top`)
  return within(drawn)
}

export const route = () => topPage()?.route
/** Routes of the open pages, the lowest first. */
export const routes = () => currentPages().map((page) => page.route)

/** The page on top shows again, as after a look at another one. */
export function comeBack(): void {
  topPage()!.hide()
  topPage()!.show()
}

/** What takes the taps: the sheet that offers a choice, else the page. */
function inFront() {
  const sheet = document.querySelector<HTMLElement>('.action-sheet')
  return sheet && dialogs.sheet ? within(sheet) : screen()
}

/** Taps what carries this text or name, once it is there. */
export async function tap(text: string | RegExp, index = 0): Promise<void> {
  const element = await waitFor(() => {
    const found = [...inFront().queryAllByText(text), ...inFront().queryAllByLabelText(text)][index]
    if (!found) throw new Error(`nothing to tap reads ${text}:\n${seen()}`)
    return found
  })
  element.click()
  await settled()
}

/** What a path was asked with, call by call. */
export const asked = (platform: Platform, path: string) =>
  platform.calls.filter((call) => call.path === path).map(({ data }) => data)

/** Two taps before the first can be answered. */
export const tapTwice = (text: string | RegExp, index = 0) =>
  Promise.all([tap(text, index), tap(text, index)])

export async function type(label: string | RegExp, text: string): Promise<void> {
  const field = await waitFor(
    () =>
      screen().queryAllByPlaceholderText(label)[0] ??
      // A dialog that asks for one thing has the same name as its field.
      screen()
        .queryAllByLabelText(label)
        .find((element) => !element.matches('[role=dialog]')) ??
      expect.fail(`no field is called ${label}:\n${seen()}`),
  )
  ;(field as HTMLInputElement).value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await nextTick()
}

/** All that the page shows now, blanks folded. */
export function seen(): string {
  const shown = frame()?.cloneNode(true) as Element | undefined
  shown?.querySelectorAll('.sr-only').forEach((word) => word.remove())
  return (shown?.textContent ?? '').replace(/\s+/g, ' ').trim()
}

/** Waits until the page reads this. */
export const sees = (text: string | RegExp) =>
  waitFor(() =>
    text instanceof RegExp ? expect(seen()).toMatch(text) : expect(seen()).toContain(text),
  )

/** Every toast of the test, the last one last: none is missed, however soon another took its place. */
export const toasts: string[] = []
watch(
  () => dialogs.notice,
  (notice) => notice?.kind === 'toast' && toasts.push(notice.text),
  { flush: 'sync' },
)
export const toast = () => toasts.at(-1) ?? ''
export const dialog = () => modals[0]

/** Presses a button of the dialog that is on the screen. */
export async function answer(button: 'confirm' | 'cancel'): Promise<void> {
  const modal = await waitFor(() => {
    if (!modals[0]) throw new Error('no dialog is open')
    return modals[0]
  })
  modal.settle({ confirm: button === 'confirm', cancel: button === 'cancel' })
  await settled()
}

/** Presses a button of the messaging platform's sheet. */
export async function consent(button: string): Promise<void> {
  const found = await waitFor(() => {
    const buttons = [...document.querySelectorAll<HTMLElement>('.messaging-sheet button')]
    const match = buttons.find(({ textContent }) => textContent?.trim() === button)
    if (!match) throw new Error(`the messaging platform offers no ${button}`)
    return match
  })
  found.click()
  await settled()
}

/** Holds a code that says this before the open scanner. */
export async function scan(text: string): Promise<void> {
  const scanner = await waitFor(() => openScanner.value ?? expect.fail('no scanner is open'))
  scanner.settle(text)
  await settled()
}

export const fault = (platform: Platform, of: Fault) => platform.faults.push(of)

/** What the app asks for a moment after its start would find a sign-in ended that a test ends. */
export const hasStarted = (platform: Platform) =>
  vi.waitFor(() => expect(platform.calls.map(({ path }) => path)).toContain('/api/customTab/page'))

/** Closes the app; what it has stored stays on the phone. */
export async function closeApp(): Promise<void> {
  const app = running
  running = undefined
  app?.callOff()
  app?.vue.unmount()
  closePages()
  vi.useRealTimers()
  void logOutOfChat()
  await answersCome()
  // A late refusal opens the sign-in page.
  closePages()
  stack.length = tabPages.length = modals.length = 0
  stackVersion.value++
  dialogs.notice = dialogs.sheet = openScanner.value = openPlaceChooser.value = undefined
  stopAudio()
  setAudioSpeed(1)
  resetMessaging()
  forgetAhead()
  forgetLastBack()
  forgetVisitorTokens()
  forgetSharing()
  forgetConfig()
  Object.assign(appState, JSON.parse(stateOfRun))
  unknownPaths.push(...(app?.platform.unknownPaths.splice(0) ?? []))
}
/** One that lies on no stack would go on asking, too, in whatever test follows. */
const openPages = new Set<Page>()
everyPage((page) => {
  openPages.add(page)
  return {}
})
function closePages(): void {
  openPages.forEach((page) => page.close())
  openPages.clear()
}
const stateOfRun = JSON.stringify(appState)

/**
 * After each test: puts back all that could outlive it, since the next one may be another file's. An
 * error fails the test that it happened in, as does a path that nobody built.
 */
export async function putBack(): Promise<void> {
  await closeApp()
  endTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
  for (const name of Reflect.ownKeys(navigator))
    if (!ownOfPhone.has(name)) Reflect.deleteProperty(navigator, name)
  clearStored()
  ownPages()
  document.body.innerHTML = ''
  toasts.length = 0
  const met = [...troubles.splice(0), ...unknownPaths.splice(0)]
  expect(met).toEqual([])
}
const ownOfPhone = new Set(Reflect.ownKeys(navigator))
const unknownPaths: string[] = []
