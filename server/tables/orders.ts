/*
 * Keeps the customers' orders and builds the records that are read from them. Each demo row is
 * turned into a full order: its person, store and products are looked up, the prices of the moment
 * go into order lines, and a paid order is split into shipments. When a customer reads an order,
 * some of the kept fields are dropped and the name of its state is added. The lines and the
 * purchases of an order are parallel lists matched by index, so both must keep the same order.
 */
import type { Order, OrderLine, Shipment } from '@/records/order'
import type { SkuProperty } from '@/records/product'
import type { Purchase } from '@/records/purchase'
import { CITY, MAIL, PICKUP } from '@/rules/delivery'
import { readJson, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { orderTypes } from '@/rules/orderTypes'
import { people } from '../people'
import { dateText, type Platform } from '../platform'
import { table } from '../table'
import { offered, products, type ShopProduct, type StockedSku } from './products'
import type { KeptPurchase } from './purchases'
import { stores } from './stores'

/** An order as the platform keeps it. */
export interface KeptOrder extends Omit<Order, 'stateName'> {
  /** Who pays it and gets it. */
  uid: number
  /**
   * Unlike the other fields declared here, this one stays in what orderRecord returns; shipmentsOf
   * also copies it to each shipment.
   */
  merchantId: number
  /** What it was made of; goes back where it came from when nobody pays. */
  purchases: KeptPurchase[]
  /** The customer's coupon that it spends. */
  couponId?: number
  /** When he wants it brought: "3-8 9:00-10:00". */
  deliveryTime?: string
}

const stateNames: Record<number, string> = {
  1: '待付款',
  3: '待发货',
  4: '待提货',
  5: '待收货',
  6: '已签收',
  7: '已完成',
  8: '已取消',
  9: '已退款',
  10: '已关闭',
  20: '待开方',
  21: '问诊中',
  22: '开方失败',
  25: '处方审核',
  26: '处方待确认',
  27: '审方失败',
}

/** The order as its customer reads it. */
export function orderRecord({
  uid,
  purchases,
  couponId,
  deliveryTime,
  ...order
}: KeptOrder): Order {
  // State 3 has two names: order 5003, which is picked up, reads 待配货, while 5002, which is mailed,
  // reads 待发货.
  const isReady = order.state === 3 && order.mode === PICKUP
  // A state that has no entry in stateNames reads as 售后中, so a new state needs its name there.
  const stateName = isReady ? '待配货' : (stateNames[order.state] ?? '售后中')
  return { ...order, stateName }
}

const valuesOf = ({ properties }: Pick<StockedSku, 'properties'>) =>
  readJson<SkuProperty[]>(properties, []).map(({ value }) => ({ value }))

/** So many pieces of a SKU, at the price of the moment that they were ordered. */
export function orderLine(
  product: ShopProduct,
  sku: StockedSku,
  { quantity, price }: Pick<Purchase, 'quantity' | 'price'>,
): OrderLine {
  // Title, picture and price are copied, so an order keeps what was agreed when the product is
  // renamed or repriced later.
  return {
    id: product.id,
    title: product.title,
    pic: sku.skuPic || product.pic,
    quantity,
    salePrice: price,
    integral: product.integral,
    propertiesList: valuesOf(sku),
    refundStock: 0,
    productForm: product.productForm,
    isOtc: product.isOtc,
    merchantIds: product.merchantIds,
    cardRule: same(product.productForm, 2) ? 2 : undefined,
    fictitiousRule: same(product.productForm, 3) ? { openMode: 1 } : undefined,
  }
}

/** The parts that a paid order reaches its customer in: goods together, services and online goods apart. */
export function shipmentsOf(order: KeptOrder, newId: () => number, state = 1): Shipment[] {
  const { products: lines, purchases, mode, merchantId, merchantName } = order
  // A line without a productForm counts as form 1, and Number lets "2" and 2 fall together. Lines
  // of the forms 1, 2, 1 give two shipments, in the order in which the forms first appear.
  return [...new Set(lines.map(({ productForm }) => Number(productForm ?? 1)))].map((form) => {
    // Taken once for each shipment, because its items repeat it as their deliverId.
    const id = newId()
    // The index is that of the whole order, so the purchase has to be looked up before lines of
    // other forms are dropped; filtering first would pair lines with the wrong SKU.
    const items = lines.flatMap((line, index) =>
      Number(line.productForm ?? 1) === form ? [{ line, purchase: purchases[index] }] : [],
    )
    return {
      id,
      orderId: order.id,
      state,
      mode,
      productForm: form,
      merchantId,
      merchantName,
      isRefundStock: 1,
      extendDTOList: items.map(({ line, purchase }) => ({
        productId: line.id,
        productName: line.title,
        pic: line.pic,
        specsList: line.propertiesList,
        money: line.salePrice,
        salePrice: line.salePrice,
        integral: line.integral,
        deliverQuantity: line.quantity,
        shouldQuantity: line.quantity,
        refundStock: 0,
        deliverId: id,
        orderProductId: line.id,
        skuId: purchase?.skuId,
        isOtc: line.isOtc,
        merchantCount: line.merchantIds?.length,
        refundOrderList: [],
      })),
    }
  })
}

type Row = [
  uid: number,
  merchantId: number,
  state: number,
  mode: number,
  daysAgo: number,
  productIds: number[],
  more?: Partial<KeptOrder>,
]

const REFUND_ASKED = { id: 5901, refundType: 1, refundState: 30 }
const PACKAGING = { orderType: orderTypes.packaging }

/**
 * The place of a row decides its order's id, from 5001 on, and the code, purchase ids and shipment
 * ids follow from that. Add new rows at the end, or the later orders change their ids.
 */
const demo: Row[] = [
  [1001, 11, 1, MAIL, 0, [2007, 2303]],
  [1001, 11, 3, MAIL, 1, [2201]],
  [1001, 12, 3, PICKUP, 1, [2005]],
  [1001, 12, 5, MAIL, 3, [2001]],
  [1001, 11, 7, MAIL, 18, [2302, 2403], { balancePayMoney: '71.50' }],
  [1001, 11, 7, CITY, 25, [2301], { orderType: orderTypes.city }],
  [1001, 13, 3, MAIL, 4, [2501], PACKAGING],
  [1003, 11, 3, MAIL, 1, [2206]],
  [1003, 11, 3, CITY, 0, [2403, 2301], { orderType: orderTypes.city }],
  [1003, 11, 4, PICKUP, 2, [2205]],
  [1003, 12, 5, MAIL, 2, [2004]],
  [1003, 12, 5, MAIL, 3, [2002, 2008]],
  [1003, 11, 7, MAIL, 6, [2001], { balancePayMoney: '268.00', orderRefundList: [REFUND_ASKED] }],
  [1003, 12, 7, PICKUP, 30, [2011]],
  [1004, 11, 1, MAIL, 0, [2404]],
  [1004, 11, 5, MAIL, 9, [2105], { orderRefundList: [{ ...REFUND_ASKED, id: 5902 }] }],
  [1004, 12, 4, PICKUP, 1, [2006]],
  [1002, 14, 3, MAIL, 2, [2601]],
  [1002, 14, 7, MAIL, 40, [2604]],
  [1005, 11, 7, CITY, 12, [2304], { orderType: orderTypes.city }],
]

const DAY = 86_400_000

/** A finished record of a demo row: bought at the price of now, a while ago. */
function made(platform: Platform, row: Row, id: number): KeptOrder {
  const { rows, now } = platform
  const [uid, merchantId, state, mode, daysAgo, productIds, more] = row
  // The person, the store and the products that a row names must exist in their tables; otherwise
  // filling this table throws.
  const person = rows(people).find((each) => each.id === uid)!
  const store = rows(stores).find((each) => each.id === merchantId)!
  const bought = productIds.map((productId) => {
    const product = rows(products).find((each) => each.id === productId)!
    return { product, sku: offered(product) }
  })
  const lines = bought.map(({ product, sku }) =>
    orderLine(product, sku, { quantity: 1, price: sku.salePrice }),
  )
  // Added up in cents to avoid rounding errors. Quantity is left out of the sum because each line
  // here is a single piece.
  const money = lines.reduce((sum, { salePrice }) => sum + cents(salePrice), 0)
  // The extra hour puts even a row of 0 days in the past, so that its payment a minute later is
  // past too.
  const created = now() - daysAgo * DAY - 3_600_000
  // State 1 waits for payment; the other states used in demo come after it.
  const isPaid = state !== 1
  // What the row adds is spread last and so wins over the defaults: order 5007 gets its packaging
  // orderType that way. A balancePayMoney is also taken off payMoney above, so both agree.
  const order: KeptOrder = {
    id,
    uid,
    code: String(id * 7919).padStart(8, '0'),
    state,
    orderType: orderTypes.ordinary,
    mode,
    createDate: dateText(created),
    payTime: isPaid ? dateText(created + 60_000) : undefined,
    deliverTime: state >= 5 ? dateText(created + DAY / 2) : undefined,
    money: yuan(money),
    actualMoney: isPaid ? yuan(money) : 0,
    payMoney: yuan(money - cents(more?.balancePayMoney)),
    name: person.realName,
    phone: person.mobile,
    address: mode === PICKUP ? store.address : '浙江省 杭州市 西湖区 文三路 90 号 6 幢 1203 室',
    merchantId,
    merchantName: store.title,
    merchantPhone: store.phone,
    isReminder: state === 3 ? 1 : 0,
    isRefundStock: isPaid ? 1 : 0,
    isEvaluate: 0,
    products: lines,
    purchases: bought.map(({ product, sku }, index) => ({
      id: id * 10 + index,
      uid,
      productId: product.id,
      skuId: sku.skuId,
      quantity: 1,
      merchantId,
      purchaseType: 1,
      addType: 1,
    })),
    ...more,
  }
  // The shipment's own state, which counts differently from the order's: 5, 6 and 7 become 2, 3
  // and 4, and anything earlier is 1.
  const progress = { 5: 2, 6: 3, 7: 4 }[state] ?? 1
  // Numbers the shipments within the order: those of 5012 would be 50120, 50121 and so on, clear
  // of the next order's up to ten parts.
  let parts = 0
  // Done last, since shipmentsOf reads the finished order with the row's additions. An unpaid
  // order has no deliverList.
  if (isPaid) order.deliverList = shipmentsOf(order, () => id * 10 + parts++, progress)
  return order
}

export const orders = table<KeptOrder>('customerOrders', (platform) =>
  demo.map((row, index) => made(platform, row, 5001 + index)),
)
