/** Where a page may ask for a new version at most this often while the app stays open. */
const PAUSE = 3_600_000

interface UpdateEvents {
  /** The check has ended: whether there is a new version. */
  checked: (hasUpdate: boolean) => void
  /** A new version has been fetched; `apply` restarts the app with it. */
  ready: (apply: () => void) => void
}

/**
 * Where the app isn't kept on the phone: a page that stays lost although the host still hands out the app
 * is gone with a release. The app begins anew at the same place, but only when the user has asked again.
 */
async function beginAnew(isAskedAgain: boolean): Promise<void> {
  if (!isAskedAgain) return
  const answer = await fetch(location.pathname, { cache: 'no-store' }).catch(() => undefined)
  if (answer?.ok && (await answer.text()).includes('<div id="app">')) location.reload()
}

let offerAgain: (isAskedAgain: boolean) => void = beginAnew
/** A page could not be fetched: a release may have removed it, so whoever has declined is asked again. */
export const offerUpdate = (isAskedAgain: boolean): void => offerAgain(isAskedAgain)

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
  const registration = await serviceWorker
    .register(`${import.meta.env.BASE_URL}worker.js`)
    .catch(() => undefined)
  if (!registration) return

  const offer = () => {
    if (!registration.waiting || !serviceWorker.controller) return
    ready(() => {
      const restart = () => location.reload()
      serviceWorker.addEventListener('controllerchange', restart, { once: true })
      // The former version lets go once its last request has ended; the user need not wait for that.
      setTimeout(restart, 5000)
      registration.waiting?.postMessage('apply')
    })
  }
  registration.addEventListener('updatefound', () =>
    registration.installing?.addEventListener('statechange', offer),
  )
  checked(!!registration.waiting)
  offer()
  offerAgain = () => {
    offer()
    void registration.update().catch(() => {})
  }

  let lastCheck = Date.now()
  document.addEventListener('visibilitychange', () => {
    if (document.hidden || Date.now() - lastCheck < PAUSE) return
    lastCheck = Date.now()
    void registration.update().catch(() => {})
  })
}
