/*
 * Turns a kept offer into the activity record that a visitor is shown. The offer brings its price,
 * amounts and times; the product adds texts, stock and ordinary price; the clock decides whether
 * it has begun or ended; people, orders and reminders fill in the rest. Nothing is written here,
 * so the record is worked out anew on each call.
 */
import type { Activity } from '@/records/activity'
import type { Store } from '@/records/store'
import { isOn } from '@/rules/loose'
import { people } from '../../people'
import { dateText, type Call } from '../../platform'
import { orders } from '../order/orders'
import { offered, pieces, products, sells } from '../product/products'
import { commissionFor } from '../promotion/shopGoods'
import { reminders, type Offer } from './offers'

/** So many people make a group. */
export const GROUP_SIZE = 3

/**
 * Keyed by the offer's type, 1 to 5, as markup. The text for type 3 takes its number from
 * GROUP_SIZE, so the two can't drift apart.
 */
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
  // Only paid orders count. A buyer who is no longer among the people drops out, and the reversal
  // puts the last rows first.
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
  // The product must exist: the exclamation mark only quiets the type checker and tests nothing at
  // run time.
  const product = rows(products).find(({ id }) => id === offer.productId)!
  const { salePrice, marketPrice } = offered(product)
  const nowTime = dateText(now)
  const rule = rules[Number(offer.type)]!
  const hasGroups = [3, 5].includes(Number(offer.type))
  // A start containing "-03-08 09:30" gives month 3, day 8 and hour "09:30"; only month and day
  // lose their leading zero. A text of another shape gives no match, and the destructuring throws.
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
