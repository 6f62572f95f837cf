/* The app's service worker. The build writes what it is made of in front: VERSION, SHELL and FILES. */
/* global VERSION, SHELL, FILES */

const ASSETS = 'files'
const TYPES = { js: /javascript/, css: /css/, woff2: /font|octet-stream/ }

/** While it is looked after, a host answers with a page of its own in place of a file. */
const isFile = (path, answer) =>
  answer.ok && TYPES[path.split('.').at(-1)].test(answer.headers.get('content-type'))

/** What the browser itself has kept wrongly is asked for once more. */
async function fetchFile(path, request = path) {
  const answer = await fetch(request)
  return isFile(path, answer) ? answer : fetch(request, { cache: 'reload' })
}

/** The shell of this version is here before the user is asked about it. */
self.addEventListener('install', (event) => event.waitUntil(keepShell()))

async function keepShell() {
  const [home, ...files] = SHELL
  const start = await fetch(home, { cache: 'no-cache' })
  const answers = await Promise.all(files.map((path) => fetchFile(path)))
  if (!(await isOurs(start)) || !files.every((path, place) => isFile(path, answers[place])))
    throw new Error('The host has something else in place of this version.')
  const shell = await caches.open(VERSION)
  const keeping = [start, ...answers].map((answer, place) => shell.put(SHELL[place], answer))
  // On a phone that is too full the app starts from the network.
  await Promise.all(keeping).catch(() => drop(VERSION))
}

/** The start names the files of its own version. */
const isOurs = async (start) => start.ok && (await start.clone().text()).includes(SHELL[1])

self.addEventListener('activate', (event) => event.waitUntil(tidy().then(() => clients.claim())))

/** Files of former versions go; those that this one still has stay. */
async function tidy() {
  const names = await caches.keys()
  await Promise.all(names.filter((name) => ![VERSION, ASSETS].includes(name)).map(drop))
  const kept = await caches.open(ASSETS)
  for (const request of await kept.keys()) {
    if (!FILES.includes(new URL(request.url).pathname)) await kept.delete(request)
  }
}
const drop = (name) => caches.delete(name)

self.addEventListener('message', (event) => {
  const [port] = event.ports
  if (port) event.waitUntil(isNewTo(event.data).then((isNew) => port.postMessage(isNew)))
  else event.waitUntil(self.skipWaiting())
})

/** Whether the host hands out this version, and the page that asks, known by its script, is of another. */
async function isNewTo(script) {
  if (script === SHELL[1]) return false
  const start = await fetch(SHELL[0], { cache: 'no-cache' }).catch(() => undefined)
  return !!start && isOurs(start)
}

self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || origin !== location.origin) return
  if (request.mode === 'navigate' && pathname === SHELL[0])
    event.respondWith(first(SHELL[0], request))
  else if (FILES.includes(pathname)) event.respondWith(answerFile(event, pathname))
})

async function first(path, request) {
  const shell = await caches.open(VERSION)
  return (await shell.match(path)) ?? fetch(request)
}

/** A file never changes under its name: it is fetched once, unless the phone is too full to keep it. */
async function answerFile(event, path) {
  const { request } = event
  const known = await caches.match(request)
  if (known && isFile(path, known)) return known
  const answer = await fetchFile(path, request)
  if (isFile(path, answer)) event.waitUntil(keep(request, answer.clone()).catch(() => {}))
  return answer
}
const keep = async (request, answer) => (await caches.open(ASSETS)).put(request, answer)
