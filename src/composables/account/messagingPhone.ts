import { phoneNumber } from '@/kit/messaging'
import type { User } from '@/records/user'
import { currentUser, getStorage, keepUser, setStorage } from '@/utils/request'
import { useAction } from '../action'
import { useRequest } from '../request'

/**
 * The button that asks the messaging platform for a phone number, and binds it where its user has none;
 * whoever has one keeps it. A refusal changes nothing; `bound` gets the number.
 */
export function useMessagingPhone(
  bound: (mobile: string) => void,
  door: 'program' | 'weixin' = 'program',
) {
  const { getRequest, postRequest } = useRequest()
  return useAction(async () => {
    const number = await phoneNumber()
    if (!number.ok) return
    const pid = getStorage('pidCode') || undefined
    const { code, iv, encryptedData } = number.data
    const reply = await postRequest<{ mobile?: string }>(
      `/api/${door}/mobile`,
      door === 'program' ? { code, pid } : { iv, encryptedData, parentId: pid, pid },
    )
    const mobile = reply.ok && reply.data?.mobile
    if (!mobile) return
    const user = currentUser()
    if (user && !user.mobile) {
      setStorage('userInfos', { ...user, mobile })
      // An older account that has this phone has taken the place of the one that had none.
      const owner = await getRequest<User>('/api/user/info')
      if (owner.ok) keepUser(owner.data)
    }
    bound(mobile)
  })
}
