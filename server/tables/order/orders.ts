import type { OrderLine } from '@/records/order'
import type { SkuProperty } from '@/records/product'
import type { Purchase } from '@/records/purchase'
import { PICKUP } from '@/rules/delivery'
import { readJson, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { orderStates as S } from '@/rules/order/order'
import { orderTypes } from '@/rules/orderTypes'
import { orderRows, type OrderRow } from '../../demo/order/orders'
import { yearOfOrders } from '../../demo/order/year'
import { people } from '../../people'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'
import { cardOf, offered, products, type ShopProduct, type StockedSku } from '../product/products'
import { earnersOf } from '../promotion/earners'
import { stores } from '../store/stores'
import type { KeptShipment, KeptOrder } from './keptOrder'

const valuesOf = ({ properties }: Pick<StockedSku, 'properties'>) =>
  readJson<SkuProperty[]>(properties, []).map(({ value }) => ({ value }))

/** So many pieces of a SKU, at the price of the moment that they were ordered. */
export function orderLine(
  product: ShopProduct,
  sku: StockedSku,
  { quantity, price }: Pick<Purchase, 'quantity' | 'price'>,
): OrderLine {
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
    cardRule: same(product.productForm, 2) ? cardOf(product).cardRule : undefined,
    fictitiousRule: same(product.productForm, 3)
      ? (product.fictitiousRule ?? { openMode: 1 })
      : undefined,
  }
}

/**
 * The parts that a paid order reaches its customer in: goods together, unless they go several ways,
 * services and online goods apart, since those are used at the store. A service with codes of its own
 * stands alone: it is done with the first of them.
 */
export function shipmentsOf(order: KeptOrder, newId: () => number, state = 1): KeptShipment[] {
  const { products: lines, purchases, ways, mode, merchantId, merchantName } = order
  const parts = lines.map((line, index) => {
    const productForm = Number(line.productForm ?? 1)
    const way = ways?.[index] ?? { mode, merchantId, merchantName }
    const head = { ...way, mode: productForm === 1 ? way.mode : PICKUP, productForm }
    const purchase = purchases[index]!
    const own = same(line.cardRule, 2) ? purchase.id : ''
    return { line, purchase, head, key: [...Object.values(head), own].join() }
  })
  return [...new Set(parts.map(({ key }) => key))].map((key) => {
    const id = newId()
    const items = parts.filter((part) => part.key === key)
    return {
      id,
      orderId: order.id,
      state,
      ...items[0]!.head,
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
        deliverId: id,
        orderProductId: purchase.id,
        skuId: purchase.skuId,
        isOtc: line.isOtc,
        merchantCount: line.merchantIds?.length,
      })),
    }
  })
}

/** What its customer shows or reads out at the counter: short, and nobody can guess it. */
export const newOrderCode = ({ secretId }: Pick<Platform, 'secretId'>): string =>
  String(secretId() % 1e12).padStart(12, '0')

/** What makes an order stand where it does, beside its parts and refunds. */
const causeOf = (state: number): Pick<KeptOrder, 'ending' | 'prescription'> => ({
  ending: [S.cancelled, S.refunded, S.closed].find((ending) => ending === state),
  prescription: state >= S.toPrescribe && state < 30 ? state : undefined,
})

/** Orders once kept their state by itself. */
function replaceState(order: KeptOrder & { state?: number }): void {
  const { state, deliverList = [] } = order
  if (state === undefined) return
  delete order.state
  Object.assign(order, causeOf(state))
  if (state === S.ready) for (const part of deliverList) part.isPrepared = true
}

/** What a line of an order is about, by the id that its parts, codes and refunds name it with. */
export const lineOf = ({ purchases, products: lines }: KeptOrder, id: unknown): OrderLine =>
  lines[purchases.findIndex((purchase) => purchase.id === id)]!

const DAY = 86_400_000

/** A finished record of a demo row: bought at the price of now, a while ago. */
function made(platform: Platform, row: OrderRow, id: number): KeptOrder {
  const { rows, now } = platform
  const [uid, merchantId, state, mode, daysAgo, bought, more = {}] = row
  const { line: lineMore, parcels, paidStages, ...orderMore } = more
  const person = rows(people).find((each) => each.id === uid)!
  const store = rows(stores).find((each) => each.id === merchantId)!
  const pieces = bought.map((piece) => {
    const [productId, quantity] = [piece].flat() as [number, number?]
    const product = rows(products).find((each) => each.id === productId)!
    return { product, sku: offered(product), quantity: quantity ?? 1 }
  })
  const lines = pieces.map(({ product, sku, quantity }) => ({
    ...orderLine(product, sku, { quantity, price: sku.salePrice }),
    ...lineMore,
  }))
  const money = lines.reduce((sum, { salePrice, quantity }) => sum + cents(salePrice) * quantity, 0)
  const isPoints = same(more.orderType, orderTypes.points)
  const covered =
    (isPoints ? 0 : cents(more.discountMoney)) + cents(more.payPointMoney) - cents(more.expressFee)
  const created = now() - daysAgo * DAY - 3_600_000
  const isPaid = state !== 1 && !(state === 8 && !more.payTime)
  const order: KeptOrder = {
    id,
    uid,
    code: newOrderCode(platform),
    ...causeOf(state),
    orderType: orderTypes.ordinary,
    mode,
    createDate: dateText(created),
    payTime: isPaid ? dateText(created + 60_000) : undefined,
    deliverTime: state >= 5 && state < 20 && isPaid ? dateText(created + DAY / 2) : undefined,
    overTime:
      state >= S.completed && state < 20 ? dateText(Math.min(now(), created + 2 * DAY)) : undefined,
    money: yuan(money),
    actualMoney: isPaid ? yuan(money - covered) : 0,
    payMoney: yuan(money - covered - cents(more.balancePayMoney)),
    name: person.realName,
    phone: person.mobile,
    address: mode === PICKUP ? store.address : '浙江省 杭州市 西湖区 文三路 90 号 6 幢 1203 室',
    merchantId,
    merchantName: store.title,
    merchantPhone: store.phone,
    isReminder: state === 3 ? 1 : 0,
    isEvaluate: 0,
    products: lines,
    purchases: pieces.map(({ product, sku, quantity }, index) => ({
      id: id * 10 + index,
      uid,
      productId: product.id,
      skuId: sku.skuId,
      quantity,
      merchantId,
      purchaseType: 1,
      addType: 1,
    })),
    ...orderMore,
  }
  if (paidStages) payStages(order, paidStages)
  if (!isPaid) return order
  Object.assign(order, earnersOf(platform, order))
  const progress = { 5: 2, 6: 3 }[state] ?? (state >= S.completed && state < 20 ? 4 : 1)
  let parts = 0
  const newId = () => id * 10 + parts++
  order.deliverList = shipmentsOf(order, newId, progress)
  if (parcels) order.deliverList = order.deliverList.flatMap((whole) => oneByOne(whole, newId))
  for (const parcel of order.deliverList) {
    if (progress > 1) track(parcel, created + DAY / 2)
    parcel.isPrepared = state === S.ready || undefined
  }
  return order
}

/** Splits the price into equal instalments; the last one takes what is left over. */
function payStages(order: KeptOrder, [paid, all]: [number, number]): void {
  const part = Math.floor(cents(order.money) / all)
  const last = cents(order.money) - part * (all - 1)
  order.stages = Array.from({ length: all }, (_, stage) => ({
    state: stage < paid ? 2 : 1,
    payAmount: yuan(stage === all - 1 ? last : part),
  }))
  if (paid)
    order.payMoney = order.actualMoney = yuan(paid === all ? part * (all - 1) + last : part * paid)
}

const oneByOne = (whole: KeptShipment, newId: () => number): KeptShipment[] =>
  whole.extendDTOList.map((item) => {
    const id = newId()
    return { ...whole, id, extendDTOList: [{ ...item, deliverId: id }] }
  })

/** Lets a demo parcel have come some way. */
function track(parcel: KeptShipment, sent: number): void {
  if (parcel.mode === PICKUP) return
  const way = [
    '商家已发货，等待快递揽收',
    '【杭州市】快件已到达杭州转运中心，正发往目的地',
    '快件已由本人签收，感谢使用',
  ]
  const messages = way.slice(0, Math.min(parcel.state, 3)).map((context, index) => ({
    context,
    ftime: dateText(sent + index * 9 * 3_600_000),
  }))
  Object.assign(parcel, {
    express: '云雀速运',
    expressNo: `YQ${parcel.id}0088`,
    mobile: '400-000-0066',
    messages: messages.reverse(),
  })
}

export const orders = table<KeptOrder>(
  'customerOrders',
  (platform) => [
    // Those of the year come first: the last row is the newest.
    ...yearOfOrders.map((row, index) => made(platform, row, 51_001 + index)).toReversed(),
    ...orderRows.map((row, index) => made(platform, row, 5001 + index)),
  ],
  { stays: true, renew: replaceState },
)
