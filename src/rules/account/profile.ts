import type { User } from '@/records/user'
import { same } from '../loose'

/** What a customer says of himself. */
export const emptyProfile = () => ({
  avatar: '',
  nickName: '',
  realName: '',
  cardNo: '',
  mobile: '',
  /** 1 male, 2 female. */
  gender: 1,
  birthday: '',
  /** Names and code of the district. */
  areaAdd: '',
  district: '',
  address: '',
})
export type ProfileFields = ReturnType<typeof emptyProfile>
export const profileNames = {
  avatar: '头像',
  nickName: '昵称',
  realName: '真实姓名',
  cardNo: '身份证号',
  gender: '性别',
  birthday: '出生年月',
  areaAdd: '地区',
  district: '地区',
  address: '详细地址',
}

/** The fields of the server's record, none of them missing. */
export function profileOf(user: Partial<User>): ProfileFields {
  const profile = emptyProfile()
  const texts = Object.keys(profile).filter((key) => key !== 'gender') as (keyof User)[]
  for (const key of texts) Object.assign(profile, { [key]: String(user[key] ?? '') })
  return { ...profile, gender: same(user.gender, 2) ? 2 : 1 }
}

/**
 * An older account that has the phone keeps its profile; what was typed meanwhile stands where it says
 * nothing. `former` is the account that the form was opened for.
 */
export function profileOfOwner(
  owner: User,
  former: User | undefined,
  typed: ProfileFields,
): ProfileFields {
  const kept = profileOf(owner)
  const untouched = profileOf(former ?? {})
  const gaps = Object.entries(typed).filter(
    ([key, value]) =>
      !kept[key as keyof ProfileFields] && value !== untouched[key as keyof ProfileFields],
  )
  return { ...kept, ...Object.fromEntries(gaps) }
}
