import { ref } from 'vue'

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
 */
export function useSubmission<Args extends unknown[]>(
  step: (...args: Args) => boolean | Promise<boolean>,
) {
  const busy = ref(false)
  async function run(...args: Args): Promise<void> {
    if (busy.value) return
    busy.value = true
    let isDone = false
    try {
      isDone = await step(...args)
    } finally {
      busy.value = isDone
    }
  }
  return { run, busy }
}
