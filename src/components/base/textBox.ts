import { watch } from 'vue'
import { useKeyboardHeight } from '@/kit/keyboard'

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
  /** The keyboard came for this box; it goes after the box has lost the focus. */
  let hasKeyboard = false
  watch(useKeyboardHeight(), (height) => {
    if (hasKeyboard) emit('keyboardheightchange', { detail: { height } })
    hasKeyboard &&= height > 0
  })

  return {
    input(event: Event) {
      // Letters on their way to a Chinese word are no text yet.
      if (!(event as InputEvent).isComposing) emit('input', event)
    },
    focus(event: FocusEvent) {
      hasKeyboard = true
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
