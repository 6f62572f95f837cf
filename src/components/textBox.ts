import { onScopeDispose } from 'vue'

/** What a text box tells its host beside its text. */
export interface TextBoxEvents {
  input: [event: Event]
  focus: [event: FocusEvent]
  blur: [event: FocusEvent]
  /** The keyboard's search key. */
  confirm: [event: KeyboardEvent]
  /** The height, in px, that the soft keyboard covers. */
  keyboardheightchange: [event: { detail: { height: number } }]
}

type Emit = <Name extends keyof TextBoxEvents>(name: Name, ...payload: TextBoxEvents[Name]) => void

/** Listeners for the input of a text box. */
export function useTextBox(emit: Emit) {
  const view = window.visualViewport
  function keyboardMoved() {
    const height = Math.max(0, Math.round(innerHeight - view!.height))
    if (!height) ignoreKeyboard()
    emit('keyboardheightchange', { detail: { height } })
  }
  const ignoreKeyboard = () => view?.removeEventListener('resize', keyboardMoved)
  onScopeDispose(ignoreKeyboard)

  return {
    input(event: Event) {
      // Letters on their way to a Chinese word are no text yet.
      if (!(event as InputEvent).isComposing) emit('input', event)
    },
    focus(event: FocusEvent) {
      view?.addEventListener('resize', keyboardMoved)
      emit('focus', event)
    },
    blur(event: FocusEvent) {
      emit('blur', event)
    },
    keydown(event: KeyboardEvent) {
      if (event.key === 'Enter' && !event.isComposing) emit('confirm', event)
    },
  }
}
