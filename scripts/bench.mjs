/**
 * `npm run bench`: what the app costs on a cheap phone with a poor connection. Fails on no time.
 * `npm run bench pages` opens every page by its link instead, and names the slowest; `npm run bench
 * pages mine/` only those whose route begins so.
 */
import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { install } from './install.mjs'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))
install()

const HOME = 'pages/index/index'
const NEXT = 'topic/content/content'
const RUNS = 3
const CUSTOMER = 1001
/** So many ms a page has to show something. */
const PATIENCE = 20_000
const LINKS = {
  'a product': 'product/detail/detail?id=2001',
  'the mall': 'pages/shop/index',
  "a merchant's home": 'merchant/merchantDetail/index?id=12',
}

const { createServer } = await import('vite')
const code = await createServer({
  server: { middlewareMode: true, hmr: false, ws: false },
  appType: 'custom',
  logLevel: 'error',
})
const { buildApp, findBrowser, serveApp, signIn, slowDown, startBrowser, takePhone } =
  await code.ssrLoadModule('/tests/browser/phone.ts')
const { createPlatform } = await code.ssrLoadModule('/server/index.ts')
const { products } = await code.ssrLoadModule('/server/tables/product/products.ts')

const app = buildApp()
const platform = createPlatform()
const served = await serveApp(app.folder, platform)
const browser = await startBrowser(findBrowser())
const ask = async (path, headers) =>
  (await (await fetch(served.origin + path, { headers })).json()).data
const authorityToken = await ask('/api/access_token')
const ARTICLE = (await ask('/api/content/list', { authorityToken }))[0].title
try {
  const [, , what, start] = process.argv
  if (what === 'pages') await everyPage(start)
  else await everyFigure()
} finally {
  await browser.close()
  served.close()
  app.remove()
  await code.close()
}

async function everyFigure() {
  const runs = []
  while (runs.length < RUNS) runs.push(await firstMinute(1000))
  const median = (name) => runs.map((run) => run[name]).sort((a, b) => a - b)[RUNS >> 1]
  const reader = await firstMinute(5000)
  const links = []
  for (const [name, link] of Object.entries(LINKS)) {
    const opened = []
    while (opened.length < RUNS) opened.push(await openLink(link))
    links.push([name, opened.sort((one, other) => one.time - other.time)[RUNS >> 1]])
  }
  const [few, many] = await memoryAfter(5, 50)
  const { dropped, frames } = await flingThrough(2000)
  print({
    'script until the home tab shows its goods': `${median('script').toFixed(0)} kB`,
    'everything until then': `${median('everything').toFixed(0)} kB`,
    'time until then': `${(median('goods') / 1000).toFixed(1)} s`,
    'time until the pictures in view stand, too': `${(median('pictures') / 1000).toFixed(1)} s`,
    "a tap 1 s later: the next page's frame after": `${median('frame').toFixed(0)} ms`,
    'its content after': `${median('content').toFixed(0)} ms`,
    'the same 5 s later': `${reader.content.toFixed(0)} ms`,
    ...Object.fromEntries(links.map(([name, opened]) => [`${name} by its link`, told(opened)])),
    'memory after 5 opened and closed pages': `${few.toFixed(1)} MB`,
    'memory after 50': `${many.toFixed(1)} MB`,
    'frames dropped in a list of 2000 products': `${dropped} of ${frames}`,
  })
}

function print(table) {
  for (const [what, value] of Object.entries(table)) console.log(what.padEnd(46), value)
}

function told({ time, script, files }) {
  return `${(time / 1000).toFixed(1)} s, ${script.toFixed(0)} kB in ${files} script files`
}

/** Several at a time, or it would take an hour: only how pages compare says something. */
async function everyPage(start = '') {
  const { pageTable } = await code.ssrLoadModule('/src/app/pageTable.ts')
  const isBuilt = ({ route }) => route.startsWith(start) && existsSync(`src/views/${route}.vue`)
  const routes = pageTable.filter(isBuilt)
  const opened = []
  const openNext = async () => {
    for (let row = routes.pop(); row; row = routes.pop())
      opened.push({ route: row.route, ...(await openLink(`${row.route}?id=1`)) })
  }
  await Promise.all([openNext(), openNext(), openNext()])
  // Some show an outside page that only a real link names.
  const read = opened.filter(({ time }) => time < PATIENCE)
  const most = Math.max(...read.map(({ files }) => files))
  console.log(`${read.length} pages, none with more than ${most} script files; the slowest:`)
  read.sort((one, other) => other.time - one.time)
  print(Object.fromEntries(read.slice(0, 10).map((page) => [page.route, told(page)])))
}

/** A customer opens a page by its link: the time until it reads something, and the script until it rests. */
async function openLink(link) {
  const stored = signIn(platform, served.origin, CUSTOMER)
  const phone = await takePhone(browser, served.origin, { stored })
  const page = await phone.newPage()
  await slowDown(page)
  const finished = []
  page.on('requestfinished', (request) => finished.push(request))
  await page.goto(`${served.origin}/#/${link}`, { waitUntil: 'commit' })
  const time = await page.evaluate(timeUntilRead, PATIENCE).catch(() => Infinity)
  const scripts = (await Promise.all(finished.map(weigh))).filter(({ isScript }) => isScript)
  await phone.close()
  const script = scripts.reduce((total, { kB }) => total + kB, 0)
  return { time, script, files: scripts.length }
}

/** Runs in the page: ms until the page on top shows something and nothing on it is loading, at last `most`. */
function timeUntilRead(most) {
  return new Promise((resolve) => {
    const look = () => {
      const content = document.querySelector('.page-frame:not(.covered) .page-content')
      const isDrawn = content?.innerText.trim() || content?.querySelector('input, iframe')
      const isRead = isDrawn && !content.querySelector('[aria-label="加载中"]')
      const now = performance.now()
      if (isRead || now > most) resolve(now)
      else requestAnimationFrame(look)
    }
    look()
  })
}

/** A new user opens the app, waits for its goods and taps an article `pause` ms later. */
async function firstMinute(pause) {
  const phone = await takePhone(browser, served.origin)
  const page = await phone.newPage()
  await slowDown(page)
  const finished = []
  page.on('requestfinished', (request) => finished.push(request))
  await page.goto(served.origin, { waitUntil: 'commit' })
  const { content: goods } = await page.evaluate(timesUntil, { route: HOME, text: '￥' })
  const untilThen = [...finished]
  const pictures = await page.evaluate(timeOfPictures)
  const files = await Promise.all(untilThen.map(weigh))
  const sum = (chosen) => chosen.reduce((total, { kB }) => total + kB, 0)

  const article = page.getByText(ARTICLE).first()
  await article.scrollIntoViewIfNeeded()
  await page.waitForTimeout(pause)
  const opening = page.evaluate(timesUntil, { route: NEXT, text: ARTICLE, afterTap: true })
  await article.tap()
  const { frame, content } = await opening
  await phone.close()
  const script = sum(files.filter(({ isScript }) => isScript))
  return { script, everything: sum(files), goods, pictures, frame, content }
}

async function weigh(request) {
  const { responseHeadersSize, responseBodySize } = await request.sizes()
  const isScript = new URL(request.url()).pathname.endsWith('.js')
  return { isScript, kB: (responseHeadersSize + responseBodySize) / 1000 }
}

/** Runs in the page: when the last picture in view has come, in ms since the app was asked for. */
async function timeOfPictures() {
  const inView = () =>
    new Promise((resolve) => {
      const observer = new IntersectionObserver((entries) => {
        observer.disconnect()
        resolve(entries.flatMap((entry) => (entry.isIntersecting ? entry.target : [])))
      })
      for (const picture of document.images) observer.observe(picture)
    })
  const isHere = (picture) => picture.hasAttribute('src') && picture.complete
  let shown = await inView()
  while (!shown.every(isHere)) shown = await inView()
  const ends = shown.map(({ currentSrc }) => performance.getEntriesByName(currentSrc)[0])
  return Math.max(...ends.map((entry) => entry?.responseEnd ?? 0))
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
  const onSale = rows.filter(({ state, mode }) => state === 1 && mode !== 2)
  for (let count = 0; count < length; count++)
    rows.push({ ...onSale[count % onSale.length], id: 1e6 + count })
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
