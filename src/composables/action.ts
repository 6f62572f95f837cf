import { ref } from 'vue'
import { dialogs, modals, showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import { justFailed } from '@/utils/request'
import { missingFiles } from './chosenFiles'

/**
 * What a tap has started never ends in silence: where a call got no answer, or none is for this user, and
 * the step has no words of its own for it, he is told.
 */
export async function aloud<T>(step: () => T | Promise<T>): Promise<T> {
  const { notice } = dialogs
  const hasSpoken = () =>
    modals.length > 0 || (dialogs.notice?.kind === 'toast' && dialogs.notice !== notice)
  try {
    return await step()
  } finally {
    if (!hasSpoken()) showToast(justFailed())
  }
}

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
      await aloud(() => step(...args))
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
      isDone = await aloud(() => step(...args))
      if (isDone) page.forgetParts()
    } finally {
      busy.value = isDone
      // There is nothing left to lose.
      if (isDone) page.leaveQuestion = ''
    }
  }
  return { run, busy }
}
