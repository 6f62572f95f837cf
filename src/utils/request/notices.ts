import { showLoading, showToast } from '@/kit/dialogs'

/** Shows a text for a moment, none when it is empty. Answers false, to end a handler with. */
export function msg(text: string | undefined, afterShown?: () => void): false {
  if (text) {
    showToast(text)
    afterShown?.()
  }
  return false
}

/** Shows the loading indicator over the page; answers how to hide it. */
export const loadIng = (title: string) => showLoading(title)
export const load = loadIng
