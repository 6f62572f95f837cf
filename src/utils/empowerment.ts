import { openMessenger } from '@/kit/device'
import { showToast } from '@/kit/dialogs'
import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { BusinessMessage, BusinessStore, BusinessUser } from '@/records/staff'
import { readDate } from '@/rules/dates'
import { isOn, readJson, same } from '@/rules/loose'
import {
  businessToken,
  getRequest,
  getStorage,
  getWXOriginalId,
  isAuth,
  isRejected,
  postRequest,
  removeStorage,
  setStorage,
  signInEnds,
} from './request'
import { getBaseCurrentDateTiem, toDecimal } from './util'

/** What the business side of the app shares: rights, stores and messages of the people who act there. */

/**
 * Makes sure that the user can act for his business, by the token that he has or by a new one, and
 * tells him why he can't. Answers nothing then, or when somebody else has signed in meanwhile.
 */
export async function checkToken(): Promise<'kept' | 'new' | undefined> {
  const reply = await businessToken()
  if (reply.ok) return reply.data.isNew ? 'new' : 'kept'
  showToast(reply.bar)
  return undefined
}

/** A right is given by the business and bought by it: its code stands in both lists. */
export const hasAppAuthPermissions = (code: string): boolean =>
  ['app_authPermission', 'app_permission'].every((key) =>
    readJson<string[]>(getStorage(key), []).includes(code),
  )

export const ALL_STORES = '全部门店'

/**
 * Fetches the stores that the user may act for and settles the acting one: it stays while he may act
 * for it; else who may act for all starts with all, anybody else with his first. Answers whether the
 * server has said; some people have no store.
 */
export async function getReqMerchantList(): Promise<boolean> {
  const acting = getStorage('inMerchantId')
  const asker = isAuth()
  const reply = await getRequest<BusinessStore[] | null>('/manage/v3/unified/merchant')
  if (!reply.ok || asker !== isAuth()) return false
  if (!reply.data?.length) {
    setStorage('merchantList', [])
    return true
  }
  const { authId } = reply.data[0]!
  const all = authId ? [{ authId, merchantId: '', merchantTitle: ALL_STORES }] : []
  const stores: BusinessStore[] = [...all, ...reply.data]
  const kept = acting && stores.find(({ merchantId }) => same(merchantId, acting))
  if (kept) actFor(kept)
  else if (!acting || !authId) actFor(stores[0]!)
  setStorage('merchantList', stores)
  return true
}

/** Fetches both lists of rights. Who may not look after stores acts for none. */
export async function getRights(): Promise<boolean> {
  const asker = isAuth()
  const ask = async (key: string, path: string) => {
    const reply = await getRequest<string[] | null>(path, { client: 6 })
    if (reply.ok && reply.data && asker === isAuth()) setStorage(key, JSON.stringify(reply.data))
  }
  await Promise.all([
    ask('app_permission', '/manage/v3/app/permission'),
    ask('app_authPermission', '/manage/v3/app/authPermission'),
  ])
  return !!getStorage('app_permission') && !!getStorage('app_authPermission')
}

/** Stores and rights: what has to be known before a page asks anything in the name of a business. */
export async function getRole(): Promise<boolean> {
  const [hasStores, hasRights] = await Promise.all([getReqMerchantList(), getRights()])
  if (hasRights && !hasAppAuthPermissions('merchant:page')) removeStorage('inMerchantId')
  return hasStores && hasRights
}

/**
 * Lets the user act for his business, for his store and with his rights, whatever page he starts on.
 * Answers false when that could not be had; who has no business goes on without.
 */
export async function enterBusiness(): Promise<boolean> {
  const token = await businessToken()
  if (!token.ok && isRejected(token.code)) return (await signInEnds()) ? enterBusiness() : true
  if (!token.ok) return !!token.bar
  const isKnown = ['app_permission', 'app_authPermission', 'merchantList'].every(getStorage)
  return (isKnown && !token.data.isNew) || getRole()
}

/** From now on the user acts for this store. */
export function actFor(store: BusinessStore): void {
  setStorage('merchant', store)
  setStorage('inMerchantId', store.merchantId)
}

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
  if (readId) void postRequest('/api/message/read', { id: readId, type: 3 })
  const page = messagePages[templateType]
  if (page) navigateTo(page(id))
}

export function jumpMsgDetail({ id, templateType, extras, isRead }: BusinessMessage): void {
  const about = readJson<{ id?: Loose }>(extras, {}).id ?? ''
  jumpMsg(templateType, String(about), same(isRead, 0) ? id : undefined)
}

// Who acts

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

// Appointments

const HOUR = 3_600_000
const DAY = 24 * HOUR

/** So many days from now. */
export const getCurrentDateTiemLaterDay = (days: number, dateOnly = false): string =>
  getBaseCurrentDateTiem(new Date(Date.now() + days * DAY), dateOnly)

/** So many days from now, at a full hour. */
export function getCurrentDateTiemLaterDayss(days: number, hour: number): string {
  const date = new Date()
  date.setDate(date.getDate() + days)
  date.setHours(hour, 0)
  return getBaseCurrentDateTiem(date)
}

/** So many hours from now at a full hour, moved into the opening hours of today or tomorrow. */
export function getCurrentDateTiemLaterHours(
  hours: number,
  openHour: number,
  openMinute: number,
  closeHour: number,
  closeMinute: number,
): string {
  const wanted = new Date(Date.now() + hours * HOUR)
  wanted.setMinutes(0, 0, 0)
  const today = (hour: number, minute: number) => new Date().setHours(hour, minute, 0, 0)
  const opening = new Date(today(openHour, openMinute))
  if (wanted.getTime() > today(closeHour, closeMinute)) {
    opening.setDate(opening.getDate() + 1)
    return getBaseCurrentDateTiem(opening)
  }
  return getBaseCurrentDateTiem(wanted.getHours() <= openHour ? opening : wanted)
}

/** So many hours before a moment. */
export const getCurrentDateTiemFirstHours = (text: string, hours: number): string =>
  getBaseCurrentDateTiem(new Date(readDate(text).getTime() - hours * HOUR))

// Numbers and outside apps

export interface Figure {
  text: Loose
  number: Loose
  unit: '' | '万' | '亿'
  /** The whole number in groups of three digits. */
  textSplit: Loose
}

/** A number as the pages of finance write it: 1.23亿, 3.50万, 9999. */
export function unitConverter(value: Loose | null | undefined): Figure {
  const count = Number(value)
  if (!count) return { text: 0, number: 0, unit: '', textSplit: 0 }
  const [whole = '', ...decimals] = String(count).split('.')
  const textSplit = [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...decimals].join('.')
  const [size, unit] =
    Math.abs(count) > 100_000_000
      ? ([100_000_000, '亿'] as const)
      : Math.abs(count) > 10_000
        ? ([10_000, '万'] as const)
        : ([1, ''] as const)
  const number = unit ? toDecimal(count / size) : count
  return { text: unit ? `${number}${unit}` : number, number, unit, textSplit }
}

/** Over to the messaging app, with the copied text for the timeline. */
export const shareFriendcricle = openMessenger
