import { onScopeDispose, ref, watch } from 'vue'

/** What a text box tells its host. */
export interface TextBoxEvents {
  'update:value': [text: string]
  input: [event: Event]
  focus: [event: FocusEvent]
  blur: [event: FocusEvent]
  /** The keyboard's search key. */
  confirm: [event: KeyboardEvent]
  /** The height, in px, that the soft keyboard covers. */
  keyboardheightchange: [event: { detail: { height: number } }]
}

type Emit = <Name extends keyof TextBoxEvents>(name: Name, ...payload: TextBoxEvents[Name]) => void

/** The text of a box: what was typed, until the host gives another one. */
export function useTypedText(value: () => string | number | undefined, emit: Emit) {
  const text = ref('')
  watch(value, (given) => (text.value = String(given ?? '')), { immediate: true })

  function tell(event: Event) {
    // Letters on their way to a Chinese word are no text yet.
    if ((event as InputEvent).isComposing) return
    emit('update:value', text.value)
    emit('input', event)
  }

  const keyboard = window.visualViewport
  const keyboardMoved = () =>
    emit('keyboardheightchange', { detail: { height: Math.max(0, innerHeight - keyboard!.height) } })
  const ignoreKeyboard = () => keyboard?.removeEventListener('resize', keyboardMoved)
  onScopeDispose(ignoreKeyboard)

  const listeners = {
    input: tell,
    focus(event: FocusEvent) {
      keyboard?.addEventListener('resize', keyboardMoved)
      emit('focus', event)
    },
    blur(event: FocusEvent) {
      ignoreKeyboard()
      emit('blur', event)
    },
    keydown(event: KeyboardEvent) {
      if (event.key === 'Enter' && !event.isComposing) emit('confirm', event)
    },
  }
  return { text, listeners }
}
