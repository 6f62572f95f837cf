import { showModal } from './dialogs'
import { navigateBack, topPage } from './pages'

/** Asks the top page's question, if it has one. The way back of code is never asked. */
export async function askBeforeLeaving(): Promise<boolean> {
  const question = topPage()?.leaveQuestion
  if (!question) return true
  return (await showModal({ content: question })).confirm
}

/** What the back button of a bar does. */
export async function backByUser(): Promise<void> {
  if (await askBeforeLeaving()) navigateBack()
}
