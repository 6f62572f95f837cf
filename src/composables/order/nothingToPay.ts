import { ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { goneBy } from '@/rules/gone'

/** For pages that pay what others have made: `tell` takes why a payment has not begun, `gone` is set where asking again can't help. */
export function useNothingToPay() {
  const gone = ref<string>()
  function tell(why: string): void {
    gone.value = goneBy(why)
    if (!gone.value) showToast(why)
  }
  return { gone, tell }
}
