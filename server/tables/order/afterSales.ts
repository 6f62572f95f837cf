/*
 * Keeps the requests for refunds and fills their table with demo ones. Each short row of demo
 * names an order, a line in it and a state; made looks the order up and works out the rest: the
 * money, the times of the steps passed and, for goods sent back by mail, the parcel. The list of
 * pieces alone tells whether a request is about single lines or the whole order.
 */
import type { AfterSaleDetail, RefundedProduct } from '@/records/afterSale'
import type { ShipmentItem, Track } from '@/records/order'
import { cents, yuan } from '@/rules/money'
import { GOODS, refundStates as S, returnWays } from '@/rules/order/afterSale'
import { wholePayment } from '@/rules/order/refund'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'
import type { KeptOrder } from './keptOrder'
import { lineOf, orders } from './orders'

/** A request for a refund as the platform keeps it. */
export interface KeptAfterSale extends AfterSaleDetail, Track {
  uid: number
  /** Pieces of single lines; empty when the order is refunded as a whole. */
  listRefundProduct: (RefundedProduct & { orderProductId: number; deliverId: number })[]
}

export const isWhole = ({ listRefundProduct }: KeptAfterSale): boolean => !listRefundProduct.length

/** Pieces of an order's line as a request lists them, with the part of the order that holds them. */
export function refunded(order: KeptOrder, item: ShipmentItem, quantity: number) {
  // An id that none of the order's purchases has gives no line, and reading line.id then throws.
  const line = lineOf(order, item.orderProductId)
  // payMoney and integral are those of one piece, and refundStock holds the count: three pieces at
  // 20.00 give payMoney 20.00 and refundStock 3.
  return {
    orderProductId: Number(item.orderProductId),
    deliverId: Number(item.deliverId),
    productId: line.id,
    productName: line.title,
    pic: line.pic,
    specs: line.propertiesList?.length ? JSON.stringify(line.propertiesList) : 'DEFAULT_SKU',
    payMoney: line.salePrice,
    integral: line.integral,
    refundStock: quantity,
    store: 1,
  }
}

type Row = [
  orderId: number,
  /** The place of its line in the order; -1 for the whole order. */
  line: number,
  kind: number,
  state: number,
  way?: number,
]

/**
 * The position in this list makes the id, 5901 plus the index: the row of 5013 gets 5901, that of
 * 5023 gets 5903. A row put in between moves the ids of those after it.
 */
const demo: Row[] = [
  [5013, -1, 1, S.asked],
  [5016, -1, 1, S.asked],
  [5023, 1, 2, S.approved],

  [5053, 0, 1, S.asked],
  [5053, 1, 1, S.refused],
  [5053, 2, 1, S.toPay],
  [5053, 3, 1, S.paying],
  [5053, 4, 1, S.failed],
  [5053, 5, 3, S.paid],
  [5053, 6, 1, S.withdrawn],

  [5054, 0, 2, S.asked, returnWays.mail],
  [5054, 1, 2, S.refused, returnWays.mail],
  [5054, 2, 2, S.approved],
  [5054, 3, 2, S.approved, returnWays.mail],
  [5054, 4, 2, S.returning, returnWays.mail],
  [5054, 5, 2, S.returning, returnWays.store],
  [5054, 6, 2, S.returning, returnWays.refused],
  [5054, 7, 2, S.received, returnWays.mail],
  [5054, 8, 2, S.paid, returnWays.store],

  [5055, -1, 1, S.toPay],
  [5056, -1, 2, S.paying, returnWays.mail],
  [5057, -1, 1, S.failed],
  [5058, -1, 1, S.paid],
]

const HOUR = 3_600_000

function made(platform: Platform, row: Row, index: number): KeptAfterSale {
  const [orderId, place, refundType, refundState, refundMethod] = row
  const order = platform.rows(orders).find(({ id }) => id === orderId)!
  const line = order.products[place]
  // Place -1 finds neither a line nor a purchase, so item stays undefined and the list of pieces
  // empty, which makes the request one about the whole order. Parts name a line by the id of its
  // purchase, not by its place.
  const item = order.deliverList
    ?.flatMap(({ extendDTOList }) => extendDTOList)
    .find(({ orderProductId }) => orderProductId === order.purchases[place]?.id)
  // In cents, for all pieces of the line: 2 at 12.50 make 2500.
  const amount = line ? cents(line.salePrice) * line.quantity : wholePayment(order)
  const isReturn = refundType === GOODS
  // The hours count back from now and shrink with each step: asked 30, reviewed 24, mailed 20,
  // received 6, over 2. A new step needs a number between its neighbours, or the history runs
  // backwards.
  const hoursAgo = (hours: number) => dateText(platform.now() - hours * HOUR)
  const since = (isReached: boolean, hours: number) => (isReached ? hoursAgo(hours) : undefined)
  // Comparing by size relies on the numbers of refundStates growing as a return proceeds.
  const isMailed = refundMethod === returnWays.mail && refundState >= S.returning
  return {
    id: 5901 + index,
    uid: order.uid,
    orderId,
    refundType,
    refundState,
    refundMethod: refundMethod ?? null,
    refundMoney: yuan(amount),
    refundPayMoney: yuan(amount),
    refundReason: isReturn ? 12 : 1,
    remarks: isReturn ? '收到的颜色和页面不一样' : '',
    imgUrl: isReturn && line ? [line.pic, line.pic.replace('.png', '_2.png')].join(',') : '',
    proInfo: order.products.map(({ title }) => title).join(','),
    number: order.products.reduce((sum, { quantity }) => sum + quantity, 0),
    listRefundProduct: item ? [refunded(order, item, item.deliverQuantity)] : [],
    createDate: hoursAgo(30),
    refundReviewTime: since(!isReturn && refundState >= S.toPay && refundState < 49, 24),
    refundGoodReviewTime: since(isReturn && refundState >= S.approved, 24),
    receiveTime: since(isReturn && refundState >= S.received, 6),
    refundOverTime: since(refundState === S.refused || refundState >= S.failed, 2),
    refundFalseRes:
      { [S.refused]: '商品已拆封使用，不支持退款', [S.failed]: '付款账户已注销' }[refundState] ??
      '',
    ...(isMailed && {
      deliverId: 5901 + index,
      express: '山海快递',
      expressNo: `SH7788${5901 + index}`,
      expressTime: hoursAgo(20),
      messages: [
        { context: '快件正在派送，请商家留意签收', ftime: hoursAgo(7) },
        { context: '快递员已取件', ftime: hoursAgo(20) },
      ],
    }),
  }
}

export const afterSales = table<KeptAfterSale>(
  'afterSales',
  (platform) => demo.map((row, index) => made(platform, row, index)),
  { stays: true },
)
