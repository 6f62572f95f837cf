/* The app's service worker. The build writes what it is made of in front: VERSION, SHELL and FILES. */
/* global VERSION, SHELL, FILES */

const ASSETS = 'files'

/** The shell of this version is here before the user is asked about it. */
self.addEventListener('install', (event) => {
  event.waitUntil(caches.open(VERSION).then((shell) => shell.addAll(SHELL)))
})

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
  if (event.data === 'apply') event.waitUntil(self.skipWaiting())
})

self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || origin !== location.origin) return
  if (request.mode === 'navigate' && pathname === SHELL[0])
    event.respondWith(first(SHELL[0], request))
  else if (FILES.includes(pathname)) event.respondWith(keep(request))
})

async function first(path, request) {
  const shell = await caches.open(VERSION)
  return (await shell.match(path)) ?? fetch(request)
}

/** A file never changes under its name: it is fetched once. */
async function keep(request) {
  const known = await caches.match(request)
  if (known) return known
  const answer = await fetch(request)
  if (answer.ok) await (await caches.open(ASSETS)).put(request, answer.clone())
  return answer
}
