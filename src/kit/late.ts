import { dialogs, showLoading, showToast } from './dialogs'
import { nextChance } from './network'

/** Told of every failed try; answers false when nobody waits for the file any more. */
export type Lost = () => unknown

/** Fetches a file that comes after its page, however often the network loses it. */
export async function late<T>(fetchFile: () => Promise<T>, lost: Lost = () => {}): Promise<T> {
  for (let tries = 1; ; tries++) {
    try {
      return await fetchFile()
    } catch (error) {
      console.warn(`a file could not be fetched: ${error}`)
      if (lost() === false) return new Promise(() => {})
      await nextChance(tries)
    }
  }
}

/** So long a tap waits before the user is told that its file is on its way, in ms. */
const PATIENCE = 300

/**
 * The same for what a tap asks for: where its file is lost, the user is told and there is nothing. It
 * goes on coming, so that it is there for his next tap.
 */
export async function lateForTap<T>(fetchFile: () => Promise<T>): Promise<T | undefined> {
  let hide = () => {}
  const timer = setTimeout(() => {
    if (dialogs.notice?.kind !== 'loading') hide = showLoading()
  }, PATIENCE)
  const file = await new Promise<T | undefined>(
    (resolve) => void late(fetchFile, () => resolve(undefined)).then(resolve),
  )
  clearTimeout(timer)
  hide()
  if (!file) showToast('网络不给力，请稍后重试')
  return file
}
