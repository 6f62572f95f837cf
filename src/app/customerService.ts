import { dial } from '@/kit/device'
import { showToast } from '@/kit/dialogs'
import { openCustomerChat } from '@/kit/messaging'
import { same } from '@/rules/loose'
import { getStorage } from '@/utils/request'
import { storedConfig } from './config'

interface ChatService {
  /** 2 when the tenant has a service of his own; else his hot line is called. */
  type?: number | string
  /** "拨打电话" for a phone call, else the address of the chat. */
  url?: string
  /** The phone number of a call, else the tenant's id on the messaging platform. */
  enterpriseId?: string
}

const call = (number: unknown) => (number ? dial(String(number)) : void showToast('暂无客服'))

/** Calls the tenant's customer service or opens its chat, whichever the tenant has set. */
export async function openCustomerService(): Promise<void> {
  const service: ChatService = getStorage('chatService') || {}
  const { url = '', enterpriseId = '' } = service
  if (!same(service.type, 2)) return call(storedConfig().CONFIG_SERVICE_HOT_MOBILE)
  if (url === '拨打电话') return call(enterpriseId)
  const chat = await openCustomerChat({ enterpriseId, url })
  if (!chat.ok && chat.outcome === 'failed') showToast('当前环境不支持')
}
