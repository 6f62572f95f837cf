import { reportVisits } from '@/action_sdk/pageHooks'
import { showModal } from '@/kit/dialogs'
import { connectMessaging } from '@/kit/messaging'
import { registerPages } from '@/kit/routes'
import { clearStored } from '@/kit/storage'
import { followUpdates } from '@/kit/updates'
import { currentTenant, getRequest, messagingUrl, removeStorage, setStorage } from '@/utils/request'
import { upColor } from './config'
import { pageTable, pageTitle } from './pageTable'

export const HOME = 'pages/index/index'
export const MALL = 'pages/shop/index'

const VIDEO_SCENES = [1195, 1193, 1191, 1184, 1177, 1176, 1175, 1201, 1216, 10001]
const KEYS_OF_A_RUN = [
  'BEHAVIOR_PARENT_CODE',
  'BEHAVIOR_PARENT_USERID',
  'isShowUpdateMobile',
  'isShowUpdateInfo',
]

reportVisits(pageTitle)

/**
 * Forgets what belonged to the last run and asks for what pages need; nothing waits for an answer.
 * The answered function calls off what has not begun.
 */
export function startUp({ scene }: { scene?: number } = {}): () => void {
  console.debug('---启动参数---', { scene })
  registerPages(pageTable, HOME)
  connectMessaging(messagingUrl)
  KEYS_OF_A_RUN.forEach(removeStorage)
  setStorage('scene', scene)
  setStorage('isVideoScene', VIDEO_SCENES.includes(scene!))
  return askTenant()
}

/** Asks for what a tenant has set up. The answered function calls off what has not begun. */
export function askTenant(): () => void {
  const later = setTimeout(getTabList, 300)
  void getChatList()
  void upColor()
  return () => clearTimeout(later)
}

/** Offers a new version; whoever takes it starts afresh, signed out and with nothing stored. */
export function InitUpdateManager(): void {
  followUpdates({
    checked: (hasUpdate) => console.debug('a new version:', hasUpdate),
    async ready(apply) {
      const answer = await showModal({
        title: '更新提示',
        content: '新版本已经准备好，是否重启应用？',
      })
      if (!answer.confirm) return
      clearStored()
      apply()
    },
  })
}

export async function getTabList(): Promise<void> {
  const tenant = currentTenant()
  const reply = await getRequest<unknown[]>('/api/customTab/page')
  if (reply.ok && reply.data?.length && tenant === currentTenant())
    setStorage('tabList', reply.data)
}

/** How the tenant's customers reach its service. */
export async function getChatList(): Promise<void> {
  const tenant = currentTenant()
  const reply = await getRequest('/api/customer/list')
  if (reply.ok && tenant === currentTenant()) setStorage('chatService', reply.data)
}
