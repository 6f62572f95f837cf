import { onScopeDispose, ref, type Ref } from 'vue'
import { systemInfo } from './system'

/** An iPhone enlarges the page around a tapped field, unless it is told not to; two fingers do so all the same. */
export function keepScale(): void {
  if (systemInfo().platform !== 'ios') return
  const view = document.querySelector<HTMLMetaElement>('meta[name=viewport]')!
  view.content += ', maximum-scale=1'
}

/** The height, in px, of what the soft keyboard covers. It shrinks the view, not the page. */
export function useKeyboardHeight(): Ref<number> {
  const height = ref(0)
  const view = window.visualViewport
  const measure = () => {
    const { height: seen, scale, offsetTop } = view!
    // Two fingers that enlarge the page show less of it, too.
    const above = scale > 1 ? 0 : offsetTop
    height.value = Math.max(0, Math.round(innerHeight - seen * (scale || 1) - above))
  }
  for (const event of ['resize', 'scroll']) {
    view?.addEventListener(event, measure)
    onScopeDispose(() => view?.removeEventListener(event, measure))
  }
  return height
}
