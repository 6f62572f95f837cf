import type { Profile } from '@/records/user'
import { currentUser, excludeSpecial, getRequest, keepUser, setStorage } from './request'

/**
 * The user's own record, asked anew; the app keeps of it his picture, phone and name, and whether he
 * works for a business. Nothing when it could not be had, or when somebody else has signed in meanwhile.
 */
export async function fetchProfile(): Promise<Profile | undefined> {
  const asker = currentUser()?.id
  const reply = await getRequest<Profile | null>('/api/user/my')
  if (!reply.ok || !reply.data) return undefined
  // Bound on another phone, his account has become part of an older one.
  if (asker && asker === currentUser()?.id && asker !== reply.data.id) keepUser(reply.data)
  const kept = currentUser()
  if (kept?.id !== reply.data.id) return undefined
  const profile = { ...reply.data, nickName: excludeSpecial(reply.data.nickName) }
  const { avatar, mobile, nickName, isStaff = kept.isStaff } = profile
  if (avatar || mobile || nickName)
    setStorage('userInfos', { ...kept, avatar, mobile, nickName, isStaff })
  return profile
}
