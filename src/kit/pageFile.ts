import { ref, shallowRef, type Component } from 'vue'
import type { Waiting } from './late'
import { pageBelow, type Page } from './pages'
import { beginAnew } from './updates'

/** Fetches the file that a page is drawn from, again and again where the network loses it. */
export function usePageFile(page: Page, load: (page: Page, waiting: Waiting) => Promise<unknown>) {
  const content = shallowRef<Component>()
  const hasFailed = ref(false)
  /** Why the page is not for this user. */
  const bar = ref<string>()

  let turn = 0
  async function open(isAskedAgain = false): Promise<void> {
    const mine = ++turn
    const isOver = () => mine !== turn || page.isClosed
    const fail = () => {
      if (isOver()) return
      hasFailed.value = true
      page.settle()
    }
    let tries = 0
    const lost = () => {
      fail()
      if (isAskedAgain && !tries++) void beginAnew(() => !isOver() && !content.value)
    }
    hasFailed.value = false
    try {
      const file = (await load(page, { lost, isOver })) as { default?: Component; bar?: string }
      // A page that is there again may read the one below it, which comes first then.
      if (page.former) await pageBelow(page)?.opened
      content.value = file.default
      bar.value = file.bar
      if (file.bar) page.settle()
    } catch (error) {
      console.warn(`page ${page.route} could not be opened: ${error}`)
      fail()
    }
  }
  page.on('reconnect', () => void (hasFailed.value && open()))

  return { content, hasFailed, bar, open }
}
