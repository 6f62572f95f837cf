import type { Activity } from '@/records/activity'
import type { Store } from '@/records/store'
import { isOn } from '@/rules/loose'
import { people } from '../../people'
import { dateText, type Call } from '../../platform'
import { table } from '../../table'
import { orders } from '../order/orders'
import { offered, pieces, products, sells } from '../product/products'
import { commissionFor } from '../promotion/shopGoods'

type Kept = 'id' | 'type' | 'productId' | 'money' | 'quantity' | 'startTime' | 'endTime'

/** An offer as the platform keeps it; the rest of the record comes from its product and the clock. */
export interface Offer extends Pick<Activity, Kept> {
  actId: number
  payQuantity: number
  makePerson: number
  maxBuy: number
}

const HOUR = 3_600_000

/** So many people make a group. */
export const GROUP_SIZE = 3

/** Begins and ends so many hours from now. */
type Row = [
  productId: number,
  money: number | string,
  quantity: number,
  sold: number,
  from: number,
  to: number,
  maxBuy?: number,
]

const campaigns: Record<number, Row[]> = {
  // Community group-buy
  1: [
    [2304, '59.90', 300, 214, -20, 28],
    [2303, 22.9, 500, 361, -5, 43],
    [2305, '69.00', 200, 35, -2, 70],
    [2205, 79, 120, 0, 26, 98],
  ],
  // Seckill: running, sold out, beginning within the hour, and on the next days
  2: [
    [2007, '19.90', 200, 156, -3, 5],
    [2101, 49, 100, 100, -3, 5],
    [2403, '9.90', 300, 87, -1, 7, 2],
    [2109, 68, 50, 12, -4, 24],
    [2002, 39.9, 150, 0, 0.7, 9],
    [2401, '49.00', 80, 0, 25, 33],
    [2206, 99, 100, 0, 49, 57],
    [2404, '39.00', 60, 0, 73, 81],
  ],
  // Group-buy
  3: [
    [2103, '49.90', 400, 268, -30, 42],
    [2201, 239, 60, 18, -10, 62],
    [2011, 59, 90, 41, -6, 66],
    [2208, '89.00', 50, 0, 27, 99],
    [2305, '59.90', 80, 61, -90, -3],
  ],
  // New customers
  4: [
    [2301, 9.9, 500, 322, -100, 200, 1],
    [2202, '1.99', 1000, 874, -100, 200, 1],
    [2402, 12, 200, 64, -100, 200, 1],
    [2303, '6.90', 100, 0, 22, 200, 1],
  ],
  // Bargain
  5: [
    [2010, 99, 20, 7, -12, 60],
    [2105, '39.00', 50, 22, -12, 60],
    [2207, 1, 30, 29, -12, 36],
    [2307, '59.00', 40, 0, 20, 92],
    [2401, '39.00', 30, 12, -96, -5],
  ],
}

export const offers = table<Offer>(
  'offers',
  ({ now }) =>
    Object.entries(campaigns).flatMap(([type, rows]) =>
      rows.map(([productId, money, quantity, payQuantity, from, to, maxBuy = 0], index) => ({
        id: 7000 + Number(type) * 100 + index,
        actId: 700 + Number(type),
        type: Number(type),
        productId,
        money,
        quantity,
        payQuantity,
        makePerson: from > 0 ? 23 + index * 17 : 0,
        maxBuy,
        startTime: dateText(now() + from * HOUR),
        endTime: dateText(now() + to * HOUR),
      })),
    ),
  { daily: true },
)

export interface Reminder {
  id: number
  uid: number
  offerId: number
}

export const reminders = table<Reminder>('reminders')

const rules: Record<number, string> = {
  1: '<p>成团后统一配送到所选门店，请在到货通知后两天内提货。</p>',
  2: '<p>数量有限，先到先得，售完即止。</p>',
  3: `<p>${GROUP_SIZE}人成团，24小时内未成团自动退款。</p>`,
  4: '<p>仅限未在本店下过单的新客购买，每人限购一件。</p>',
  5: '<p>邀请好友帮砍，砍到底价即可下单；每位好友可帮砍一次。</p>',
}

/** The latest buyers. What the demo has sold went to nobody in particular: some of its people stand for them. */
function buyersOf({ id, payQuantity }: Offer, { rows }: Pick<Call, 'rows'>): { avatar: string }[] {
  const all = rows(people)
  const own = rows(orders)
    .filter(({ payTime, purchases }) => payTime && purchases.some(({ offerId }) => offerId === id))
    .flatMap(({ uid }) => all.find((person) => person.id === uid) ?? [])
    .toReversed()
  return [...new Set([...own, ...all.slice((id % 7) + 5, (id % 7) + 9)])]
    .slice(0, Math.min(4, payQuantity))
    .map(({ avatar = '' }) => ({ avatar }))
}

/** Whether its product can be had, at all or in this store. */
export function isSold({ rows }: Call, { productId }: Offer, store?: Store): boolean {
  const product = rows(products).find(({ id }) => id === productId)
  return !!product && isOn(product.state) && (!store || sells(store, product))
}

/** The record that the customer who asks gets now. */
export function running(offer: Offer, { rows, now, visitor }: Call): Activity {
  const product = rows(products).find(({ id }) => id === offer.productId)!
  const { salePrice, marketPrice } = offered(product)
  const nowTime = dateText(now)
  const rule = rules[Number(offer.type)]!
  const hasGroups = [3, 5].includes(Number(offer.type))
  const [, month, day, hour] = /-0?(\d+)-0?(\d+) (\d+:\d+)/.exec(offer.startTime)!
  return {
    ...offer,
    productName: product.title,
    brief: product.brief,
    pic: product.pic,
    marketPrice: Number(marketPrice) > 0 ? marketPrice : salePrice,
    orPrice: salePrice,
    sellStock: product.sellStock,
    stock: pieces(product),
    commission: commissionFor(offer.money),
    isOtc: product.isOtc,
    deliverWay: product.deliverWay,
    person: offer.payQuantity,
    num: Math.round((offer.payQuantity / Number(offer.quantity)) * 100),
    nowTime,
    date: `${month}月${day}日`,
    hour,
    start: offer.startTime <= nowTime ? 1 : 0,
    end: offer.endTime <= nowTime ? 1 : 0,
    remindId:
      rows(reminders).find(({ uid, offerId }) => uid === visitor?.id && offerId === offer.id)?.id ??
      '',
    skuId: offered(product).skuId,
    dtoList: buyersOf(offer, { rows }),
    ...(hasGroups ? { activityMainEntity: { rule, numberPeople: GROUP_SIZE } } : { rule }),
  }
}
