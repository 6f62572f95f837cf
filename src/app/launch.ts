import { everyPage, registerPages } from '@/kit/pages'
import { startFromAddress } from '@/kit/address'
import { getRequest, removeStorage, setStorage } from '@/utils/request'
import { upColor } from './config'
import { pageTable } from './pageTable'

const VIDEO_SCENES = [1195, 1193, 1191, 1184, 1177, 1176, 1175, 1201, 1216, 10001]

/** Starts the app: forgets what belonged to the last run, asks for what pages need, opens the first page. */
export function launch(options: { scene?: number } = {}): void {
  const perRun = [
    'BEHAVIOR_PARENT_CODE',
    'BEHAVIOR_PARENT_USERID',
    'isShowUpdateMobile',
    'isShowUpdateInfo',
  ]
  perRun.forEach(removeStorage)
  setStorage('scene', options.scene)
  setStorage('isVideoScene', VIDEO_SCENES.includes(options.scene!))
  setTimeout(getTabList, 300)
  void getChatList()
  void upColor()
  registerPages(pageTable, 'pages/index/index')
  startFromAddress('pages/index/index', 'pages/shop/index')
}

export async function getTabList(): Promise<void> {
  const reply = await getRequest<unknown[]>('/api/customTab/page')
  if (reply.ok && reply.data?.length) setStorage('tabList', reply.data)
}

export async function getChatList(): Promise<void> {
  const reply = await getRequest('/api/customer/list')
  if (reply.ok) setStorage('chatService', reply.data)
}

export { everyPage }
