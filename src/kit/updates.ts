import { pause } from './pause'

/** While the app stays open it asks for a new version at most this often. */
const PAUSE = 3_600_000

interface UpdateEvents {
  /** The check has ended: whether there is a new version. */
  checked: (hasUpdate: boolean) => void
  /** A new version has been fetched; `apply` restarts the app with it. */
  ready: (apply: () => void) => void
}

/**
 * The app is kept on the phone, opens from there and learns of new versions in the background. It
 * starts once the first page stands, so that it takes nothing away from it.
 */
export function followUpdates(events: UpdateEvents): void {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  addEventListener('load', () => setTimeout(() => void register(events), 3000), { once: true })
}

async function register({ checked, ready }: UpdateEvents): Promise<void> {
  const { serviceWorker } = navigator
  await serviceWorker.register(`${import.meta.env.BASE_URL}worker.js`).catch(() => {})

  let lastCheck = 0
  /** Whoever declines is asked again when he next opens the app. */
  let hasAsked = false
  async function check() {
    if (document.hidden || hasAsked || Date.now() - lastCheck < PAUSE) return
    lastCheck = Date.now()
    const hasUpdate = !!(await newVersion())
    checked(hasUpdate)
    if (!hasUpdate || hasAsked) return
    hasAsked = true
    ready(() => void restart())
  }
  document.addEventListener('visibilitychange', () => void check())
  await check()
}

const registration = () => navigator.serviceWorker?.getRegistration().catch(() => undefined)

/** The version that the host hands out, once it has been fetched; nothing where this page is of it. */
async function newVersion(): Promise<ServiceWorker | undefined> {
  const kept = await registration()
  await kept?.update().catch(() => {})
  if (kept?.installing) await hasChanged(kept.installing)
  const newest = kept?.waiting ?? kept?.active
  return newest && (await isNew(newest)) ? newest : undefined
}

const hasChanged = (worker: ServiceWorker) =>
  new Promise((resolve) => worker.addEventListener('statechange', resolve, { once: true }))

/** This module lies in the script that each version is known by. */
const ownScript = () => new URL(import.meta.url).pathname

const isNew = (worker: ServiceWorker) =>
  new Promise<boolean>((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data }) => resolve(data)
    worker.postMessage(ownScript(), [port2])
  })

/** So long the user waits for a new version at most, in ms, and for the former one to let go. */
const PATIENCE = 5000

/** The app begins anew at the same place, with the newest version that is here. */
async function restart(isWanted = () => true): Promise<void> {
  const version = await Promise.race([newVersion(), pause(PATIENCE)])
  if (!isWanted()) return
  if (version?.state === 'installed') {
    const taking = hasTakenOver()
    version.postMessage('apply', [])
    const hasTaken = await Promise.race([taking, pause(PATIENCE)])
    // One that lets go while the app begins anew takes along what it was just fetching for that.
    if (!hasTaken) await (await registration())?.unregister()
  }
  location.reload()
}

const hasTakenOver = () =>
  new Promise((resolve) =>
    navigator.serviceWorker.addEventListener('controllerchange', resolve, { once: true }),
  )

/** The page that the host starts the app with; nothing while it is away or shows something else. */
async function hostedStart(): Promise<string | undefined> {
  const options = { cache: 'no-store', signal: AbortSignal.timeout(PATIENCE) } as const
  const text = await fetch(location.pathname, options)
    .then((answer) => (answer.ok ? answer.text() : ''))
    .catch(() => '')
  return text.includes('<div id="app">') ? text : undefined
}

/** A release has gone out since this page was opened. */
export const isOutdated = async (): Promise<boolean> =>
  (await hostedStart())?.includes(ownScript()) === false

/**
 * For what stays lost although its user has asked again: it may be gone with a release. The app begins anew
 * for it, unless the host is away or it has come after all.
 */
export async function beginAnew(isLost?: () => boolean): Promise<void> {
  if (await hostedStart()) await restart(isLost)
}
