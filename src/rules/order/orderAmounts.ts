import type { Coupon } from '@/records/coupon'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import { same } from '../loose'
import { cents } from '../money'

/** What an order consists of and what it may use; what is left out or switched off takes nothing off. */
export interface OrderInputs {
  rows: Pick<Purchase, 'price' | 'quantity' | 'integral' | 'payMethod' | 'prepayment'>[]
  /** To the buyer's address; nothing for what is picked up. */
  freight?: Loose
  coupon?: Pick<Coupon, 'couponAmount' | 'couponFull'>
  /** The goods themselves cost points, which then cover nothing else. */
  isPoints?: boolean
  /** The buyer's points, and how many of them are worth a yuan. */
  points?: { held: Loose; ratio: Loose | undefined }
  wallet?: Loose
  offline?: Loose
}

/** In whole cents, but for pieces and points. Balances that are not used are missing. */
export interface OrderAmounts {
  count: number
  /** Points that a points-shop order costs. */
  integral: number
  goods: number
  /** Paid now in place of the goods, where some of them are paid in instalments. */
  deposit: number
  freight: number
  /** Missing when the order does not reach what the coupon asks for. */
  coupon?: number
  points?: number
  wallet?: number
  offline?: number
  /** Left to pay online. */
  due: number
}

/** The money that points are worth, in whole cents; nothing where the tenant names no rate. */
export function worthOf(points: Loose, ratio: Loose | undefined): number {
  const value = (Number(points) * 100) / Number(ratio)
  return Number.isFinite(value) ? Math.max(0, Math.floor(Number(value.toPrecision(15)))) : 0
}

/** The points that an amount in cents costs. */
export const pointsFor = (amount: number, ratio: Loose | undefined): number =>
  Math.ceil(Number(((amount * Number(ratio)) / 100).toPrecision(15))) || 0

/** What an order comes to: goods or deposit, freight, coupon, points, wallet, offline balance. */
export function orderAmounts(order: OrderInputs): OrderAmounts {
  const { rows, coupon, points, isPoints, wallet, offline } = order
  const sum = (amount: (row: OrderInputs['rows'][number]) => number) =>
    rows.reduce((total, row) => total + amount(row) * (row.quantity || 0), 0)
  const goods = sum(({ price }) => cents(price))
  const integral = sum(({ integral }) => Number(integral) || 0)
  const isDeposit = ({ payMethod }: { payMethod?: Loose }) => same(payMethod, 2)
  const deposit = sum((row) => (isDeposit(row) ? cents(row.prepayment) : 0))
  const freight = Math.max(0, cents(order.freight))

  let due = (rows.some(isDeposit) ? deposit : goods) + freight
  const couponTaken =
    coupon && due >= cents(coupon.couponFull) ? cents(coupon.couponAmount) : undefined
  due -= couponTaken ?? 0
  const take = (available: number | undefined) => {
    if (!available || available < 0) return undefined
    const taken = Math.min(available, Math.max(0, due))
    due -= taken
    return taken
  }
  return {
    count: sum(() => 1),
    integral,
    goods,
    deposit,
    freight,
    coupon: couponTaken,
    points: take(points && worthOf(Number(points.held) - (isPoints ? integral : 0), points.ratio)),
    wallet: take(cents(wallet)),
    offline: take(cents(offline)),
    due: Math.max(0, due),
  }
}
