import type { AfterSale, AfterSaleDetail } from '@/records/afterSale'
import type { Order } from '@/records/order'
import { same } from '../loose'

/** The states of a request for a refund, and of an order that is refunded as a whole. */
export const refundStates = {
  asked: 30,
  refused: 32,
  /** The goods may go back: the buyer says how, or sends them. */
  approved: 35,
  /** The goods are on their way back, or are to be brought to the store. */
  returning: 36,
  /** The store has the goods back. */
  received: 39,
  /** The store is to pay, is paying, could not pay, has paid. */
  toPay: 40,
  paying: 41,
  failed: 42,
  paid: 43,
  withdrawn: 49,
} as const
const S = refundStates

/** The ways in which goods go back. */
export const returnWays = { mail: 1, store: 2, refused: 3 } as const

/** Money only, or goods and money. */
export const MONEY = 1
export const GOODS = 2

/** Ended without money, so that the same pieces can be asked for again. */
export const isVoid = ({ refundState }: Pick<AfterSale, 'refundState'>): boolean =>
  [S.refused, S.failed, S.withdrawn].some((state) => same(state, refundState))

/** Every request about an order, those about the whole of it first; one can be about several items. */
export function requestsOf(order: Pick<Order, 'orderRefundList' | 'deliverList'>): AfterSale[] {
  const items = (order.deliverList ?? []).flatMap(({ extendDTOList }) => extendDTOList ?? [])
  const all = [order.orderRefundList, ...items.map(({ refundOrderList }) => refundOrderList)]
  return [...new Map(all.flatMap((list) => list ?? []).map((each) => [each.id, each])).values()]
}

/** Whether the newest request about an order has ended, with money or without. */
export function isNewestEnded(order: Parameters<typeof requestsOf>[0]): boolean {
  const newest = requestsOf(order).toSorted((a, b) => Number(b.id) - Number(a.id))[0]
  return !newest || isVoid(newest) || same(newest.refundState, S.paid)
}

const ASKED = '您已提交退款申请，等待审核中'
const APPROVED = '您提交的退款申请审核完成'
const CHOOSE_WAY = `${APPROVED},请选择退货方式`
const SEND = `${APPROVED}，请填写物流信息`
const BRING = `${APPROVED}，请您把商品送回门店`
const SENT = '商品已寄回，等待卖家确认收货'
const RECEIVED = '您寄回的商品卖家已接收，等待卖家退款中'
const TO_BE_PAID = `${APPROVED}，等待卖家退款中`
const REFUSED = { money: '您提交的退款申请，审核失败', goods: '您提交的退货申请，审核失败' }

/** A request in numbers: its state, whether goods go back, and how, 0 while nobody has chosen. */
const read = ({ refundState, refundType, refundMethod }: Omit<AfterSale, 'id'>) => ({
  state: Number(refundState),
  isReturn: same(refundType, GOODS),
  isMoney: same(refundType, MONEY) || same(refundType, 3),
  way: Number(refundMethod) || 0,
})
const isSent = (way: number) => way === returnWays.mail || way === returnWays.refused

/** What the buyer reads of a request below the goods that it is about. */
export function refundHintText(entry: Omit<AfterSale, 'id'>): string {
  const { state, isReturn, isMoney, way } = read(entry)
  if (state === 30 || state === 31) return ASKED
  if (state === S.paid) return '退款完成'
  if (state === S.withdrawn) return '已取消售后'
  if (state >= S.failed) return '退款失败'
  if (isReturn) return returnHint(state, way, entry.refundFalseRes)
  if (!isMoney) return ''
  const reason = entry.refundFalseRes ? `；原因：${entry.refundFalseRes}` : ''
  if (state === S.refused) return `${REFUSED.money}，请联系商家${reason}`
  if (state === S.received) return ASKED
  return state === S.toPay || state === S.paying ? TO_BE_PAID : ''
}

function returnHint(state: number, way: number, refusal?: string): string {
  const reason = refusal ? `；失败原因：${refusal}` : ''
  if (state === S.refused) return `${REFUSED.goods}，请联系商家${reason}`
  if (state === S.approved) return way ? (isSent(way) ? SEND : '') : CHOOSE_WAY
  if (state === S.returning) return isSent(way) ? SENT : way ? BRING : ''
  return state >= S.received ? RECEIVED : ''
}

export interface Notice {
  text: string
  reason?: string
  /** When it came to this, or why. */
  note?: string
}

/** What stands above an order that is refunded as a whole; its goods have no requests of their own. */
export function refundNotice(order: Order): Notice | undefined {
  const entry = order.orderRefundList?.[0]
  const isByItem = order.deliverList?.some((shipment) =>
    shipment.extendDTOList?.some(({ refundOrderList }) => refundOrderList?.length),
  )
  if (!entry || isByItem || same(entry.refundState, S.withdrawn)) return undefined
  const { state, isReturn, way } = read(entry)
  const { refundOverTime, refundGoodReviewTime, refundFalseRes } = entry
  if (state === 30 || state === 31) return { text: ASKED, note: entry.createDat }
  if (state === S.paid) return { text: '退款完成', note: refundOverTime }
  if (state >= S.failed) return { text: '退款失败', note: order.refundFalseRes }
  if (isReturn) {
    if (state === S.refused)
      return { text: `${REFUSED.goods}，请联系商家`, reason: refundFalseRes, note: refundOverTime }
    if (state >= S.received) return { text: RECEIVED, note: entry.receiveTime }
    const text = returnHint(state, way)
    const isMailed = state === S.returning && way === returnWays.mail
    return text ? { text, note: isMailed ? entry.expressTime : refundGoodReviewTime } : undefined
  }
  if (!same(entry.refundType, MONEY)) return undefined
  if (state === S.refused)
    return { text: `${REFUSED.money}，请联系商家`, reason: refundFalseRes, note: refundOverTime }
  if (state === S.received || state === S.toPay) return { text: ASKED, note: entry.createDat }
  return state === S.paying ? { text: TO_BE_PAID, note: entry.refundReviewTime } : undefined
}

/** How a request ended: 43 alone is a refund, 49 was withdrawn by the buyer. */
const ending = (state: number, paid: string) =>
  state === S.withdrawn ? '已取消售后' : state === S.paid ? paid : '退款失败'

type Request = Omit<AfterSaleDetail, 'refundType' | 'orderId' | 'id'>

/** The steps of a request; `kind` is the one that its page was opened with. */
export function refundSteps(request: Request, kind: AfterSale['refundType']) {
  const { state, isReturn, isMoney, way } = read({ ...request, refundType: kind })
  const isRefused = state === S.refused
  // How far it had come when it was withdrawn, the state no longer says.
  const isGoingOn = !isRefused && state !== S.withdrawn
  const isPaying =
    state >= S.paying || (isReturn && state >= S.received) || (isMoney && state === S.toPay)
  const steps: [text: string, isShown: boolean, isReached: boolean][] = [
    ['待审核', true, state >= S.asked],
    ['审核失败', isRefused, true],
    ['待寄回', isGoingOn && isReturn && way === returnWays.mail, state >= S.approved],
    ['退货中', isGoingOn && isReturn && way > 0, state >= S.returning],
    ['退款中', isGoingOn, isPaying],
    [state < S.failed ? '已退款' : ending(state, '已退款'), !isRefused, state >= S.failed],
  ]
  return steps.flatMap(([text, isShown, isReached]) => (isShown ? { text, isReached } : []))
}

export interface ProgressEntry {
  text: string
  isCurrent: boolean
  time?: string
}

/** What has happened to a request, newest first. */
export function refundProgress(request: Request, kind: AfterSale['refundType']): ProgressEntry[] {
  const { state, isReturn, isMoney, way } = read({ ...request, refundType: kind })
  const { refundGoodReviewTime, refundOverTime } = request
  const isWithdrawn = state === S.withdrawn
  const isMailed = isReturn && state >= S.approved && way === returnWays.mail
  const isApproved = isMoney && state >= S.toPay
  const entries: [text: string, isShown: boolean, isCurrent: boolean, time?: string][] = [
    [
      ending(state, '退款成功'),
      state >= S.failed,
      state >= S.paid,
      isWithdrawn || state === S.paid ? refundOverTime : request.refundFalseRes,
    ],
    [RECEIVED, isReturn && state >= S.received, state <= S.paying, request.receiveTime],
    [
      SENT,
      isReturn && state >= S.returning && isSent(way),
      state === S.returning,
      way === returnWays.mail ? request.expressTime : refundGoodReviewTime,
    ],
    [
      CHOOSE_WAY,
      isReturn && state >= S.approved && !way,
      state === S.approved,
      refundGoodReviewTime,
    ],
    [
      isApproved ? TO_BE_PAID : SEND,
      isMailed || isApproved,
      isApproved ? state <= S.paying : state === S.approved,
      refundGoodReviewTime || request.refundReviewTime,
    ],
    [
      BRING,
      isReturn && state === S.returning && way === returnWays.store,
      true,
      refundGoodReviewTime,
    ],
    [REFUSED.money, state === S.refused, true, refundOverTime],
    [ASKED, state >= S.asked, state === S.asked, request.createDate],
  ]
  // Of a withdrawn request only the times tell what had happened.
  return entries.flatMap(([text, isShown, isCurrent, time]) =>
    isShown && (time || !isWithdrawn) ? { text, isCurrent, time } : [],
  )
}

/** What the buyer can do about his request. */
export function requestSteps(request: Request, kind: AfterSale['refundType']) {
  const { state, isReturn, way } = read({ ...request, refundType: kind })
  const isApproved = isReturn && state === S.approved
  return {
    send: isApproved && way === returnWays.mail,
    chooseWay: isApproved && !way,
    withdraw: state !== S.refused && state < S.failed,
  }
}
