import { filesRest } from './lateFiles'
import { callsRest } from './network'

/** A picture that never comes keeps nothing else for longer. */
const LONGEST = 10_000

const canSee = typeof IntersectionObserver !== 'undefined'

/** Pictures that the user has before his eyes now. */
const picturesInView = () =>
  new Promise<HTMLImageElement[]>((resolve) => {
    if (!canSee || !document.images.length) return resolve([])
    const observer = new IntersectionObserver((entries) => {
      observer.disconnect()
      const inView = entries.filter(({ isIntersecting }) => isIntersecting)
      resolve(inView.map(({ target }) => target as HTMLImageElement))
    })
    for (const picture of document.images) observer.observe(picture)
  })

const isComing = (picture: HTMLImageElement) => !picture.hasAttribute('src') || !picture.complete

/** Waits until all that is in view has come: the answers, and then the pictures. */
export async function viewStands(): Promise<void> {
  const end = performance.now() + LONGEST
  do await Promise.all([callsRest(), filesRest()])
  while (performance.now() < end && (await picturesInView()).some(isComing))
}

let hasBegun = !canSee
/** Those that wait, in the order of the page. */
const waiting = new Map<Element, () => void>()

/**
 * Whether pictures may be fetched wherever they stand. While the app starts each one costs those in view
 * their time on a poor network, so the others wait for them.
 */
export const mayFetch = (): boolean => hasBegun

/** Settles when a picture has come into view, or when its turn has come without that. */
export const turnOf = (picture: Element): Promise<void> =>
  new Promise((resolve) => {
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) end()
    })
    function end() {
      observer.disconnect()
      waiting.delete(picture)
      resolve()
    }
    observer.observe(picture)
    if (!waiting.size) void fetchRest()
    waiting.set(picture, end)
  })

/** One by one: a tap finds the line free for its page. */
async function fetchRest(): Promise<void> {
  do {
    await viewStands()
    const [next] = waiting.values()
    next?.()
  } while (waiting.size)
  hasBegun = true
}
