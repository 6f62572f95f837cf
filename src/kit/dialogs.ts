import { reactive, shallowReactive } from 'vue'
import { topPage } from './pages'

/** Toast and loading indicator share one place: a new one replaces the old. */
export interface Notice {
  kind: 'toast' | 'loading'
  text: string
  icon: 'none' | 'success' | 'error'
  position: 'middle' | 'bottom'
  /** Keeps taps from the page below. */
  mask: boolean
  /** The page that a loading indicator belongs to. */
  pageId?: number
}

export interface ModalOptions {
  title?: string
  content?: string
  showCancel?: boolean
  cancelText?: string
  cancelColor?: string
  confirmText?: string
  confirmColor?: string
  /** A tap beside the dialog closes it like "取消". */
  closesBeside?: boolean
  /** Either button lets the asked step go on. */
  complete?: boolean
}

/** The pressed button; neither when the dialog went away without one. */
interface Pressed {
  confirm: boolean
  cancel: boolean
}

export interface ModalResult extends Pressed {
  /** Whether the asked step may go on. */
  confirmed: boolean
}

export interface OpenModal extends Required<ModalOptions> {
  id: number
  settle: (pressed: Pressed) => void
}

export interface OpenActionSheet {
  items: string[]
  title: string
  settle: (index: number) => void
}

export const dialogs = reactive<{ notice?: Notice; sheet?: OpenActionSheet }>({})
/** Dialogs wait for one another; the first is on the screen. */
export const modals = shallowReactive<OpenModal[]>([])

let vanishing: ReturnType<typeof setTimeout> | undefined
let lastModal = 0

export interface ToastOptions {
  icon?: Notice['icon']
  position?: Notice['position']
  mask?: boolean
  duration?: number
}

/** Shows a text for a moment, none when there is none. Answers false, to end a handler with. */
export function showToast(text: string | undefined, options: ToastOptions = {}): false {
  if (!text) return false
  const { icon = 'none', position = 'middle', mask = false, duration = 2000 } = options
  place({ kind: 'toast', text, icon, position, mask })
  vanishing = setTimeout(() => (dialogs.notice = undefined), duration)
  return false
}

/**
 * Shows the loading indicator over its page until it is hidden or the page is closed; its mask keeps
 * taps from the page. The answered function hides this very one and leaves what has taken its place since.
 */
export function showLoading(text = '加载中', mask = true, page = topPage()): () => void {
  if (page !== topPage()) return () => {}
  const pageId = page?.id
  const notice = place({ kind: 'loading', text, icon: 'none', position: 'middle', mask, pageId })
  const hide = () => {
    page?.off('unload', hide)
    if (dialogs.notice === notice) dialogs.notice = undefined
  }
  page?.on('unload', hide)
  return hide
}

function place(notice: Notice): Notice {
  clearTimeout(vanishing)
  dialogs.notice = notice
  return dialogs.notice
}

/** Asks the user, or tells him something; settles with the pressed button. */
export function showModal(options: ModalOptions = {}): Promise<ModalResult> {
  return new Promise((resolve) => {
    const modal: OpenModal = {
      title: '提示',
      content: '提示内容',
      showCancel: true,
      cancelText: '取消',
      cancelColor: '#000000',
      confirmText: '确定',
      confirmColor: '#2A82FD',
      closesBeside: false,
      complete: false,
      ...options,
      id: ++lastModal,
      settle(pressed) {
        const index = modals.indexOf(modal)
        if (index < 0) return
        modals.splice(index, 1)
        const confirmed = pressed.confirm || (modal.complete && pressed.cancel)
        resolve({ ...pressed, confirmed })
      },
    }
    modals.push(modal)
  })
}

/** The same: the app draws its dialogs itself on every phone. */
export { showModal as platformShowModal }

/** Offers a choice from the bottom of the screen; settles with its index, or -1 when none was made. */
export function showActionSheet(items: string[], title = ''): Promise<number> {
  dialogs.sheet?.settle(-1)
  return new Promise((resolve) => {
    dialogs.sheet = {
      items,
      title,
      settle(index) {
        dialogs.sheet = undefined
        resolve(index)
      },
    }
  })
}
