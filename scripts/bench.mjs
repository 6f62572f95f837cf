/** `npm run bench`: what the app costs on a cheap phone with a poor connection. Fails on no time. */
import { fileURLToPath } from 'node:url'
import { install } from './install.mjs'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))
install()

const HOME = 'pages/index/index'
const NEXT = 'topic/content/content'
const RUNS = 3

const { createServer } = await import('vite')
const code = await createServer({
  server: { middlewareMode: true, hmr: false, ws: false },
  appType: 'custom',
  logLevel: 'error',
})
const { buildApp, findBrowser, serveApp, slowDown, startBrowser, takePhone } =
  await code.ssrLoadModule('/tests/browser/phone.ts')
const { createPlatform } = await code.ssrLoadModule('/server/index.ts')
const { products } = await code.ssrLoadModule('/server/tables/product/products.ts')

const app = buildApp()
const served = await serveApp(app.folder, createPlatform())
const browser = await startBrowser(findBrowser())
const ask = async (path, headers) =>
  (await (await fetch(served.origin + path, { headers })).json()).data
const authorityToken = await ask('/api/access_token')
const ARTICLE = (await ask('/api/content/list', { authorityToken }))[0].title
try {
  const runs = []
  while (runs.length < RUNS) runs.push(await firstMinute())
  const median = (name) => runs.map((run) => run[name]).sort((a, b) => a - b)[RUNS >> 1]
  const [few, many] = await memoryAfter(5, 50)
  const { dropped, frames } = await flingThrough(2000)
  const table = {
    'script until the home tab shows its goods': `${median('script').toFixed(0)} kB`,
    'everything until then': `${median('everything').toFixed(0)} kB`,
    'time until then': `${(median('goods') / 1000).toFixed(1)} s`,
    "from a tap to the next page's frame": `${median('frame').toFixed(0)} ms`,
    'from the tap to its content': `${median('content').toFixed(0)} ms`,
    'memory after 5 opened and closed pages': `${few.toFixed(1)} MB`,
    'memory after 50': `${many.toFixed(1)} MB`,
    'frames dropped in a list of 2000 products': `${dropped} of ${frames}`,
  }
  for (const [what, value] of Object.entries(table)) console.log(what.padEnd(44), value.padStart(8))
} finally {
  await browser.close()
  served.close()
  app.remove()
  await code.close()
}

/** A new user opens the app, waits for its goods and taps an article. */
async function firstMinute() {
  const phone = await takePhone(browser, served.origin)
  const page = await phone.newPage()
  await slowDown(page)
  const finished = []
  page.on('requestfinished', (request) => finished.push(request))
  await page.goto(served.origin, { waitUntil: 'commit' })
  const { content: goods } = await page.evaluate(timesUntil, { route: HOME, text: '￥' })
  const files = await Promise.all(finished.map(weigh))
  const sum = (chosen) => chosen.reduce((total, { kB }) => total + kB, 0)

  const article = page.getByText(ARTICLE).first()
  await article.scrollIntoViewIfNeeded()
  // Somebody reads before he taps.
  await page.waitForTimeout(5000)
  const opening = page.evaluate(timesUntil, { route: NEXT, text: ARTICLE, afterTap: true })
  await article.tap()
  const { frame, content } = await opening
  await phone.close()
  const script = sum(files.filter(({ isScript }) => isScript))
  return { script, everything: sum(files), goods, frame, content }
}

async function weigh(request) {
  const { responseHeadersSize, responseBodySize } = await request.sizes()
  const isScript = new URL(request.url()).pathname.endsWith('.js')
  return { isScript, kB: (responseHeadersSize + responseBodySize) / 1000 }
}

/**
 * Runs in the page and looks frame by frame: when the page of `route` stands and when it reads
 * `text`, in ms since the app was asked for or, with `afterTap`, since the next tap.
 */
function timesUntil({ route, text, afterTap }) {
  return new Promise((resolve, reject) => {
    let start = 0
    let frame
    const look = () => {
      const page = document.querySelector(`[data-route="${route}"]`)
      const now = performance.now() - start
      if (page) frame ??= now
      if (page?.textContent.includes(text)) resolve({ frame, content: now })
      else if (now > 60_000) reject(new Error(`${route} does not show ${text}`))
      else requestAnimationFrame(look)
    }
    if (!afterTap) return look()
    const options = { capture: true, once: true }
    addEventListener('click', (tap) => ((start = tap.timeStamp), look()), options)
  })
}

/** MB that the page holds after it has opened and closed so many others. */
async function memoryAfter(...counts) {
  const phone = await takePhone(browser, served.origin)
  const page = await phone.newPage()
  const tools = await phone.newCDPSession(page)
  await page.goto(served.origin)
  const held = []
  for (let opened = 1; opened <= Math.max(...counts); opened++) {
    await page.getByText(ARTICLE).first().tap()
    const next = page.locator(`[data-route="${NEXT}"]`)
    await next.getByText(ARTICLE).first().waitFor()
    await next.getByLabel('返回').tap()
    await next.waitFor({ state: 'detached' })
    if (!counts.includes(opened)) continue
    await page.requestGC()
    const { usedSize } = await tools.send('Runtime.getHeapUsage')
    held.push(usedSize / 1e6)
  }
  await phone.close()
  return held
}

/** Scrolls through a list so long, while its last rows still come. */
async function flingThrough(length) {
  const platform = createPlatform()
  const rows = platform.rows(products)
  const some = [...rows]
  while (rows.length < length)
    rows.push({ ...some[rows.length % some.length], id: 1e6 + rows.length })
  const mall = await serveApp(app.folder, platform)
  const phone = await takePhone(browser, mall.origin)
  const page = await phone.newPage()
  await page.goto(`${mall.origin}/#/product/list/list`)
  const loaded = () =>
    platform.calls.filter(({ path }) => path.endsWith('/product/list')).length * 10
  while (loaded() < length - 100) await page.evaluate(toTheEnd)
  const tools = await phone.newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const times = await page.evaluate(async () => {
    const list = document.querySelector('.page-scroller')
    const frame = () => new Promise(requestAnimationFrame)
    const times = [await frame()]
    for (const step of [-60, 60]) {
      for (let count = 0; count < 300; count++) {
        list.scrollBy(0, step)
        times.push(await frame())
      }
    }
    return times
  })
  await phone.close()
  mall.close()
  const gaps = times.slice(1).map((time, index) => time - times[index])
  const dropped = gaps.reduce((sum, gap) => sum + Math.max(0, Math.round(gap / (1000 / 60)) - 1), 0)
  return { dropped, frames: gaps.length }
}

async function toTheEnd() {
  const list = document.querySelector('.page-scroller')
  list?.scrollTo(0, list.scrollHeight)
  await new Promise(requestAnimationFrame)
}
