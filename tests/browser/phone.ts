import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { serve, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import {
  chromium,
  type Browser,
  type BrowserContext,
  type BrowserServer,
  type Page,
} from 'playwright-core'
import { needsToken } from '@server/answering'
import { people, tokens } from '@server/people'
import type { Platform } from '@server/platform'
import { OUTSIDE } from '@server/table'
import { ahead, moveClock } from './clock'

/** How many ms every call to the platform takes longer than here. */
export const lag = Number(process.env.LAG ?? 0)

/** The built app in a folder of its own, so that runs side by side never meet. */
export function buildApp(
  settings: Record<string, string> = {},
  base = '/',
): { folder: string; remove: () => void } {
  const folder = mkdtempSync(join(tmpdir(), 'morvane-app-'))
  const { NODE_ENV: _, VITEST: __, ...env } = process.env
  const vite = 'node_modules/vite/bin/vite.js'
  const options = ['--base', base, '--outDir', folder, '--emptyOutDir', '--logLevel', 'error']
  execFileSync(process.execPath, [vite, 'build', '--bypass-lock', ...options], {
    env: { ...env, ...settings },
    stdio: 'inherit',
  })
  return { folder, remove: () => rmSync(folder, { recursive: true, force: true }) }
}

/** The path of a browser; it is installed when there is none and it may be. */
export const findBrowser = (): string =>
  execFileSync(process.execPath, ['scripts/browser.mjs'], {
    encoding: 'utf8',
    stdio: ['ignore', 'pipe', 'inherit'],
  }).trim()

export interface Served {
  /** The origin of the app, without a slash at its end. */
  origin: string
  close: () => void
}

/** Serves the built app and a platform on a free port, compressed as on a real host. */
export function serveApp(folder: string, platform: Platform): Promise<Served> {
  const app = new Hono()
  app.use(compress())
  app.use(
    serveStatic({
      root: folder,
      onFound(path, context) {
        if (path.includes('/assets/'))
          context.header('cache-control', 'max-age=31536000, immutable')
      },
    }),
  )
  app.all('*', async ({ req }) => {
    if (lag && needsToken(req.path)) await setTimeout(lag)
    return platform.fetch(req.raw)
  })
  return listen(app)
}

export async function listen({ fetch }: Pick<Hono, 'fetch'> | Platform): Promise<Served> {
  const server = await new Promise<ServerType>((resolve) => {
    const started = serve({ fetch, port: 0, hostname: '127.0.0.1' }, () => resolve(started))
  })
  return {
    origin: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () => {
      server.close()
      if ('closeAllConnections' in server) server.closeAllConnections()
    },
  }
}

const options = (path: string) => ({
  executablePath: path,
  args: ['--disable-gpu', '--disable-quic'],
})
export const startBrowser = (path: string): Promise<Browser> => chromium.launch(options(path))

/** A browser that several processes use side by side, each with phones of its own. */
export const shareBrowser = (path: string): Promise<BrowserServer> =>
  chromium.launchServer(options(path))
export const joinBrowser = (address: string): Promise<Browser> => chromium.connect(address)

export interface Phone {
  /** In CSS pixels; from 600 on it is a desktop browser. */
  width?: number
  /** What the browser's storage holds, key by key, before the app starts. */
  stored?: Record<string, unknown>
  /** Its owner wants nothing to slide: what is tapped stands where it will stay. */
  still?: boolean
  /** Its browser keeps no app, as those inside of other apps do. */
  keepsNothing?: boolean
}

export async function takePhone(
  browser: Browser,
  origin: string,
  { width = 390, stored = {}, still, keepsNothing }: Phone = {},
): Promise<BrowserContext> {
  const localStorage = Object.entries(stored).map(([name, value]) => ({
    name,
    value: JSON.stringify(value),
  }))
  const isPhone = width < 600
  const context = await browser.newContext({
    viewport: { width, height: 844 },
    deviceScaleFactor: isPhone ? 2 : 1,
    isMobile: isPhone,
    hasTouch: isPhone,
    locale: 'zh-CN',
    serviceWorkers: keepsNothing ? 'block' : 'allow',
    reducedMotion: still ? 'reduce' : 'no-preference',
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
  if (ahead) await context.addInitScript(moveClock, ahead)
  return context
}

/** What the app keeps of a person who has signed in. */
export function signIn(platform: Platform, origin: string, id: number): Record<string, unknown> {
  const person = platform.rows(people).find((row) => row.id === id)
  if (!person) throw new Error(`nobody on the platform has the id ${id}`)
  const token = `journey-${id}`
  platform.rows(tokens).push({ token, uid: id })
  const outside = origin.replace('localhost', '127.0.0.1')
  const known = JSON.parse(JSON.stringify(person).replaceAll(OUTSIDE, outside))
  return { prd_AUTH_TOKEN: token, prd_userInfos: known }
}

/**
 * The network loses what is asked for at such addresses, and says so `after` some ms, until the answered
 * function mends it. They go through here for good: older browsers hang on what is under way when that ends.
 */
export async function lose(
  page: Page,
  addresses: string | RegExp | ((address: URL) => boolean),
  after = 0,
): Promise<() => void> {
  let isMended = false
  await page.route(addresses, async (route) => {
    if (isMended) return route.continue()
    await setTimeout(after)
    return route.abort('connectionfailed')
  })
  return () => void (isMended = true)
}

/** A cheap phone on a poor connection: a quarter of the speed, 1.6 Mbit/s, 150 ms a round trip. */
export async function slowDown(page: Page): Promise<void> {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await tools.send('Network.enable')
  await tools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 1_600_000 / 8,
    uploadThroughput: 750_000 / 8,
  })
}
