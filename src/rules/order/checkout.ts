import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import type { Store } from '@/records/store'
import { activityBy } from '../activity/activities'
import { CITY, isCrossBorder, PICKUP } from '../delivery'
import { isOn, readJson, same } from '../loose'
import { orderTypes } from '../orderTypes'
import { isIdentityNumber, isLegalName, isMobile, isPickupName } from '../person'

/** The kind of order that these rows make together. */
export function kindOfOrder(
  rows: Pick<Purchase, 'activityType' | 'isOtc'>[],
  { isCity, isPoints }: { isCity: boolean; isPoints: boolean },
): number {
  const type = rows.find(({ activityType }) => activityType)?.activityType
  if (type) {
    const isPure = rows.every(({ activityType }) => same(activityType, type))
    return isPure ? (activityBy('type', type)?.orderType ?? 1) : orderTypes.mixed
  }
  if (isPoints) return orderTypes.points
  if (rows.some(isCrossBorder)) return orderTypes.crossBorder
  return isCity ? orderTypes.city : orderTypes.ordinary
}

/** Whether the tenant lets his customers keep money with him. */
export const hasWallet = (config: Config): boolean =>
  isOn(readJson<{ isOpenWallet?: Loose }>(config.is_open_wallet, {}).isOpenWallet)

/** Whether points are worth money in such an order. */
export const takesPoints = (config: Config, orderType: Loose | undefined): boolean =>
  isOn(config.Is_Open_Point_Order) &&
  String(config.Limit_Order_Type ?? '')
    .split(',')
    .some((type) => same(type.trim(), orderType))

/** Kinds of orders that stay what they are however they are delivered. */
const lasting: number[] = [
  orderTypes.community,
  orderTypes.seckill,
  orderTypes.group,
  orderTypes.newcomers,
  orderTypes.bargain,
  orderTypes.crossBorder,
  orderTypes.points,
]

/** The kind under which an order is sent: `asked` is the one that its page was opened with. */
export function sentType(orderType: Loose, asked: Loose | undefined, mode: number): number {
  const stays =
    lasting.includes(Number(orderType)) || same(asked, orderTypes.mixed) || mode === CITY
  return stays ? Number(orderType) : orderTypes.ordinary
}

/** Why a store cannot serve an order. */
export function storeProblem(store: Store | null | undefined): string | undefined {
  if (!store?.id) return '该门店不存在'
  if (!store.isBusiness || same(store.isBusiness, 0)) return '该门店暂未营业'
  const ships = same(store.type, 5) ? store.isDistance : store.isGoods
  return !ships || same(ships, 0) ? '该门店暂不发货' : undefined
}

/** What a buyer can do about it; one who belongs to a store can do nothing. */
export function storeAdvice(config: Config): string {
  if (isOn(config.User_Limit_Store)) return ''
  return isOn(config.Is_Store_Price_Stock) ? '，因各门店价格不同，请重新下单' : '，请切换门店'
}

/** What an order says of its buyer. */
export interface Buyer {
  /** 1 pick-up, 2 mail, 3 within the city. */
  mode: number
  /** Staff order for a customer: what they don't know of him, he tells the store himself. */
  byStaff?: boolean
  /** Nothing of it is delivered. */
  isFictitious: boolean
  isCrossBorder: boolean
  merchantId?: Loose
  userName: string
  phone: string
  addressId?: Loose
  idcard: string
}

/** The first thing that is missing or wrong. */
export function buyerProblem(buyer: Buyer): string | undefined {
  const { mode, merchantId, userName, phone, addressId, idcard } = buyer
  if (buyer.isFictitious) return undefined
  if (mode === PICKUP) {
    if (!merchantId) return '请选择提货门店'
    if (!buyer.byStaff && !(userName && phone)) return '请填写提货人和提货电话'
    if (!buyer.byStaff && !isMobile(phone)) return '请填写正确的手机号码！'
    return isPickupName(userName) ? undefined : '请输入正确提货人姓名'
  }
  if (!merchantId) return '请选择发货门店'
  if (!addressId && !buyer.byStaff) return '请选择收货地址'
  if (!buyer.isCrossBorder) return undefined
  if (!userName) return '请填写购买人'
  if (!isLegalName(userName)) return '请输入正确真实姓名（至少2位汉字）'
  if (!idcard) return '请填写身份证号码'
  return isIdentityNumber(idcard) ? undefined : '请输入正确的身份证'
}
