import { watch } from 'vue'
import { thisPage } from '@/kit/page'

/** The user's way back asks first while something that he has written isn't saved. */
export function useLeaveQuestion(isUnsaved: () => boolean): void {
  const page = thisPage()
  watch(isUnsaved, (unsaved) => (page.leaveQuestion = unsaved ? '确认返回？' : ''), {
    immediate: true,
  })
}
