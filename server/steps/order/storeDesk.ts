import type { Loose } from '@/records/loose'
import type { RefundLine, StoreOrder, StoreRefund } from '@/records/storeOrder'
import { isGoods, PICKUP } from '@/rules/delivery'
import { readJson, same } from '@/rules/loose'
import { refundStates as R } from '@/rules/order/afterSale'
import { orderStates as S } from '@/rules/order/order'
import { reviewOf } from '@/rules/order/storeAfterSale'
import { offeredSteps } from '@/rules/order/storeOrder'
import { orderTypes as T } from '@/rules/orderTypes'
import { personOf } from '../../people'
import type { Call, Platform } from '../../platform'
import { refuse } from '../../table'
import { askedStores, isStaff } from '../../tables/member/staff'
import { afterSales, isWhole, type KeptAfterSale } from '../../tables/order/afterSales'
import type { KeptOrder, KeptShipment } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { keeps, nameOfStore } from '../store/signing'
import { orderRecord, type standingOf } from './orderRecord'
import { choiceOf } from '../../lines'

/** Orders and requests for refunds as the people of their store work on them. */

type Served = Pick<KeptOrder, 'merchantId' | 'shopId' | 'orderType'>

/** Whether the caller looks after an order: in the store that sells it, or in a small shop of his own. */
export const serves = (call: Call, { merchantId, shopId, orderType }: Served): boolean =>
  isStaff(call) &&
  (keeps(call, call.user, merchantId) ||
    (!same(orderType, T.packaging) &&
      !!call.user.listShopBase?.some(({ id }) => same(id, shopId as Loose))))

export const servedOrder = (call: Call, id: unknown = call.data.id): KeptOrder =>
  call.rows(orders).find((order) => same(order.id, id as Loose) && serves(call, order)) ??
  refuse('订单不存在')

/** Orders of the store or small shop that a call names; of all that the caller looks after when it names none. */
export function ordersOf(call: Call, named: Loose | undefined): KeptOrder[] {
  const served = call.rows(orders).filter((order) => serves(call, order))
  if (!named) return served
  if (call.user.listShopBase?.some(({ id }) => same(id, named)))
    return served.filter(({ shopId }) => same(shopId, named))
  const stores = askedStores(call, named)
  return served.filter(({ merchantId }) => stores.includes(merchantId))
}

/** What of a bundle is fetched at another store than the one that sells it, as that store reads the order. */
function fetchedAt(order: KeptOrder, store: number): KeptOrder | undefined {
  const isHere = (part: KeptShipment) =>
    same(part.merchantId, store) && part.mode === PICKUP && isGoods(part)
  const deliverList = order.deliverList?.filter(isHere)
  if (!deliverList?.length || order.merchantId === store) return undefined
  const { merchantName } = deliverList[0]!
  const ids = deliverList
    .flatMap(({ extendDTOList }) => extendDTOList)
    .map((item) => item.orderProductId)
  const isLineHere = (_: unknown, place: number) => ids.includes(order.purchases[place]!.id)
  return {
    ...order,
    mode: PICKUP,
    merchantId: store,
    merchantName,
    deliverTime: undefined,
    deliverList,
    products: order.products.filter(isLineHere),
    purchases: order.purchases.filter(isLineHere),
  }
}

/** Orders that a store's people may find at their counter: its own, and what others have sold to be fetched there. */
export function ordersAtCounter(call: Call, named: Loose = ''): KeptOrder[] {
  const own = ordersOf(call, named)
  if (!isStaff(call) || call.user.listShopBase?.some(({ id }) => same(id, named))) return own
  const isOwn = new Set(own)
  const stores = askedStores(call, named)
  return call.rows(orders).flatMap((order) => {
    if (isOwn.has(order)) return order
    return stores.flatMap((store) => fetchedAt(order, store) ?? []).slice(0, 1)
  })
}

export const orderAtCounter = (call: Call, id: unknown = call.data.id): KeptOrder =>
  ordersAtCounter(call).find((order) => same(order.id, id as Loose)) ?? refuse('订单不存在')

const kinds: Record<number, string> = {
  [T.ordinary]: '普通订单',
  [T.community]: '社区团购',
  [T.seckill]: '限时秒杀',
  [T.group]: '拼团订单',
  [T.city]: '同城配送',
  [T.newcomers]: '新人专区',
  [T.bargain]: '砍价订单',
  [T.crossBorder]: '海外购',
  [T.points]: '积分订单',
  [T.bundle]: '套餐订单',
  [T.staff]: '代客下单',
  [T.deduction]: '余额扣款',
  [T.online]: '在线激活',
  [T.service]: '服务订单',
  [T.instalments]: '分期订单',
  [T.open]: '产品开通',
  [T.packaging]: '包装定制',
}

function customer(records: Pick<Platform, 'rows'>, uid: number) {
  const { avatar, nickName } = personOf(records, uid)
  return { uid, avatar, nickName }
}

export const orderRow = (order: KeptOrder, call: Call): StoreOrder => ({
  ...orderRecord(order, call),
  ...customer(call, order.uid),
  orderTypeName: kinds[Number(order.orderType)] ?? kinds[T.ordinary],
})

type Standing = ReturnType<typeof standingOf>
/** What the tabs of the store's list ask for. */
const waiting: Record<string, (order: Standing) => boolean> = {
  2: (order) => offeredSteps(order).fh,
  3: (order) => offeredSteps(order).zt,
  4: (order) => offeredSteps(order).hx,
  6: ({ state }) => state === S.completed,
}
export const isWaitingFor = (typeState: Loose, order: Standing): boolean =>
  choiceOf(waiting, typeState)?.(order) ?? true

/** Requests about these orders that wait for a decision of their store. */
export function requestsToReview(call: Call, asked: { id: number }[]): KeptAfterSale[] {
  const ids = new Set(asked.map(({ id }) => id))
  return call.rows(afterSales).filter((request) => ids.has(request.orderId) && reviewOf(request))
}

/** A search names an order by its number, by the end of its customer's phone, or by its whole code. */
export const isNamed = ({ id, phone, code }: KeptOrder, search: string): boolean =>
  !search ||
  String(id).includes(search) ||
  code === search ||
  (search.length >= 4 && !!phone?.endsWith(search))

const refundNames: Record<number, string> = {
  [R.asked]: '待审核',
  [R.refused]: '审核失败',
  [R.approved]: '待寄回',
  [R.returning]: '退货中',
  [R.received]: '已收到退货',
  [R.toPay]: '待退款',
  [R.paying]: '退款中',
  [R.failed]: '退款失败',
  [R.paid]: '已退款',
  [R.withdrawn]: '已取消',
}
export const refundStateName = ({ refundState }: Pick<KeptAfterSale, 'refundState'>): string =>
  refundNames[Number(refundState)] ?? '售后中'

/** The goods that a request is about: single pieces, or the whole order. */
export function refundLines(request: KeptAfterSale, order: KeptOrder): RefundLine[] {
  if (isWhole(request))
    return order.products.map(({ pic, title, salePrice, propertiesList, quantity }) => ({
      image: pic,
      title,
      money: salePrice,
      specsList: propertiesList,
      quantity,
    }))
  return request.listRefundProduct.map(({ pic, productName, payMoney, specs, refundStock }) => ({
    image: pic,
    title: productName,
    money: payMoney,
    specsList: readJson<{ value: string }[]>(specs, []),
    quantity: refundStock,
  }))
}

export function refundRow(request: KeptAfterSale, order: KeptOrder, call: Call): StoreRefund {
  const productList = refundLines(request, order)
  return {
    ...customer(call, request.uid),
    id: request.id,
    productList,
    note: order.note,
    merchant: { title: nameOfStore(call.platform, order.merchantId) },
    quantity: productList.reduce((sum, { quantity }) => sum + Number(quantity), 0),
    refundMoney: request.refundMoney ?? 0,
    refundState: request.refundState,
    refundStateName: refundStateName(request),
  }
}
