import { ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import { missingFiles } from './chosenFiles'

/**
 * A step that a tap starts and that sends something: further taps are dropped until it has ended.
 * `busy` tells the button.
 */
export function useAction<Args extends unknown[]>(step: (...args: Args) => unknown) {
  const busy = ref(false)
  async function run(...args: Args): Promise<void> {
    if (busy.value) return
    busy.value = true
    try {
      await step(...args)
    } finally {
      busy.value = false
    }
  }
  return { run, busy }
}

/**
 * A step that makes an order, a payment or an application. It answers whether it succeeded; after a
 * success the control stays locked until its page is left, so that a second tap never makes a second one.
 * Nothing is sent while a picture or film that was chosen on the page is missing.
 */
export function useSubmission<Args extends unknown[]>(
  step: (...args: Args) => boolean | Promise<boolean>,
) {
  const page = thisPage()
  const busy = ref(false)
  async function run(...args: Args): Promise<void> {
    if (busy.value) return
    const missing = missingFiles(page)
    if (missing) return void showToast(missing)
    busy.value = true
    let isDone = false
    try {
      isDone = await step(...args)
      if (isDone) page.forgetParts()
    } finally {
      busy.value = isDone
      // There is nothing left to lose.
      if (isDone) page.leaveQuestion = ''
    }
  }
  return { run, busy }
}

/** For taking rows or pictures out: the next one slides beneath the finger, and a tap in haste doesn't mean it. */
export function onePerTap<Args extends unknown[]>(takeOut: (...args: Args) => unknown) {
  let last = -Infinity
  return (...args: Args): void => {
    const now = performance.now()
    if (now - last < 400) return
    last = now
    takeOut(...args)
  }
}
