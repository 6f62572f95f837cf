import { expect, inject, type TestContext } from 'vitest'
import type { Locator, Page } from 'playwright-core'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { stores } from '@server/tables/store/stores'
import { ahead, moveClock } from './clock'
import {
  joinBrowser,
  lag,
  serveApp,
  signIn,
  slowDown,
  takePhone,
  type Phone,
  type Served,
} from './phone'

/** The platform of this journey: new, and reachable from the test. */
export let platform: Platform
let served: Served

/** What went wrong in the browser. */
const troubles: string[] = []

/** What the browser says where a test breaks the network. */
const PROVOKED = /net::ERR_(FAILED|CONNECTION_FAILED|INTERNET_DISCONNECTED)|fetching the script/

if (ahead) moveClock(ahead)

/** All files of a worker use it. */
const browser = await joinBrowser(inject('browser'))

export async function beginTest(): Promise<void> {
  platform = createPlatform()
  // Journeys go on at night, too.
  for (const store of platform.rows(stores)) store.businessTime = '00:00-23:59'
  served = await serveApp(inject('app'), platform)
}

/** Puts away what a test has used; what it has met fails it. */
export async function endTest({ task }: TestContext): Promise<void> {
  const pages = browser.contexts().flatMap((context) => context.pages())
  if (task.result?.state === 'fail' && pages[0]) await picture(pages[0], `failed ${task.name}`)
  for (const context of browser.contexts()) await context.close()
  served.close()
  const met = [...troubles.splice(0), ...platform.unknownPaths.splice(0)]
  if (met.length) throw new Error(`The browser or the server met errors:\n${met.join('\n')}`)
}

export interface Opening extends Pick<Phone, 'width' | 'keepsNothing'> {
  /** Route and query: "/product/detail/detail?id=1"; the home tab when missing. */
  path?: string
  /** The id of one of the platform's people. */
  signedInAs?: number
  /** On a slow phone and a slow network. */
  slow?: boolean
}

/** Opens the app on a phone of its own. */
export async function openApp(opening: Opening = {}): Promise<Page> {
  const { path = '/', signedInAs, width, slow, keepsNothing } = opening
  const stored = signedInAs === undefined ? {} : signIn(platform, served.origin, signedInAs)
  const phone = { width, stored, still: true, keepsNothing }
  const context = await takePhone(browser, served.origin, phone)
  await context.addInitScript(noteMessages)
  context.setDefaultTimeout(30_000)
  context.on('weberror', (event) => troubles.push(String(event.error())))
  context.on('console', (message) => {
    if (message.type() !== 'error' || PROVOKED.test(message.text())) return
    troubles.push(`${message.text()} ${message.location().url}`)
  })
  const page = seeingTopPage(await context.newPage())
  if (slow) await slowDown(page)
  await page.goto(`${served.origin}/#${path}`)
  return page
}

/** Another window of the app on the same phone. */
export async function openWindow(page: Page, path: string): Promise<Page> {
  const other = seeingTopPage(await page.context().newPage())
  await other.goto(`${served.origin}/#${path}`)
  return other
}

const OTHER_PAGES = ['.page-frame.covered', '.page-frame.page-leave-active']

/** The page on top; one that was just closed still slides away over it. */
export const topPage = (page: Page): Locator =>
  page.locator(`.page-frame:not(${OTHER_PAGES.join()})`)

/** The page below stays in the document: what is looked for by its words is what the user sees. */
function seeingTopPage(page: Page): Page {
  const uncovered = page.locator(`:not(${OTHER_PAGES.map((other) => `${other} *`).join()})`)
  for (const way of ['getByText', 'getByLabel', 'getByRole', 'getByPlaceholder'] as const) {
    const find = page[way].bind(page) as (...words: unknown[]) => Locator
    page[way] = (...words: unknown[]) => find(...words).and(uncovered)
  }
  return page
}

/** Taps the button of this name that stands last on the page. */
export const press = (page: Page, name: string | RegExp) =>
  topPage(page).getByRole('button', { name }).last().tap()

/**
 * Presses a button of the web page that the app shows, once the page around it has come to rest. By a click,
 * since some browsers let a touch land too high there.
 */
export async function pressInside(page: Page, name: string | RegExp): Promise<void> {
  const button = page.frameLocator('iframe').getByRole('button', { name }).first()
  await button.waitFor()
  await topPage(page).evaluate((frame) =>
    Promise.all(frame.getAnimations().map(({ finished }) => finished)),
  )
  await button.click()
}

/**
 * Waits until all is there that the page asks for, as before an order: a sum that changes after the tap has to
 * be read first.
 */
export async function callsRest(page: Page, { calls } = platform): Promise<void> {
  for (let heard = -1; heard !== calls.length;) {
    heard = calls.length
    // A call is noted once it has taken its time.
    await page.waitForTimeout(200 + lag)
    // A busy phone has yet to read the answers, and to ask on. One that draws nothing may never say it rests.
    await page.evaluate(
      () => new Promise((resolve) => requestIdleCallback(resolve, { timeout: 1000 })),
    )
  }
}

export async function submitOrder(page: Page, on = platform): Promise<void> {
  await topPage(page).getByRole('button', { name: '提交订单' }).waitFor()
  await callsRest(page, on)
  await press(page, '提交订单')
}

/** Follows a link inside the running app. */
export const follow = (page: Page, route: string) =>
  page.evaluate((hash) => (location.hash = hash), `#${route}`)

/** The address follows a moment after the page that it names. */
export const expectRoute = (page: Page, route: string) =>
  expect.poll(() => page.url()).toContain(`#/${route}`)

declare const messages: string[]

/** In the browser: keeps what the app's messages say, since they are gone after two seconds. */
function noteMessages() {
  const texts: string[] = []
  Object.assign(window, { messages: texts })
  let shown = ''
  const look = () => {
    const text = document.querySelector('.notice')?.textContent.trim() ?? ''
    if (text && text !== shown) texts.push(text)
    shown = text
  }
  const all = { subtree: true, childList: true, characterData: true }
  new MutationObserver(look).observe(document, all)
}

/** Waits until the user is told this, or was since the last message that was waited for. */
export const isTold = (page: Page, text: string) =>
  page.waitForFunction((words) => {
    const place = messages.findIndex((message) => message.includes(words))
    return place >= 0 && messages.splice(0, place + 1)
  }, text)

/** Draws a name as a finger would. */
export async function drawName(page: Page) {
  const pad = page.getByLabel('签名区域')
  // Once the page has slid in.
  await pad.hover()
  const { x, y } = (await pad.boundingBox())!
  for (const [left, top] of [
    [60, 80],
    [170, 110],
  ] as const) {
    await page.mouse.move(x + left, y + top)
    await page.mouse.down()
    for (let step = 1; step < 24; step++)
      await page.mouse.move(x + left + step * 4, y + top + Math.sin(step / 2.5) * 50)
    await page.mouse.up()
  }
}

/** The network breaks: the server hears the next call of a path, but its answer is lost. */
export const loseAnswer = (page: Page, path: string) =>
  page.route(
    (url) => url.pathname === path,
    async (route) => {
      await route.fetch()
      await route.abort('connectionfailed')
    },
    { times: 1 },
  )

/** Saves what the screen shows, with its pictures, under tests/browser/pictures. */
export async function picture(page: Page, name: string): Promise<void> {
  await page.waitForFunction(picturesStand)
  await page.screenshot({ path: `tests/browser/pictures/${name}.png`, animations: 'disabled' })
}

/** Whether those have come that can be seen: what a carousel or a scrolled list hides isn't fetched yet. */
const picturesStand = () =>
  new Promise<boolean>((resolve) => {
    // What a page below has not fetched by now waits until it is seen again.
    const coming = [...document.images].filter(
      (image) => !image.complete && !image.closest('.page-frame.covered'),
    )
    if (!coming.length) return resolve(true)
    const observer = new IntersectionObserver((entries) => {
      observer.disconnect()
      resolve(!entries.some(({ intersectionRatio }) => intersectionRatio > 0))
    })
    for (const image of coming) observer.observe(image)
  })
