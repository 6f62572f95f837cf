/*
 * Turns packaging requests, and the chips bought for them, into kept orders. `orderOfRequest`
 * reads goods, prices, address and delivery out of a request, `orderChips` gets them from its
 * caller, and both hand a draft to `keepOrder`, which adds the order to the table and dispatches
 * it when nothing is to be paid. A request remembers its order's id, so it gets one order only,
 * while every call for chips makes another.
 */
import type { Address } from '@/records/address'
import type { Loose } from '@/records/loose'
import type { OrderLine } from '@/records/order'
import type { Deliver, PackagingRequest } from '@/records/packaging'
import { MAIL } from '@/rules/delivery'
import { isOn, readJson, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { orderTypes } from '@/rules/orderTypes'
import { deliverOf, quantityOf, quotationOf, sentDelivery } from '@/rules/packaging/quotation'
import { answersOf, answerText, isOfType } from '@/rules/packaging/requests'
import { dateText, type Platform } from '../../platform'
import { OUTSIDE } from '../../table'
import { receiverAt } from '../../tables/account/addresses'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { newOrderCode, orders } from '../../tables/order/orders'
import type { KeptRequest } from '../../tables/packaging/keptRequest'
import { stores } from '../../tables/store/stores'
import { dispatch } from '../order/heldOrder'
import { requestRecord } from './requests'

/** Orders of packaging and chips: made to order, they are no goods of the mall. */

interface Goods {
  title: string
  quantity: number
  specs: string[]
}

/** What a request is about, with the pieces that it asks for. */
export function goodsOf(request: PackagingRequest): Goods[] {
  // Only sections marked for a quote hold goods, and each entry of their `answerList` is one item:
  // a section answered twice gives two goods with the same fallback title.
  const answers = answersOf(request)
    .filter(({ isQuote }) => isOn(isQuote))
    .flatMap(({ title, answerList }) => answerList.map((columns) => ({ title, columns })))
  return answers.map(({ title, columns }) => {
    // Without a column for the name, the first one serves; if that has no text either, the
    // section's title is used below.
    const name = columns.find(({ fieldName }) => fieldName.includes('名称')) ?? columns[0]
    const specs = columns.filter(({ fieldName }) => /尺寸|材质|封装/.test(fieldName))
    // A quantity that is missing or 0 counts as 1, which also keeps the price per piece in
    // `keepOrder` from being divided by 0.
    return {
      title: (name && answerText(name)) || title,
      quantity: quantityOf(columns) || 1,
      specs: specs.map(answerText).filter(Boolean),
    }
  })
}

interface PricedGoods extends Goods {
  /** What all its pieces cost, in yuan. */
  amount: Loose
}

/**
 * A draft must name customer and store; any other field of an order may be given too. The address
 * is left out of those fields because it comes partly filled from the plan and goes through
 * `receiverAt`.
 */
type Draft = Pick<KeptOrder, 'uid' | 'merchantId'> & Partial<Omit<KeptOrder, 'address'>> & Plan

interface Plan {
  goods: PricedGoods[]
  /** In yuan. */
  total: number | string
  deliver: Deliver
  address?: Partial<Address>
}

function keepOrder(platform: Platform, draft: Draft): KeptOrder {
  // Whatever is not taken out here stays in `fields` and is spread last over the new order, so it
  // wins over the defaults. `uid` and `merchantId` are read separately to remain among them.
  const { goods, total, deliver, address, ...fields } = draft
  const { uid, merchantId } = draft
  const id = platform.newId()
  const store = platform.rows(stores).find((each) => each.id === merchantId)
  const money = yuan(cents(total))
  const { type, stages } = sentDelivery(deliver, total)
  // `products` and `purchases` are both mapped from `goods` and must keep the same order, since a
  // line is matched with its purchase by place. The price per piece is the amount shared out: 100
  // yuan for 40 pieces is 10000 / 40 = 250 cents.
  const order: KeptOrder = {
    id,
    code: newOrderCode(platform),
    orderType: orderTypes.packaging,
    mode: MAIL,
    createDate: dateText(platform.now()),
    money,
    actualMoney: 0,
    payMoney: money,
    ...receiverAt(address),
    merchantName: store?.title,
    merchantPhone: store?.phone,
    isEvaluate: 0,
    products: goods.map(({ title, quantity, specs, amount }): OrderLine => {
      const values = specs.map((value) => ({ value }))
      return {
        id: 0,
        title,
        quantity,
        pic: `${OUTSIDE}/static/product/package_sand.png`,
        salePrice: yuan(cents(amount) / quantity),
        properties: specs.length ? JSON.stringify(values) : '',
        propertiesList: values,
        refundStock: 0,
        productForm: 1,
      }
    }),
    purchases: goods.map(({ quantity }) => ({
      id: platform.newId(),
      uid,
      productId: 0,
      skuId: 0,
      quantity,
      merchantId,
      purchaseType: 1,
      addType: 1,
    })),
    // Where nothing is due, nobody can pay it.
    stages: same(type, 2)
      ? stages.map(({ amount }) => ({
          state: cents(amount) ? 1 : 2,
          payAmount: yuan(cents(amount)),
        }))
      : undefined,
    ...fields,
  }
  // The order enters the table first, so that it can be found there while it is dispatched.
  platform.rows(orders).push(order)
  if (!cents(money)) dispatch(platform, order)
  return order
}

/** The order of a request that both have signed; asking again finds the same one. */
export function orderOfRequest(platform: Platform, request: KeptRequest): number {
  if (request.orderId) return request.orderId
  const record = requestRecord(request, platform)
  // The address is looked for in all answers, not just those to be quoted, and the first one found
  // is taken.
  const columns = answersOf(record).flatMap(({ answerList }) => answerList.flat())
  const address = columns.find((column) => isOfType(column, 'address'))?.submitValue
  const quotation = quotationOf(record)
  // Prices are matched with goods by place, so `goodsOf` must list them in the order of the
  // quotation's forms; goods without a form cost 0.
  const { id } = keepOrder(platform, {
    uid: request.uid,
    merchantId: request.merchantId,
    shopId: request.formMerchantId,
    requestId: request.id,
    params: JSON.stringify({ formCode: request.formCode, isContract: 0 }),
    // The quotation begins with a price for each of them.
    goods: goodsOf(record).map((goods, index) => ({
      ...goods,
      amount: quotation?.forms[index]?.amount ?? 0,
    })),
    total: quotation?.amount ?? 0,
    deliver: deliverOf(record),
    address: readJson<Partial<Address>>(address, {}),
  })
  // Set only once the order is kept; from then on the check at the top returns this id.
  Object.assign(request, { orderId: id, state: 4 })
  return id
}

/** Chips for a packaging order; the store that makes the packaging buys them. */
export function orderChips(
  platform: Platform,
  packaging: KeptOrder,
  chips: Pick<Draft, 'uid' | 'merchantId' | 'total' | 'deliver' | 'address'> & { quantity: number },
): number {
  // `quantity` belongs to the single line of goods and must not reach the fields of the order.
  const { quantity, ...draft } = chips
  // The maker of the packaging stands as the shop here, and `chipsFor` ties the chips to the
  // packaging order. The one line carries the whole total as its amount.
  return keepOrder(platform, {
    ...draft,
    shopId: packaging.merchantId,
    chipsFor: packaging.id,
    chipContract: 0,
    params: JSON.stringify({ isContract: 1 }),
    goods: [{ title: '芯片', quantity, specs: [], amount: chips.total }],
  }).id
}
