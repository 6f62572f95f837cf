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
  do await callsRest()
  while (performance.now() < end && (await picturesInView()).some(isComing))
}

let hasBegun = !canSee
let beginning: Promise<void> | undefined

/**
 * Whether pictures may be fetched wherever they stand. While the app starts each one costs those in view
 * their time on a poor network, so the others wait for them.
 */
export const mayFetch = (): boolean => hasBegun

/** Settles when a picture has come into view, or when its turn has come without that. */
export const turnOf = (picture: Element): Promise<void> =>
  new Promise((resolve) => {
    beginning ??= viewStands().then(() => void (hasBegun = true))
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) end()
    })
    function end() {
      observer.disconnect()
      resolve()
    }
    observer.observe(picture)
    void beginning.then(end)
  })
