import { topPage } from './pages'

let choosing = 0

/** The top page hides while the app is in the background, and shows again when it comes back. */
export function followForeground(): void {
  document.addEventListener('visibilitychange', () => {
    if (choosing) return
    if (document.hidden) topPage()?.hide()
    else topPage()?.show()
  })
}

/** The phone's own choosers and camera cover the app too, but for the page that asks them nothing changes. */
export async function inFront<T>(choice: Promise<T>): Promise<T> {
  choosing++
  try {
    return await choice
  } finally {
    choosing--
  }
}
