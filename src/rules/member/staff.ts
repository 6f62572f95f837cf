import type { BusinessUser } from '@/records/staff'
import type { User } from '@/records/user'
import { isOn, same } from '../loose'

export type Identity = 'manager' | 'member' | 'head' | 'promoter'

/** What somebody is to the business. */
export function identityOf(
  staff: Partial<BusinessUser> = {},
  user: Partial<User> = {},
): Identity | undefined {
  if (isOn(staff.superAdmin)) return 'manager'
  if (same(staff.identity, 1)) return 'member'
  if (same(staff.identity, 2)) return 'head'
  return same(user.isDistriUser, 2) ? 'promoter' : undefined
}

/** The same in words; all but a manager need a department to be something in. */
export function identityText(identity: Identity | undefined, department?: string): string {
  if (identity === 'manager') return '管理员'
  if (!identity || !department) return ''
  return identity === 'head' ? '部门负责人' : '普通成员'
}
