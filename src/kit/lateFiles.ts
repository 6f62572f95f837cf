/**
 * Whatever the built app imports late comes through here. Most browsers never try an import again that has
 * failed once; so the file is fetched first, with all that it needs, and imported from the browser's cache.
 */
export async function importLate<T>(load: () => Promise<T>, names: string[] = []): Promise<T> {
  const files = names.map((name) => import.meta.env.BASE_URL + name)
  await Promise.all(files.map(fetchFile))
  const styles = files.filter(isStyle).map(putOn)
  // Side by side: one that is only found in another would wait for it.
  for (const file of files) if (!isStyle(file)) import(/* @vite-ignore */ file).catch(() => {})
  const [module] = await Promise.all([load(), ...styles])
  return module
}

const isStyle = (file: string) => file.endsWith('.css')

/** So long a file may take, in ms: a connection that has died without a word keeps it for ever. */
const LONGEST = 60_000

/** Does it once for each file, unless it fails; what the app starts with stands in the page. */
function once(step: (file: string) => Promise<void>): (file: string) => Promise<void> {
  const done = new Map<string, Promise<void>>()
  return (file) => {
    const isInPage = document.querySelector(`[src="${file}"], [href="${file}"]`)
    const doing = done.get(file) ?? (isInPage ? Promise.resolve() : step(file))
    done.set(file, doing)
    doing.catch(() => done.delete(file))
    return doing
  }
}

/** The host answers, but has no such file: a release may have removed it. */
export class FileGone extends Error {}

/** In their place the host has answered something else, which the browser may have kept. */
const mistaken = new Set<string>()

/** Those under way. */
const coming = new Set<Promise<unknown>>()

/** Waits until no file is under way. */
export async function filesRest(): Promise<void> {
  while (coming.size) await Promise.allSettled(coming)
}

const fetchFile = once((file) => {
  const fetching = fetchWhole(file)
  const over = () => coming.delete(fetching)
  coming.add(fetching)
  fetching.then(over, over)
  return fetching
})

async function fetchWhole(file: string): Promise<void> {
  const answer = await fetch(file, {
    cache: mistaken.has(file) ? 'reload' : 'default',
    signal: AbortSignal.timeout(LONGEST),
  })
  const type = isStyle(file) ? 'css' : 'javascript'
  if (!answer.ok || !answer.headers.get('content-type')?.includes(type)) {
    mistaken.add(file)
    throw new FileGone(`the host has something else in place of ${file}`)
  }
  // Only what has come whole is kept.
  await answer.arrayBuffer()
}

const putOn = once(
  (file) =>
    new Promise<void>((resolve, reject) => {
      const link = document.createElement('link')
      Object.assign(link, { rel: 'stylesheet', crossOrigin: '', href: file })
      link.onload = () => resolve()
      link.onerror = () => {
        link.remove()
        reject(new Error(`${file} got lost`))
      }
      document.head.append(link)
    }),
)
