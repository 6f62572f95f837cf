import { dial } from '@/kit/device'
import { showModal, showToast } from '@/kit/dialogs'
import { copyText } from '@/utils/util'

/** Reaches a member by what is known of him; staff of another store may not. */
export function useContact(isPermission: () => boolean) {
  const isBarred = () => !isPermission() && !showToast('您没有权限查看')

  function callPhone(number: string | undefined) {
    if (number && !isBarred()) dial(number)
  }
  const copyFact = (text = '') => text && copyText(text, '复制成功')
  async function showContact(title: string, content: string | undefined) {
    if (!content || isBarred()) return
    const texts = { cancelText: '关闭', confirmText: '复制' }
    if ((await showModal({ title, content, ...texts })).confirm) await copyFact(content)
  }
  return { callPhone, copyFact, showContact }
}
