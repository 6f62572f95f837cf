import { openMessenger } from '@/kit/device'
import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { BusinessMessage } from '@/records/staff'
import { readJson, same } from '@/rules/loose'
import { report } from '../request'

/** The page that each kind of business message speaks of; some kinds have none. */
const messagePages: Record<string, (id: string) => string> = {
  1: (id) => `/merchant/show?id=${id}`,
  2: () => '/payment/receiveList/receiveList',
  4: (id) => `/member/detail/detail?id=${id}`,
  7: () => '/material/materialType/index?rootCode=native_content',
  8: (id) => `/merchant/refundDetail?id=${id}`,
  10: () => '/member/userLogs/userLogs',
  11: () => '/member/index/index',
}

/** Opens the page of a kind of message; the message of `readId` counts as read. */
export function jumpMsg(templateType: Loose, id = '', readId?: Loose): void {
  if (readId) void report('/api/message/read', { id: readId, type: 3 })
  const page = messagePages[templateType]
  if (page) navigateTo(page(id))
}

export function jumpMsgDetail({ id, templateType, extras, isRead }: BusinessMessage): void {
  const about = readJson<{ id?: Loose }>(extras, {}).id ?? ''
  jumpMsg(templateType, String(about), same(isRead, 0) ? id : undefined)
}

/** Over to the messaging app, with the copied text for the timeline. */
export const shareFriendcricle = openMessenger
