/*
 * Defines the demo's offers and the reminders that customers set for them. Each campaign row gives
 * its times as hours from now, and the table turns them into date texts when its rows are made.
 * Because the table is daily, the offers are made anew and keep their places relative to the
 * present.
 */
import type { Activity } from '@/records/activity'
import { dateText } from '../../platform'
import { table } from '../../table'

type Kept = 'id' | 'type' | 'productId' | 'money' | 'quantity' | 'startTime' | 'endTime'

/** An offer as the platform keeps it; the rest of the record comes from its product and the clock. */
export interface Offer extends Pick<Activity, Kept> {
  actId: number
  payQuantity: number
  makePerson: number
  maxBuy: number
}

const HOUR = 3_600_000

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

/**
 * The outer key is the offer type, and a row's position becomes part of its id: the second row
 * under 3 is 7000 + 300 + 1 = 7301. The demo's groups and bargains name offers by such ids, so add
 * new rows at the end of a list; one put in front shifts the ids after it.
 */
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

/**
 * A row from -3 to 5 began three hours ago and ends in five. Only offers still to begin get a
 * makePerson: the fifth seckill row, at 0.7 hours, gets 23 + 4 * 17 = 91. A row that names no
 * maxBuy gets 0.
 */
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

/**
 * One customer has one reminder for an offer, so uid and offerId together tell rows apart when
 * accounts are joined.
 */
export const reminders = table<Reminder>('reminders', () => [], {
  ownerOf: ({ uid }) => uid,
  onceBy: ({ uid, offerId }) => [uid, offerId],
})
