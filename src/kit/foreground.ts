import { agePages, topPage } from './pages'
import { goAway, comeBack } from './passedTime'

/** Whoever was away for longer, in ms, finds what the pages show read anew. */
const LONG = 180_000

let choosersOpen = 0

/** Runs what opens a chooser or the camera: it covers the app, yet its page counts as shown until it ends. */
export async function whileChoosing<T>(action: () => Promise<T>): Promise<T> {
  choosersOpen++
  try {
    return await action()
  } finally {
    choosersOpen--
  }
}

/** The top page hides while the app is in the background, and shows again when it comes back. */
export function followForeground(): void {
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) goAway()
    else if (comeBack() > LONG) agePages()
    if (choosersOpen) return
    if (document.hidden) topPage()?.hide()
    else topPage()?.show()
  })
}
