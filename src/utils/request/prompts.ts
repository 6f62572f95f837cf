/*
 * Wraps one modal dialog in promises: notices discard its result, questions reduce it to the
 * confirm flag, and the shorter forms fix the title as 提示.
 */
import { showModal } from '@/kit/dialogs'

/** Notices with one button, settled once they are closed, and questions, answered with yes or no. */

export async function alertMsgText(
  title: string,
  content: string,
  confirmText?: string,
): Promise<void> {
  // A missing or empty confirmText spreads nothing, so the key is left out instead of being passed
  // on as undefined.
  await showModal({ title, content, showCancel: false, ...(confirmText && { confirmText }) })
}

export const alertMsg = (content: string) => alertMsgText('提示', content)
export const alertMsgs = (content: string, confirmText?: string) =>
  alertMsgText('提示', content, confirmText)

export async function msgConfirmTextTitle(
  title: string,
  content: string,
  texts: { cancelText?: string; confirmText?: string } = {},
): Promise<boolean> {
  return (await showModal({ title, content, ...texts })).confirm
}

export const msgConfirm = (content: string) => msgConfirmTextTitle('提示', content)
export const msgConfirmText = (content: string, confirmText: string) =>
  msgConfirmTextTitle('提示', content, { confirmText })
