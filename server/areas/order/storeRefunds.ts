/*
 * Lets a store look into requests for refunds and decide on them. Both deciding routes find the
 * request together with its order, check that it is at the right stage, and then leave the change
 * to the refund steps. A request that wants goods back can pass through here twice: first for the
 * review, then when the goods arrive. The two reading routes show the same request in different
 * shapes, one by its own id and one by its order.
 */
import type { RefundReport, RefundReview } from '@/records/storeOrder'
import { isOn, same } from '@/rules/loose'
import { GOODS, MONEY, refundStates as S } from '@/rules/order/afterSale'
import { refundTypeText, reviewOf } from '@/rules/order/storeAfterSale'
import { area, type Call } from '../../platform'
import { approve, end, receiveGoods } from '../../steps/order/refunds'
import { refundLines, refundStateName, servedOrder, serves } from '../../steps/order/storeDesk'
import { refuse } from '../../table'
import { afterSales, type KeptAfterSale } from '../../tables/order/afterSales'
import { orders } from '../../tables/order/orders'
import { hasGoodsToReturn } from '../../tables/order/orderState'
import { reasons } from '../../tables/order/refundReasons'

/** A request about an order that the caller looks after. */
function find(call: Call) {
  const request = call.rows(afterSales).find(({ id }) => same(id, call.data.id))
  // The request itself does not say who may see it, so its order is fetched for the check by
  // serves. An unknown id and another store's request get the same answer.
  const order = request && call.rows(orders).find(({ id }) => id === request.orderId)
  return order && serves(call, order) ? { request, order } : refuse('售后申请不存在')
}

/**
 * Looks through both lists, and the first match wins. A code found in neither gives undefined, so
 * the report simply has no reason.
 */
const reasonOf = ({ refundReason }: KeptAfterSale): string | undefined =>
  [...(reasons.refund ?? []), ...(reasons.reason ?? [])].find(({ value }) =>
    same(value, refundReason),
  )?.label

/** What has happened to a request, oldest first. */
function progress(request: KeptAfterSale): RefundReport['dto'] {
  const { createDate, refundReviewTime, refundGoodReviewTime, expressTime, receiveTime } = request
  // The order of these rows is the order of the answer; nothing is sorted by time later.
  const events: [remarks: string, userName: string, value: string, at?: string][] = [
    ['提交售后申请', '客户', '待审核', createDate],
    ['审核售后申请', '门店', '已通过', refundReviewTime ?? refundGoodReviewTime],
    ['寄回商品', '客户', '退货中', expressTime],
    ['确认收到退货', '门店', '已收到退货', receiveTime],
    ['售后结束', '平台', refundStateName(request), request.refundOverTime],
  ]
  // A step without a time has not happened and is dropped. A request with only createDate and
  // refundReviewTime gives two entries.
  return events.flatMap(([remarks, userName, updateNowValue, at]) =>
    at ? [{ remarks, userName, updateNowValue, createDate: at }] : [],
  )
}

/** Requests for refunds as their store looks into them. */
export default area(({ get, putOnce, platform }) => {
  get('/api/v3/store/refund/detail', (call): RefundReview => {
    const { request, order } = find(call)
    const { id, orderId, refundState, refundType, refundMethod, refundMoney } = request
    const { remarks, imgUrl, refundFalseRes, express, expressNo, createDate } = request
    return {
      id,
      orderId,
      refundState,
      refundStateName: refundStateName(request),
      refundType,
      refundMethod,
      refundMoney,
      refundReasonName: reasonOf(request),
      remarks,
      imgUrl,
      refundFalseRes,
      createdDate: createDate,
      express: { express, expressNo },
      productList: refundLines(request, order),
    }
  })

  get('/api/orderRefund/refundDataShow', (call): RefundReport | null => {
    const { id } = servedOrder(call, call.data.orderId)
    // An order can have several requests, and the one kept last is shown.
    const request = call.rows(afterSales).findLast(({ orderId }) => orderId === id)
    if (!request) return null
    const { refundState, refundType, refundMethod, refundMoney, remarks, imgUrl } = request
    return {
      refundState,
      refundType,
      refundTypeName: refundTypeText(request),
      refundMethod,
      refundMoney,
      refundReasonName: reasonOf(request),
      remarks,
      imgUrl,
      express: request.express,
      expressNo: request.expressNo,
      dto: progress(request),
    }
  })

  /** The store agrees or refuses; it may want its goods back first, or let the customer keep them. */
  putOnce('/api/orderRefund/apply', (call) => {
    const { request, order } = find(call)
    // Keeps a second answer from changing a request that is no longer up for review.
    if (reviewOf(request) !== 'request') refuse('售后状态已变化')
    if (!isOn(call.data.checkState))
      return end(platform, request, S.refused, call.text('refundFalseRes'))
    // Anything other than GOODS counts as a refund of money only.
    const kind = call.number('refundType') === GOODS ? GOODS : MONEY
    // Asked before the request is touched, so a refusal here leaves its type as it was.
    if (kind === GOODS && !hasGoodsToReturn(order, request))
      refuse('没有需要退回的商品，请选择“只退款”')
    // Once the goods have been received the type stays as it is, whatever the form sends. It has
    // to be set before approve, which is given only the request.
    if (!same(request.refundState, S.received)) request.refundType = kind
    approve(platform, request)
  })

  /** The goods are back: they can be sold again, or the request ends without money. */
  putOnce('/api/orderRefund/goodRefund', (call) => {
    const { request } = find(call)
    // Only a request that waits for its goods passes; one still under first review has to go
    // through the apply route.
    if (reviewOf(request) !== 'goods') refuse('售后状态已变化')
    if (isOn(call.data.checkState)) receiveGoods(platform, request)
    else end(platform, request, S.refused, call.text('refundFalseRes'))
  })
})
