import { ref } from 'vue'
import { onPageScroll } from '@/kit/page'
import { systemInfo } from '@/kit/system'

/** Whether the page has scrolled far enough for its own bar to need a ground and a title. */
export function useScrolledBar() {
  const { statusBarHeight, windowWidth } = systemInfo()
  const limit = ((statusBarHeight + 44) * 750) / windowWidth
  const isScrolled = ref(false)
  onPageScroll(({ scrollTop }) => (isScrolled.value = scrollTop > limit))
  return isScrolled
}
