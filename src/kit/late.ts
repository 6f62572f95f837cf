import { dialogs, showLoading, showModal, showToast } from './dialogs'
import { FileGone } from './lateFiles'
import { nextChance } from './network'
import { beginAnew, isOutdated } from './updates'

export interface Waiting {
  /** Hears of every try that has failed. */
  lost?: () => void
  /** Nobody waits any more. */
  isOver?: () => boolean
}

/** Fetches a file that comes after its page, or an answer, however often the network loses it. */
export async function late<T>(fetchIt: () => Promise<T>, waiting: Waiting = {}): Promise<T> {
  let hasOffered = false
  for (let tries = 1; ; tries++) {
    try {
      return await fetchIt()
    } catch (error) {
      console.warn(`lost, and asked for again: ${error}`)
      waiting.lost?.()
      // A page has its own way to ask for it.
      if (error instanceof FileGone && !waiting.isOver) hasOffered ||= await offerToBeginAnew()
    }
    await nextChance(tries)
    if (waiting.isOver?.()) return new Promise(() => {})
  }
}

/** Several parts may be missing: one question serves them all. */
let offer: Promise<boolean> | undefined

const offerToBeginAnew = (): Promise<boolean> =>
  (offer ??= askToBeginAnew().finally(() => (offer = undefined)))

/**
 * A part of an open page is gone with a release: the new version has it, and the page as it stands.
 * Answers whether the user has been asked.
 */
async function askToBeginAnew(): Promise<boolean> {
  if (!(await isOutdated())) return false
  const content = '应用已经更新，重新打开后可以从这里继续'
  const { confirm } = await showModal({ title: '更新提示', content })
  if (confirm) await beginAnew()
  return true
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
    (resolve) => void late(fetchFile, { lost: () => resolve(undefined) }).then(resolve),
  )
  clearTimeout(timer)
  hide()
  if (!file) showToast('网络不给力，请稍后重试')
  return file
}
