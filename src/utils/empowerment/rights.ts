import { showToast } from '@/kit/dialogs'
import type { Loose } from '@/records/loose'
import type { BusinessUser } from '@/records/staff'
import { isOn, readJson, same } from '@/rules/loose'
import {
  businessToken,
  getRequest,
  getStorage,
  getWXOriginalId,
  isAuth,
  setStorage,
  signInEnds,
} from '../request'
import type { Failure } from '../request/reply'
import { getReqMerchantList } from './stores'

/** Who acts for a business, and what he may do there. */

/**
 * Makes sure that the user can act for his business, by the token that he has or by a new one, and
 * tells him why he can't. Answers nothing then, or when somebody else has signed in meanwhile.
 */
export async function checkToken(
  tell: (bar?: string) => void = showToast,
): Promise<'kept' | 'new' | undefined> {
  const reply = await businessToken()
  if (reply.ok) return reply.data.isNew ? 'new' : 'kept'
  tell(reply.why === 'lost' || reply.why === 'signedOut' ? undefined : reply.message)
  return undefined
}

/** A right is given by the business and bought by it: its code stands in both lists. */
export const hasAppAuthPermissions = (code: string): boolean =>
  ['app_authPermission', 'app_permission'].every((key) =>
    readJson<string[]>(getStorage(key), []).includes(code),
  )

/** Fetches both lists of rights. */
export async function getRights(): Promise<boolean> {
  const asker = isAuth()
  const ask = async (key: string, path: string) => {
    const reply = await getRequest<string[] | null>(path, { client: 6 })
    if (reply.ok && asker === isAuth()) setStorage(key, JSON.stringify(reply.data ?? []))
  }
  await Promise.all([
    ask('app_permission', '/manage/v3/app/permission'),
    ask('app_authPermission', '/manage/v3/app/authPermission'),
  ])
  return !!getStorage('app_permission') && !!getStorage('app_authPermission')
}

/** Stores and rights: what has to be known before a page asks anything in the name of a business. */
export async function getRole(): Promise<boolean> {
  const answers = await Promise.all([getReqMerchantList(), getRights()])
  return answers.every(Boolean)
}

/**
 * Lets the user act for his business, for his store and with his rights, whatever page he starts on.
 * Answers why he has none, in the server's words, and throws when that could not be asked.
 */
export async function enterBusiness(): Promise<Failure | undefined> {
  const token = await businessToken()
  if (!token.ok && token.why === 'signedOut')
    return (await signInEnds()) ? enterBusiness() : undefined
  if (!token.ok && token.why !== 'lost') return token
  const isKnown = ['app_permission', 'app_authPermission', 'merchantList'].every(getStorage)
  if (token.ok && ((isKnown && !token.data.isNew) || (await getRole()))) return undefined
  throw new Error('the business could not be asked')
}

export const currentStaff = (): BusinessUser | undefined =>
  getStorage<BusinessUser | ''>('userInfoB') || undefined

/** What a member of the staff does, by his roles: 1 marketing, 2 sales or the whole business. */
export function getTypeRole({ superAdmin, roleName = '' }: Partial<BusinessUser>): number {
  const isSales = isOn(superAdmin) || roleName.includes('销售')
  const role = isSales ? 2 : roleName === '市场' ? 1 : 0
  setStorage('identityRole', role)
  return role
}

/** 1 for who sees to the business or heads a department, 2 for anybody else. */
export function judgeIdentity(): 1 | 2 {
  const staff = currentStaff()
  return isOn(staff?.superAdmin) || same(staff?.identity, 2) ? 1 : 2
}

interface Clue {
  status: Loose
  receiveMode?: Loose
  /** Whose it is. */
  belong?: { id: Loose }
}

/** Whether the user may take a sales lead up. */
export function isShoWReceive({ status, receiveMode, belong }: Clue): boolean {
  if (!same(status, 2) && !same(status, 5)) return false
  if (belong) return same(belong.id, currentStaff()?.id)
  return same(receiveMode, 2) || same(status, 5)
}

export async function getManageGetIsOpenPartner<T = unknown>(): Promise<T | undefined> {
  const reply = await getRequest<T>('/manage/getIsOpenPartner')
  if (reply.ok) setStorage('isOpenPartner', reply.data)
  return reply.ok ? reply.data : undefined
}

/** Whether the tenant has a mini-program of his own, which codes can lead into. */
export const isHasWXMiniPermissions = async (): Promise<boolean> => !!(await getWXOriginalId())
