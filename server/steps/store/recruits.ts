/*
 * Works out what recruited merchants have sold and what share of it their recruiter earns. Sales
 * come from two sources, the kept provider orders and the receipts of the stores that the recruits
 * now have, and both end in one unsorted list of the same shape. Amounts are reckoned in cents and
 * handed out as yuan text.
 */
import { cents, yuan } from '@/rules/money'
import { people } from '../../people'
import type { Platform } from '../../platform'
import type { KeptApplication } from '../../tables/store/occupations'
import { providerOrders, SHARE, type KeptProviderOrder } from '../../tables/store/providers'
import { keptPieces } from '../promotion/books'
import { receiptsOf, type Receipt } from './receipts'

type Records = Pick<Platform, 'rows'>

/** An order of a recruited merchant; its recruiter's share is settled once the deal is done. */
export interface RecruitedSale extends KeptProviderOrder {
  /**
   * The settling day is counted from this, so a sale without it stays pending.
   */
  doneTime?: string
}

/**
 * Gives a list of one or none, so that `flatMap` drops receipts without an order, such as payments
 * by code.
 */
function saleOf(records: Records, sellerId: number, receipt: Receipt): RecruitedSale[] {
  const { id, uid, order, money, refunded, createDate, doneTime } = receipt
  if (!order) return []
  // Pieces kept are matched to products by place. Of 3 bought with 2 kept, `refundStock` is 1;
  // with no figure at that place, the whole quantity counts as refunded.
  const kept = keptPieces(records, order)
  const buyer = records.rows(people).find((person) => person.id === uid)
  return [
    {
      sellerId,
      orderId: id,
      money: yuan(money - refunded),
      profit: yuan(Math.round((money - refunded) * SHARE)),
      products: order.products.map(({ pic, title, quantity, salePrice }, place) => ({
        pic,
        title,
        quantity,
        money: yuan(cents(salePrice) * quantity),
        refundStock: quantity - (kept?.[place] ?? 0),
      })),
      user: { avatar: buyer?.avatar, nickName: buyer?.nickName },
      createDate,
      doneTime,
    },
  ]
}

/** What these merchants have sold: before the demo began, and in the stores that they have opened. */
export function salesOfRecruits(records: Records, recruits: KeptApplication[]): RecruitedSale[] {
  // These rows count as done on the day they were made.
  const before = records
    .rows(providerOrders)
    .filter(({ sellerId }) => recruits.some(({ id }) => id === sellerId))
    .map((order) => ({ ...order, doneTime: order.createDate }))
  // A recruit without a `merchantId` has no store yet and adds nothing here.
  const since = recruits.flatMap(({ id, merchantId }) =>
    merchantId
      ? receiptsOf(records, [merchantId]).flatMap((receipt) => saleOf(records, id, receipt))
      : [],
  )
  return [...before, ...since]
}
