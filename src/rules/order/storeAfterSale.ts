/*
 * Turns the codes of a refund into what a store reads: hints, a notice, progress steps and the
 * decision that is due. Nothing here changes an order. The hint, the notice and the steps get type
 * and way through one reader; the notice first picks the request that speaks for the whole order,
 * while the steps follow the state of the order itself. Several tests are ranges, so the texts
 * depend on the numeric order of the refund states as well as on their names.
 */
import type { AfterSale } from '@/records/afterSale'
import type { Order } from '@/records/order'
import { same } from '../loose'
import { GOODS, MONEY, refundStates as S, returnWays, type Notice } from './afterSale'
import type { Step } from './order'

/** Requests for refunds in the words that the people of a store read. */

const ASKED = '客户已提交退款申请，去审核'
const AGREED = '客户提交的退款申请审核完成'
const RECEIVED = '客户寄回的已接收，请前往后台进行退款操作'

/**
 * Numbers allow strict comparison with the codes. A missing way becomes 0, so !way means that none
 * is chosen yet. An undefined state becomes NaN, which fails every comparison and leaves the hint
 * empty.
 */
const read = ({ refundState, refundType, refundMethod }: Omit<AfterSale, 'id'>) => ({
  state: Number(refundState),
  isReturn: same(refundType, GOODS),
  isMoney: same(refundType, MONEY) || same(refundType, 3),
  way: Number(refundMethod) || 0,
})
const isSent = (way: number) => way === returnWays.mail || way === returnWays.refused

/** Stands below the goods that a request is about. */
export function refundHintText(entry: Omit<AfterSale, 'id'>): string {
  const { state, isReturn, isMoney, way } = read(entry)
  const { refundFalseRes: reason } = entry
  if (state === 30 || state === 31) return ASKED
  // Paid and withdrawn are tested by their exact codes before the open range from S.failed up,
  // which would claim either of them if its code lies there.
  if (state === S.paid) return '退款完成'
  if (state === S.withdrawn) return '已取消售后'
  if (state >= S.failed) return '退款失败'
  if (isMoney) {
    if (state === S.refused)
      return `客户提交的退款申请，审核失败${reason ? `；原因：${reason}` : ''}`
    if (state === S.received) return ASKED
    return state === S.toPay || state === S.paying ? `${AGREED}，请前往后台进行退款操作` : ''
  }
  if (!isReturn) return ''
  if (state === S.refused)
    return `客户提交的退货申请，审核失败${reason ? `；失败原因：${reason}` : ''}`
  // Failed, paid, withdrawn and refused requests have returned by now, so this covers S.received
  // up to just below S.failed.
  if (state >= S.received) return RECEIVED
  if (state === S.approved) {
    if (!way) return '退款申请审核已完成，等待客户选择退货方式'
    return way === returnWays.store ? '' : `${AGREED}，等待客户填写物流信息`
  }
  if (state !== S.returning) return ''
  if (way === returnWays.store) return `${AGREED}，等待客户把商品送回门店`
  return isSent(way) ? '商品已寄回，请确认收货' : ''
}

/** The request about the order as a whole; where single goods have requests, they tell. */
export function wholeRequest(order: Order): AfterSale | undefined {
  // Just the first request is looked at: if that one is withdrawn, the result is undefined even
  // when others follow.
  const [entry] = order.orderRefundList ?? []
  const isByItem = order.deliverList?.some(({ extendDTOList }) =>
    extendDTOList?.some(({ refundOrderList }) => refundOrderList?.length),
  )
  return entry && !isByItem && !same(entry.refundState, S.withdrawn) ? entry : undefined
}

/** What stands above an order that is refunded as a whole. */
export function storeNotice(order: Order): Notice | undefined {
  const entry = wholeRequest(order)
  if (!entry) return undefined
  const { state, isReturn, way } = read(entry)
  // Narrower than the isMoney that read returns: type 3 doesn't count here.
  const isMoney = same(entry.refundType, MONEY)
  const isIn = (...states: number[]) => states.includes(state)
  const { refundGoodReviewTime: reviewed, refundOverTime: ended } = entry
  // The first row that holds wins, so order matters: the third row doesn't ask for a chosen way,
  // because the second has already caught approved returns without one.
  const told: [holds: boolean, text: string, note?: string][] = [
    [
      isIn(30, 31) || (isIn(S.received, S.toPay) && isMoney),
      '客户提交了退款申请，退款处理中',
      entry.createDat,
    ],
    [
      isIn(S.approved) && isReturn && !way,
      '客户提交了退款申请审核完成,等待用户选择退货方式',
      reviewed,
    ],
    [
      isIn(S.approved) && isReturn && way !== returnWays.store,
      '客户提交了退款审核，等待用户寄货中',
      reviewed,
    ],
    [isIn(S.paying) && isMoney, '客户提交了退款审核，退款处理中', entry.refundReviewTime],
    [isIn(S.returning) && isReturn && way === returnWays.store, '等待客户送回门店', reviewed],
    [isIn(S.refused) && (isMoney || isReturn), '售后审核失败', ended],
    [
      isIn(S.returning) && isReturn && isSent(way),
      '客户已退货',
      way === returnWays.mail ? entry.expressTime : reviewed,
    ],
    [isIn(S.received, S.toPay, S.paying) && isReturn, '商品已接收，等待支付中', entry.receiveTime],
    [isIn(S.paid), '退款完成', ended],
    [state >= S.failed, '退款失败', order.refundFalseRes],
  ]
  const found = told.find(([holds]) => holds)
  // Some states have no row, such as an approved return that the customer will bring to the store.
  if (!found) return undefined
  const [, text, note] = found
  // A refused request gives its reason apart from the note; a failed refund has its reason, taken
  // from the order, as the note.
  return { text, note, reason: isIn(S.refused) ? entry.refundFalseRes : undefined }
}

/** How far the refund of an order has come; empty for orders that nobody wants his money back for. */
export function storeRefundSteps({ state, orderRefundList }: Order): Step[] {
  const [entry] = orderRefundList ?? []
  // This state is the order's, not the request's; the first request adds only type and way.
  if (state < 30 || !entry) return []
  const { isReturn, way } = read(entry)
  const isMoney = same(entry.refundType, MONEY)
  const isMailed = isReturn && way === returnWays.mail
  // Neither of these ways shows 待寄回, but both show 退货中.
  const isBrought = (isReturn && way === returnWays.store) || way === returnWays.refused
  const isRefused = state === S.refused
  // A refused order keeps just 待审核 and 审核失败, both reached. Otherwise 退款中 is reached from
  // S.received for returns, but only from S.paying for money alone.
  const steps: [text: string, isShown: boolean, isReached: boolean][] = [
    ['待审核', true, true],
    ['审核失败', isRefused, true],
    ['待寄回', !isRefused && isMailed, state >= S.approved],
    ['退货中', !isRefused && (isMailed || isBrought), state >= S.returning],
    ['退款中', !isRefused, (isMoney && state >= S.paying) || (isReturn && state >= S.received)],
    [state > S.failed ? '已退款' : '退款失败', !isRefused, state >= S.failed],
  ]
  return steps.flatMap(([text, isShown, isReached]) => (isShown ? [{ text, isReached }] : []))
}

const ways: Record<number, string> = {
  [returnWays.mail]: '邮寄',
  [returnWays.store]: '送回门店',
  [returnWays.refused]: '货物拒收',
}
export const returnWayText = ({ refundMethod }: Pick<AfterSale, 'refundMethod'>): string =>
  ways[Number(refundMethod)] ?? ''

export const refundTypeText = ({ refundType }: Pick<AfterSale, 'refundType'>): string =>
  same(refundType, MONEY) ? '只退款' : '退货并退款'

/** What the store is to decide now: whether to agree, or whether the goods came back well. */
export function reviewOf({ refundState }: Pick<AfterSale, 'refundState'>) {
  // S.received calls for agreement too, as refundHintText asks for a review of money requests in
  // that state.
  const state = Number(refundState)
  if (state === S.asked || state === S.received) return 'request'
  return state === S.returning ? 'goods' : undefined
}
