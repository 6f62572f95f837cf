import { showModal as draw, type ModalOptions, type ModalResult } from '@/kit/dialogs'

interface Options extends ModalOptions {
  /** Either button counts as agreement. */
  complete?: boolean
}

export interface ModalAnswer extends ModalResult {
  /** Whether the asked step may go on. */
  confirmed: boolean
}

/** The app's question to the user, with its own texts where none are given. */
export function showModal(options: Options = {}): Promise<ModalAnswer> {
  return platformShowModal({ title: '提示', content: '提示内容', ...options })
}

export async function platformShowModal({ complete, ...options }: Options): Promise<ModalAnswer> {
  const result = await draw(options)
  return { ...result, confirmed: result.confirm || !!complete }
}
