import { ref } from 'vue'
import { sayWhy } from '@/utils/request'
import { isFinal, type Failure } from '@/utils/request/reply'

/** For pages that pay what others have made: `tell` takes why a payment has not begun, `gone` is set where asking again can't help. */
export function useNothingToPay() {
  const gone = ref<string>()
  function tell(why: Failure): void {
    gone.value = isFinal(why) ? why.message : undefined
    if (!gone.value) sayWhy(why)
  }
  return { gone, tell }
}
