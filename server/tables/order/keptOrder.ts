import type { Order, OrderLine, Shipment, Stages, Track } from '@/records/order'
import type { KeptPurchase } from './purchases'

/** A shipment with the parcel that it travels in. */
export interface KeptShipment extends Shipment, Omit<Track, 'messages'> {
  /** Newest first. */
  messages?: NonNullable<Track['messages']>
  /** The store has made them ready to be picked up. */
  isPrepared?: boolean
}

type Derived = 'state' | 'stateName' | 'deliverList' | 'orderRefundList' | 'difference' | 'batchPay'

/** An order as the platform keeps it; where it stands follows from all this: see `orderState.ts`. */
export interface KeptOrder extends Omit<Order, Derived> {
  /** 8 called off, 9 refunded, 10 closed by the platform: nothing follows any more. */
  ending?: number
  /** How far the prescription of its drugs is, from 20 on; missing where none is needed, or once it has passed. */
  prescription?: number
  /** Who pays it and gets it. */
  uid: number
  merchantId: number
  products: OrderLine[]
  /** What it was made of; goes back where it came from when nobody pays. */
  purchases: KeptPurchase[]
  /** The parts that it reaches its buyer in; missing until it is paid. */
  deliverList?: KeptShipment[]
  /** Who earns on it, kept when it is paid: no later change of a promoter or a product touches it. */
  earners?: Earner[]
  /** What their pages had promised for its lines, in cents; a bundle promises one sum. */
  promises?: number[]
  /** The points that it has brought its buyer, for how much money in cents; less what went back. */
  reward?: { points: number; money: number }
  /** The customer's coupon that it spends. */
  couponId?: number
  /** When he wants it brought: "3-8 9:00-10:00". */
  deliveryTime?: string
  /** Of a bundle: how many of it, how each line reaches its buyer, and what his page calls the order. */
  bundle?: { id: number; quantity: number }
  ways?: Pick<KeptShipment, 'mode' | 'merchantId' | 'merchantName'>[]
  orderKey?: string
  /** When it was completed or called off. */
  overTime?: string
  /** The customer has removed it from his list; the store still has it. */
  isDeleted?: boolean
  /** Of custom packaging: its instalments, the request it was made of, and how far the chip contract is. */
  stages?: NonNullable<Stages['stagesList']>
  requestId?: number
  chipContract?: 0 | 1 | 2
  /** Of chips: the packaging order that they are for. */
  chipsFor?: number
}

/** Who earns on an order, as it was when the order was paid. */
export interface Earner {
  uid: number
  /** 4 he bought himself, 1 his customer did, 2 a customer of a promoter under him, 3 a customer's customer. */
  type: 1 | 2 | 3 | 4
  /** In cents, as long as nothing is refunded. */
  money: number
}
