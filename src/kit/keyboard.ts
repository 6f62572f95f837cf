import { onScopeDispose, ref, type Ref } from 'vue'

/** The height, in px, of what the soft keyboard covers. It shrinks the view, not the page. */
export function useKeyboardHeight(): Ref<number> {
  const height = ref(0)
  const view = window.visualViewport
  const measure = () =>
    (height.value = Math.max(0, Math.round(innerHeight - view!.height - view!.offsetTop)))
  for (const event of ['resize', 'scroll']) {
    view?.addEventListener(event, measure)
    onScopeDispose(() => view?.removeEventListener(event, measure))
  }
  return height
}
