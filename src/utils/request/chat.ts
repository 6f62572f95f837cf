import { showToast } from '@/kit/dialogs'
import { navigateTo } from '@/kit/pages'
import { readStored, writeStored } from '@/kit/storage'
import type { Loose } from '@/records/loose'
import { getRequest } from './road'
import { isLogins } from './signIn'
import { getStorage, setStorage } from './storage'

/** Who the user is in chats with other users. Chats keep their own keys, without the environment's name. */

/** Fetches the user's chat identity and keeps it; answers whether there is one. */
export async function getIMToken(): Promise<boolean> {
  const reply = await getRequest<{ token: string; id: Loose }>('/api/v3/im/em/userToken', {}, true)
  if (!reply.ok) return false
  setStorage('imToken', reply.data.token)
  writeStored('myUsername', `MV_${reply.data.id}`)
  return true
}

/** Makes sure that the user has a chat identity. */
export const initIMChat = async (): Promise<boolean> =>
  (!!getStorage('imToken') && !!readStored('myUsername')) || getIMToken()

/** The user's own conversations. */
export const jumpConversation = async (): Promise<boolean> => isLogins(true) && getIMToken()

/** Opens the conversation with one person. */
export async function jumpSingleChatRoom(
  id: Loose,
  avatar?: string,
  nickName?: string,
): Promise<void> {
  const reply = await getRequest<Loose>('/manage/v3/im/em/userId', { id }, true)
  if (!reply.ok) return
  const your = `mv_${reply.data}`
  writeStored(`imUserInfo_${your}`, { avatar, id, nickName })
  const username = JSON.stringify({ myName: readStored('myUsername'), your })
  if (!navigateTo('/chat/chatroom/chatroom', { username })) showToast('聊天暂未开放，请电话联系')
}
