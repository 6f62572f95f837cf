/*
 * Takes a customer's after-sale request from asking to sending the goods back or withdrawing.
 * Saving checks the order, prices the refund on the server, stores the request and tells the
 * store. Later calls look the request up among the customer's own and move it on by its
 * `refundState`, which the steps here check before they change anything. A return passes through
 * `update` once to choose a way, if none is set yet, and again to name the parcel.
 */
import type { AfterSaleDetail, RefundOption } from '@/records/afterSale'
import type { Loose } from '@/records/loose'
import { isOn, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { GOODS, MONEY, refundStates as S, returnWays } from '@/rules/order/afterSale'
import { allowedSteps } from '@/rules/order/order'
import { sentRecords } from '../../lines'
import { area, dateText, type Call } from '../../platform'
import { ownOrder } from '../../steps/order/askedOrders'
import { settingsOf } from '../../steps/order/heldOrder'
import { isCardUsed, orderRecord } from '../../steps/order/orderRecord'
import { chooseWay, end, refundRole, priceRefund, type Piece } from '../../steps/order/refunds'
import { refuse } from '../../table'
import { tellStore } from '../../tables/member/messages'
import { afterSales, type KeptAfterSale } from '../../tables/order/afterSales'
import { orders } from '../../tables/order/orders'
import { hasGoodsToReturn } from '../../tables/order/orderState'
import { reasons } from '../../tables/order/refundReasons'
import { returnAddresses } from '../../tables/store/returnAddresses'
import { stores } from '../../tables/store/stores'

/**
 * Both sides are compared loosely as text, so a code matches whether it was sent as a number or a
 * string. A missing list knows no value.
 */
const known = (list: RefundOption[] = [], value: unknown) =>
  list.some((option) => same(option.value, String(value)))

/**
 * Searches only the caller's own requests, so someone else's id is refused just like one that
 * doesn't exist.
 */
const find = (call: Call, field = 'id'): KeptAfterSale =>
  call.own(afterSales).find(({ id }) => id === call.number(field)) ?? refuse('售后申请不存在')

/** The pieces that a request names, by the shipments that hold them. */
const piecesOf = (text: unknown): Piece[] =>
  sentRecords<{ deliverId: Loose; refundProductList: unknown }>(text).flatMap(
    ({ deliverId, refundProductList }) =>
      sentRecords<Piece>(refundProductList).map(({ orderProductId, refundQuantity }) => ({
        orderProductId,
        deliverId,
        refundQuantity: Number(refundQuantity),
      })),
  )

export default area(({ get, getOnce, once, putOnce, platform }) => {
  platform.roles.push(refundRole)

  get('/api/orderRefund/refundReason', () => reasons)

  once('/api/orderRefund/save', (call) => {
    const { data, number, text, newId, now } = call
    const kept = ownOrder(call, 'orderId')
    const order = orderRecord(kept, call)
    if (!allowedSteps(order, isCardUsed(order)).askRefund || !isOn(order.isRefundStock))
      refuse('该订单不能申请售后')
    // Any value other than GOODS is taken as a refund of money alone.
    const refundType = number('refundType') === GOODS ? GOODS : MONEY
    const isReturn = refundType === GOODS
    if (!known(isReturn ? reasons.reason : reasons.refund, data.refundReason))
      refuse('请您填写退款原因')
    // Is `false` for a refund of money, which is stored below as a null `refundMethod`.
    const way = isReturn && Object.values(returnWays).find((way) => same(way, data.refundMethod))
    if (isReturn && !way) refuse('请您填写退货方式')

    // Undefined and empty mean different things: undefined says that this shop doesn't refund by
    // line, and `jsonStr` is ignored; an empty list says that the customer picked nothing, and is
    // refused.
    const isByLine = isOn(settingsOf(call).is_open_multiple_refund)
    const pieces = isByLine ? piecesOf(data.jsonStr) : undefined
    if (pieces && !pieces.length) refuse('请您选择退款商品')
    const amounts = priceRefund(platform, kept, pieces)
    // The amount sent is only compared, in cents to avoid rounding differences. What gets stored
    // comes from `priceRefund`, so a stale page can't set the sum.
    if (cents(amounts.refundMoney) !== cents(data.refundMoney))
      refuse('退款金额有变动，请返回后重新申请')
    const request: KeptAfterSale = {
      id: newId(),
      uid: kept.uid,
      orderId: kept.id,
      refundType,
      refundState: S.asked,
      refundMethod: way || null,
      refundReason: text('refundReason'),
      remarks: text('remarks'),
      imgUrl: text('imgUrl'),
      proInfo: kept.products.map(({ title }) => title).join(','),
      number: kept.products.reduce((sum, { quantity }) => sum + quantity, 0),
      createDate: dateText(now),
      ...amounts,
    }
    // Nobody brings back what is still in the store.
    if (isReturn && !hasGoodsToReturn(kept, request))
      Object.assign(request, { refundType: MONEY, refundMethod: null })
    // Stored only once the type is settled, so the table and the message to the store share the
    // same finished request.
    call.rows(afterSales).push(request)
    const brief = `${call.user.nickName} 申请退款 ${request.refundMoney} 元，请尽快处理`
    tellStore(platform, kept.merchantId, { businessType: 7, templateType: 8, brief }, request)
  })

  get('/api/orderRefund/detail', (call): AfterSaleDetail => {
    // Takes internal fields out of the answer; the parcel's messages are left out too.
    const { uid, messages, mobile, ...request } = find(call)
    return request
  })

  /** The customer says how the goods go back, or in which parcel they are. */
  putOnce('/api/orderRefund/update', (call) => {
    const { number, text, newId, now } = call
    const request = find(call)
    const { refundState, refundMethod, refundType } = request
    if (!same(refundState, S.approved) || !same(refundType, GOODS))
      refuse('售后状态已变化，请刷新后再试')
    // Without a way, this call only chooses one and ends here; express details sent along are not
    // read. They are expected in a later call.
    if (!refundMethod) {
      const way = Object.values(returnWays).find((way) => way === number('refundMethod'))
      return chooseWay(request, way ?? refuse('请您填写退货方式'))
    }
    const [express, expressNo] = [text('express'), text('expressNo').trim()]
    if (!express) refuse('请您选择快递公司')
    if (!expressNo) refuse('请您填写快递单号')
    const expressTime = dateText(now)
    // The first tracking message carries the same time as `expressTime`, so the parcel has a
    // history from the moment it is sent.
    Object.assign(request, {
      refundState: S.returning,
      deliverId: newId(),
      express,
      expressNo,
      expressTime,
      messages: [{ context: '快件已寄出，等待商家签收', ftime: expressTime }],
    })
  })

  getOnce('/api/orderRefund/cancel', (call) => {
    const request = find(call, 'refundId')
    const state = Number(request.refundState)
    // States are ordered numbers: everything from `failed` upwards is closed, and `refused` is
    // tested separately. Renumbering the states would change who may cancel.
    if (state === S.refused || state >= S.failed) refuse('退款已处理，不能取消')
    end(platform, request, S.withdrawn)
  })

  /** Where the goods go: what is brought back goes to the store itself. */
  get('/api/supplierDeliver/supplierReturnAddress', (call) => {
    const { orderId, refundMethod } = find(call, 'returnId')
    const seller = call.rows(orders).find(({ id }) => id === orderId)?.merchantId
    const store = call.rows(stores).find(({ id }) => id === seller)
    if (store && same(refundMethod, returnWays.store))
      return [{ address: store.address, contactName: store.title, contactPhone: store.phone }]
    // Reached for parcels, and also when the store's row is gone. Either way the answer is a list
    // with exactly one record.
    const set = call.rows(returnAddresses).find(({ merchantId }) => merchantId === seller)
    return [set ?? { address: '' }]
  })
})
