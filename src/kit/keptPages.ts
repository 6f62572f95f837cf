import { watch } from 'vue'
import { showModal } from './dialogs'
import { addressOf } from './pageAddress'
import { forgetTabs, recordPages, reopenPages, stack, stackVersion, type Page } from './pages'
import { ofWindow } from './storage'

/**
 * A phone that takes a photo or opens a map may drop the app and load it anew. What is open then, and
 * what was typed and chosen there, waits in the window's own storage.
 */

/** Whose pages they are, and whether somebody's from before are still his. */
export interface PagesOwner {
  name: () => string
  isStill: (former: string) => boolean
}

interface Kept extends ReturnType<typeof recordPages> {
  run: string
  owner: string
}

const KEY = 'openPages'
/** So long after a tap or a letter they are kept: a phone that needs memory gives no notice. */
const SOON = 400

/** Opens the pages again to which the browser's entry belongs. Answers the run that they are of. */
export function reopenKept(
  entry: { run?: string; address?: string } | null,
  owner: PagesOwner,
): string | undefined {
  const kept: Kept | undefined = ofWindow.read(KEY) || undefined
  const top = kept?.pages.at(-1)
  if (!kept || !top || kept.run !== entry?.run || addressOf(top) !== entry.address) return undefined
  if (!owner.isStill(kept.owner) || !reopenPages(kept)) return undefined
  stack.forEach(askForLostFiles)
  return kept.run
}

/** Under this name a page counts the files that were chosen for it and haven't arrived. */
export const LOST_FILES = 'lostFiles'

/** They are gone with the app: whoever comes back to the page chooses them again. */
function askForLostFiles(page: Page): void {
  const parts = page.former?.parts ?? {}
  const names = Object.keys(parts).filter((name) => name.startsWith(LOST_FILES))
  const count = names.reduce((sum, name) => sum + Number(parts[name]), 0)
  if (!count) return
  const ask = () => {
    page.off('show', ask)
    for (const name of names) delete parts[name]
    void showModal({ content: `有${count}个文件没有上传完，请重新选择`, showCancel: false })
  }
  page.on('show', ask)
}

/** From now on they are kept whenever the user has done something, and before the app goes away. */
export function keepOpenPages(run: () => string, owner: PagesOwner): void {
  const keep = () => {
    const kept: Kept = { run: run(), owner: owner.name(), ...recordPages() }
    ofWindow.write(KEY, kept)
  }
  let soon: ReturnType<typeof setTimeout> | undefined
  const keepSoon = () => {
    clearTimeout(soon)
    soon = setTimeout(keep, SOON)
  }
  for (const deed of ['click', 'input', 'change']) addEventListener(deed, keepSoon, true)
  addEventListener('pagehide', keep)
  document.addEventListener('visibilitychange', () => void (document.hidden && keep()))
  watch(stackVersion, keepSoon)
}

/** Nothing of them comes back. */
export function forgetOpenPages(): void {
  forgetTabs()
  ofWindow.remove(KEY)
}
