import type { User } from '@/records/user'

/**
 * What a user's account still lacks: a phone first, then a picture and a name of his own.
 * `lentAvatars` is where the messaging platform keeps the pictures that it gives everybody.
 */
export function missingOf(
  user: User | undefined,
  lentAvatars: string,
): 'mobile' | 'profile' | undefined {
  if (!user?.mobile) return 'mobile'
  const { avatar, nickName } = user
  const hasAvatar = !!avatar && !avatar.includes(lentAvatars)
  return hasAvatar && nickName && !nickName.includes('用户') ? undefined : 'profile'
}
