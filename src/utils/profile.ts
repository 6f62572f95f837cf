import type { Profile } from '@/records/user'
import { currentUser, excludeSpecial, getRequest, setStorage } from './request'

/**
 * The user's own record, asked anew; the app keeps his picture, phone and name of it. Nothing when
 * it could not be had, or when somebody else has signed in meanwhile.
 */
export async function fetchProfile(): Promise<Profile | undefined> {
  const reply = await getRequest<Profile | null>('/api/user/my')
  const kept = currentUser()
  if (!reply.ok || !reply.data || kept?.id !== reply.data.id) return undefined
  const profile = { ...reply.data, nickName: excludeSpecial(reply.data.nickName) }
  const { avatar, mobile, nickName } = profile
  if (avatar || mobile || nickName) setStorage('userInfos', { ...kept, avatar, mobile, nickName })
  return profile
}
