/*
 * Works out who earns on an order and how much, from the buyer, his inviter and the inviter's
 * inviter. The promises of the bundle, or of the order's lines, are added up in cents, and each
 * earner gets his share of the sum. Nothing is written here: the result is a piece of an order for
 * the caller to keep.
 */
import { same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { referrals } from '../account/accounts'
import { offers } from '../activity/offers'
import type { Earner, KeptOrder } from '../order/keptOrder'
import { bundled, bundles } from '../product/bundles'
import { products } from '../product/products'
import { commissionFor } from './shopGoods'

type Records = Pick<Platform, 'rows'>

/** Of what a page promises, whoever stands further off gets a fifth. */
const shares = { 4: 1, 1: 1, 2: 0.2, 3: 0.2 }

export const isPromoter = ({ rows }: Records, uid?: number): boolean =>
  same(rows(people).find(({ id }) => id === uid)?.isDistriUser, 2)

/**
 * No referral gives NaN and a `pid` of 0 gives 0; both become undefined, which callers read as
 * nobody.
 */
export const inviterOf = ({ rows }: Records, uid?: number): number | undefined =>
  Number(rows(referrals).find((row) => row.uid === uid)?.pid) || undefined

/** What the page of a product, or of the activity that it is bought through, promises for a piece. */
export function promisedFor({ rows }: Records, productId: unknown, offerId?: unknown) {
  const offer = rows(offers).find(({ id }) => same(id, offerId as number))
  // An offer that is found wins over the product: at a price of 100 yuan it promises a twentieth,
  // 5 yuan.
  if (offer) return commissionFor(offer.money)
  return rows(products).find(({ id }) => same(id, productId as number))?.commission
}

/**
 * A bundle that is still listed gives one sum for the whole order; otherwise there is one sum for
 * each line, in the order of the lines.
 */
function promised(records: Records, { products: lines, purchases, bundle }: KeptOrder): number[] {
  const sold = records.rows(bundles).find(({ id }) => id === bundle?.id)
  if (sold) return [cents(bundled(sold, records).commission) * bundle!.quantity]
  return lines.map(({ id, quantity }, place) => {
    // Purchases are matched to lines by place, so both lists must keep the same order.
    const piece = promisedFor(records, id, purchases[place]?.offerId)
    return cents(piece) * Number(quantity)
  })
}

/** Who earns on an order that is paid now, and how much. */
export function earnersOf(
  records: Records,
  order: KeptOrder,
): Pick<KeptOrder, 'earners' | 'promises'> {
  // One role for each person: the first that is added stays. If two people invited each other, the
  // buyer keeps type 4 and is not paid again as the inviter's inviter.
  const found = new Map<number, Earner['type']>()
  const add = (uid: number | undefined, type: Earner['type']) =>
    uid && !found.has(uid) && isPromoter(records, uid) && found.set(uid, type)
  const inviter = inviterOf(records, order.uid)
  add(order.uid, 4)
  add(inviter, 1)
  // An inviter who is no promoter does not end the chain: the one above him still earns, as type 3
  // instead of 2.
  add(inviterOf(records, inviter), isPromoter(records, inviter) ? 2 : 3)
  if (!found.size) return { earners: [] }
  const lines = promised(records, order)
  const money = lines.reduce((sum, line) => sum + line, 0)
  // With 1000 cents promised, a buyer who promotes gets 1000, his inviter 1000 and the one above
  // 200. A bundle leaves `promises` undefined, as its sum belongs to no single line.
  return {
    earners: [...found].map(([uid, type]) => ({
      uid,
      type,
      money: Math.round(money * shares[type]),
    })),
    promises: order.bundle ? undefined : lines,
  }
}
