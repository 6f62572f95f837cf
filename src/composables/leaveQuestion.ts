import { watch } from 'vue'
import { thisPage } from '@/kit/page'

/** The user's way back asks first while what he has written isn't `saved`. */
export function useLeaveQuestion<Written>(written: () => Written, saved: Written): void {
  const page = thisPage()
  const former = JSON.stringify(saved)
  watch(
    () => JSON.stringify(written()) !== former,
    (isUnsaved) => (page.leaveQuestion = isUnsaved ? '确认返回？' : ''),
    { immediate: true },
  )
}
