import { showToast } from '@/kit/dialogs'
import { navigateTo } from '@/kit/pages'
import { getStorage } from '@/utils/request'

interface ChatService {
  type?: number | string
  /** "拨打电话" for a phone call, else the address of the chat. */
  url?: string
  /** The phone number of a call. */
  enterpriseId?: string
}

/** Calls the tenant's customer service or opens its chat, whichever the tenant has set. */
export function openCustomerService(): void {
  const { url = '', enterpriseId }: ChatService = getStorage('chatService') || {}
  if (url === '拨打电话') location.href = `tel:${enterpriseId}`
  else if (/^https?:\/\//.test(url)) navigateTo('/webviews/webs/webs', { webUrl: url })
  else showToast('当前环境不支持', { icon: 'error' })
}
