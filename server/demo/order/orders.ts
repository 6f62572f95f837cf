/*
 * Lists the demo orders as short tuples, while small helpers supply the fields that a whole kind
 * of order has in common. Each helper returns a partial record that a row carries as its last
 * element, so a row spells out only what sets it apart. An order's id follows from its place,
 * which makes the sequence part of the data: a row put in the middle shifts all later ids, and
 * links such as those to 5013 and 5032 in the setups would then open other orders. New rows
 * therefore belong at the end.
 */
import type { OrderLine } from '@/records/order'
import { CITY, MAIL, PICKUP } from '@/rules/delivery'
import { orderTypes as types } from '@/rules/orderTypes'
import { OUTSIDE } from '../../table'
import type { KeptOrder } from '../../tables/order/keptOrder'

/**
 * What a row may say beyond its fixed places: fields of the kept order, and three shorthands for
 * its lines, parcels and instalments. Mind the difference between a field that is zero and one
 * that is left out: `packaging` looks for the key `chipContract`, so request 7213 with
 * `chipContract: 0` gets `isContract` 1, while 7214 without the key gets 0.
 */
interface More extends Partial<KeptOrder> {
  /** Holds for each of its lines. */
  line?: Partial<OrderLine>
  /** Each line travels on its own. */
  parcels?: boolean
  /** So many of so many equal instalments are paid. */
  paidStages?: [paid: number, all: number]
}

/**
 * `yearOfOrders` builds the same tuple, so a change of places here concerns both. A quantity needs
 * its own brackets: `[[2501, 500]]` is 500 pieces of one product, whereas `[2501, 500]` also
 * passes the type check but means one piece each of two products. Both forms mix, as in `[[2001,
 * 2], 2002, 2008]`.
 */
export type OrderRow = [
  uid: number,
  merchantId: number,
  state: number,
  mode: number,
  daysAgo: number,
  /** Ids of products, with how many of them where it is more than one. */
  bought: (number | [productId: number, quantity: number])[],
  more?: More,
]

/**
 * The rule sits on the line, with its `params` as JSON text. `JSON.stringify` drops an undefined
 * `openType`, so `online(1)` yields `{"openId":1}` and `online(3, 2)` yields
 * `{"openId":1,"openType":2}`.
 */
const online = (openMode: number, openType?: number): More => ({
  orderType: types.online,
  line: {
    fictitiousRule: { openMode, params: JSON.stringify({ openId: 1, openType }) },
  },
})
/**
 * `actualMoney` fills `payMoney` too, so the two can't differ. `prepayment` is passed separately
 * and has to be kept equal by hand where that is meant, as in both rows that use this.
 */
const instalments = (payMethod: string, prepayment: string, actualMoney: string): More => ({
  orderType: types.instalments,
  configure: { payMethod, prepayment },
  actualMoney,
  payMoney: actualMoney,
})
/** Made of a request for packaging. */
const packaging = (requestId: number, more: More = {}): More => ({
  orderType: types.packaging,
  requestId,
  params: JSON.stringify({ formCode: 'znbz0001', isContract: 'chipContract' in more ? 1 : 0 }),
  ...more,
})
/**
 * The same number goes to the order, its discount and its line. As `line` holds for each line, a
 * row with a second product would carry the points twice.
 */
const points = (integral: number): More => ({
  orderType: types.points,
  integralshop: 1,
  integral,
  discountMoney: integral,
  line: { integral },
})
/**
 * The price is written out and not added up from the products, so it needs a look whenever the row
 * that buys 2001 and 2010 changes.
 */
const bundle: More = {
  orderType: types.bundle,
  productMergeDTO: {
    title: '春日茶席：龙井配青瓷壶',
    pic: `${OUTSIDE}/static/product/tin_herb_jade_春茶.png`,
    priceList: [{ id: 1, title: '龙井100g+青瓷壶', salePrice: '667.00' }],
  },
}
/**
 * `orderDrugUser` is there even without reasons; only the order in state 22 gives one.
 */
const drugs = (reasons?: string): More => ({ isOtc: 1, orderDrugUser: { reasons } })

/** The first has the id 5001; wallet and refunds name orders by their place here. */
export const orderRows: OrderRow[] = [
  [1001, 11, 1, MAIL, 0, [2007, 2303]],
  [1001, 11, 3, MAIL, 1, [2201]],
  [1001, 12, 3, PICKUP, 1, [2005]],
  [1001, 12, 5, MAIL, 3, [2001]],
  [1001, 11, 7, MAIL, 18, [2302, 2403], { expressFee: '6.70', balancePayMoney: '71.50' }],
  [1001, 11, 7, CITY, 25, [2301], { orderType: types.city }],
  [1001, 13, 3, MAIL, 4, [[2501, 500]], packaging(7212, { paidStages: [1, 3], chipContract: 1 })],
  [1003, 11, 3, MAIL, 1, [2206]],
  [1003, 11, 3, CITY, 0, [2403, 2301], { orderType: types.city }],
  [1003, 11, 4, PICKUP, 2, [2205]],
  [1003, 12, 5, MAIL, 2, [2004]],
  [1003, 12, 5, MAIL, 3, [2002, 2008]],
  [1003, 11, 7, MAIL, 6, [2001], { balancePayMoney: '268.00' }],
  [1003, 12, 7, PICKUP, 30, [2011]],
  [1004, 11, 1, MAIL, 0, [2404]],
  [1004, 11, 5, MAIL, 9, [2105]],
  [1004, 12, 4, PICKUP, 1, [2006]],
  [1002, 14, 3, MAIL, 2, [2601]],
  [1002, 14, 7, MAIL, 40, [2604]],
  [1005, 11, 7, CITY, 12, [2304], { orderType: types.city }],

  // In several parcels, cancelled, with a running refund, to be used at a store
  [
    1001,
    12,
    5,
    MAIL,
    4,
    [[2001, 2], 2002, 2008],
    { parcels: true, discountMoney: '20.00', expressFee: '8.00', note: '请用礼袋分开装' },
  ],
  [1001, 11, 8, MAIL, 5, [2404]],
  [1001, 11, 7, MAIL, 7, [[2301, 2], 2302, 2303], { discountMoney: '10.00' }],
  [1001, 15, 4, PICKUP, 1, [2109], { orderType: types.service }],
  [1001, 11, 4, PICKUP, 2, [2405], online(1)],

  // 5026: the other states
  [1003, 11, 6, MAIL, 8, [2305]],
  [1003, 11, 9, MAIL, 60, [2306]],
  [1003, 11, 10, MAIL, 61, [2307]],
  [1003, 11, 20, MAIL, 0, [2108], drugs()],
  [1003, 11, 21, MAIL, 0, [2108], drugs()],
  [1003, 11, 22, MAIL, 1, [2108], drugs('症状与所购药品不符，请补充病历后重新开方')],
  [1003, 11, 25, MAIL, 1, [2108], drugs()],
  [1003, 11, 26, MAIL, 2, [2108], drugs()],
  [1003, 11, 27, MAIL, 2, [2108], drugs()],

  // 5035: the other kinds
  [1003, 11, 5, PICKUP, 2, [2304], { orderType: types.community }],
  [1003, 11, 3, MAIL, 1, [2007], { orderType: types.seckill }],
  [1003, 11, 3, MAIL, 1, [2103], { orderType: types.group, groupId: 1 }],
  [1003, 11, 7, MAIL, 20, [2402], { orderType: types.newcomers }],
  [1003, 11, 7, MAIL, 21, [2403], { orderType: types.bargain }],
  [1003, 11, 3, MAIL, 2, [2207], points(300)],
  [1003, 11, 5, MAIL, 3, [2001, 2010], bundle],
  [1003, 15, 7, PICKUP, 11, [2110], { orderType: types.deduction }],
  [1003, 11, 4, PICKUP, 3, [2405], online(2)],
  [1003, 11, 7, PICKUP, 9, [2405], online(2)],
  [1003, 11, 7, PICKUP, 10, [2405], online(3, 1)],
  [1003, 11, 7, PICKUP, 10, [2405], online(3, 2)],
  [1003, 15, 7, PICKUP, 13, [2109], { orderType: types.service, line: { cardRule: 2 } }],
  [1003, 11, 1, MAIL, 1, [2010], instalments('fq', '133.00', '133.00')],
  [1003, 11, 1, MAIL, 1, [2010], instalments('yf_wk', '100.00', '100.00')],
  [1003, 13, 1, MAIL, 1, [[2503, 300]], packaging(7213, { chipContract: 0 })],
  [1003, 13, 1, MAIL, 2, [[2502, 300]], packaging(7214, { paidStages: [0, 2] })],
  [1003, 13, 5, MAIL, 30, [[2504, 300]], packaging(7215, { paidStages: [2, 2], chipContract: 2 })],

  // 5053: with requests about each line, and about the whole
  [1003, 11, 7, MAIL, 5, [2001, 2002, 2004, 2005, 2006, 2007, 2008]],
  [1003, 11, 7, MAIL, 6, [2201, 2202, 2204, 2205, 2206, 2207, 2208, 2301, 2302]],
  [1003, 11, 3, MAIL, 2, [2303]],
  [1003, 11, 7, MAIL, 12, [2401]],
  [1003, 11, 7, MAIL, 13, [2402]],
  [1003, 11, 7, MAIL, 14, [2403]],

  // A service that was bought long ago and never used.
  [1003, 15, 4, PICKUP, 80, [[2109, 2]], { orderType: types.service }],

  // 5060: a drug that nobody prescribes online
  [1003, 11, 20, MAIL, 3, [[2112, 100]], drugs()],
]
