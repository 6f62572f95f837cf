import { nextChance } from './network'

/** So often a picture is asked for again by itself: one that the server hasn't got never comes. */
const MOST_TRIES = 5

/** A picture that got lost on its way leaves its place empty, not torn, and comes once the network is back. */
export function followPictures(): void {
  // A picture's load never reaches the window.
  document.addEventListener('load', (event) => noteCome(event.target), true)
  document.addEventListener('error', (event) => void noteLost(event.target), true)
  addEventListener('online', fetchLostPictures)
}

export const fetchLostPictures = (): void =>
  document.querySelectorAll<HTMLImageElement>('img[data-lost]').forEach(fetchAgain)

const fetchAgain = (picture: HTMLImageElement) => picture.setAttribute('src', picture.src)

function noteCome(target: EventTarget | null) {
  if (target instanceof HTMLImageElement) delete target.dataset.lost
}

async function noteLost(target: EventTarget | null) {
  if (!(target instanceof HTMLImageElement)) return
  const tries = Number(target.dataset.lost ?? 0) + 1
  target.dataset.lost = String(tries)
  if (tries > MOST_TRIES) return
  await nextChance(tries)
  if (target.isConnected && target.dataset.lost === String(tries)) fetchAgain(target)
}
