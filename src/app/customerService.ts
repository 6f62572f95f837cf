import { openCustomerChat } from '@/kit/messaging'
import { getStorage } from '@/utils/request'

interface ChatService {
  /** "拨打电话" for a phone call, else the address of the chat. */
  url?: string
  /** The phone number of a call, else the tenant's id on the messaging platform. */
  enterpriseId?: string
}

/** Calls the tenant's customer service or opens its chat, whichever the tenant has set. */
export function openCustomerService(): void {
  const { url = '', enterpriseId = '' }: ChatService = getStorage('chatService') || {}
  if (url === '拨打电话') location.href = `tel:${enterpriseId}`
  else void openCustomerChat({ enterpriseId, url })
}
