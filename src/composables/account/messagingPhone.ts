import { phoneNumber } from '@/kit/messaging'
import type { User } from '@/records/user'
import { same } from '@/rules/loose'
import { currentUser, getStorage, keepUser, setStorage } from '@/utils/request'
import { useAction } from '../action'
import { useRequest } from '../request'

/**
 * The button that binds the phone number which the messaging platform knows. A refusal changes
 * nothing; `bound` runs once the stored user has the number.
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
    if (user) {
      setStorage('userInfos', { ...user, mobile })
      // An older account that has this phone takes the place of one that had none.
      const owner = user.mobile ? undefined : await getRequest<User>('/api/user/info')
      if (owner?.ok && !same(owner.data.id, user.id)) keepUser(owner.data)
    }
    bound(mobile)
  })
}
