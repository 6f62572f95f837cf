/*
 * Checks the rules of the cart on plain rows, without page or server. The helper cart fills short
 * rows up and has groupRows sort them by store; choose then answers a tap with the new choice or a
 * refusal, settle turns the choice into an order to open, and shortfalls with shortfallHint words
 * what a store still lacks. The cases are tables in which a row names just what differs from an
 * ordinary one.
 */
import { describe, expect, test } from 'vitest'
import type { Config } from '@/records/config'
import type { Purchase } from '@/records/purchase'
import {
  choose,
  chosenRows,
  groupRows,
  settle,
  shortfalls,
  shortfallHint,
} from '@/rules/order/cart'

/** A cart written short: ids from 1, what a row is, and which rows are chosen. */
function cart(rows: Partial<Purchase>[], chosen: number[] = []) {
  // The row comes last, so it overrides the defaults, and an explicit undefined takes a default
  // away. Ordinary rows allow ways 1 and 2 and belong to merchant 11.
  const purchases = rows.map((row, index) => ({
    id: index + 1,
    productId: 1,
    skuId: 1,
    title: `茶${index + 1}`,
    pic: '',
    price: '10.00',
    quantity: 1,
    store: 9,
    baseModelList: [],
    isInvalid: 0,
    productForm: 1,
    deliverWay: '[1,2]',
    merchantId: 11,
    ...row,
  }))
  const remembered = purchases.filter(({ id }) => chosen.includes(id))
  // The store given here takes in rows that name no merchant.
  return groupRows(purchases, remembered, { id: 12, title: '本店' })
}
const ids = (rows: { id: number }[]) => rows.map(({ id }) => id)

const mail = { deliverWay: '[2]' }
const pickup = { deliverWay: '[1]' }
const seckill = { activityType: 2, activityState: 1 }
const elsewhere = { merchantId: 12 }
const service = { productForm: 2 }

describe('a tap', () => {
  type Case = [
    what: string,
    rows: Partial<Purchase>[],
    chosen: number[],
    tapped: number | 'group' | 'all',
    after: number[],
    refusal?: string,
  ]
  // Chosen rows must share at least one way: '[2]' and '[1,2]' share 2, while '[2]' and '[1]'
  // share none. For a whole group one way has to fit all rows; in the third case the first row
  // suits either neighbour, yet no way suits all three. A tap in another store drops the former
  // choice even when the tap itself is refused.
  test.each<Case>([
    ['joins a common way', [mail, {}], [1], 2, [1, 2]],
    ['needs a common way', [mail, pickup], [1], 2, [1], '暂不支持一起下单'],
    ['needs one way for all', [{}, mail, pickup], [], 'group', [], '暂不支持一起下单'],
    ['binds to one store', [{}, elsewhere], [1], 2, [2]],
    [
      'leaves the other store though refused',
      [elsewhere, mail, pickup],
      [1],
      'group',
      [],
      '暂不支持一起下单',
    ],
    ['needs one store for all', [{}, elsewhere], [], 'all', [], '门店与门店之间不能一起下单'],
    ['keeps activities apart in one store', [seckill, {}], [1], 2, [1], '暂不支持一起下单'],
    ['mixes activities in two stores', [seckill, {}, elsewhere], [1], 2, [1, 2]],
    ['keeps goods and services apart', [{}, service], [1], 2, [1], '不同类型产品不支持一起下单'],
    ['takes no sold-out row', [{ store: '0' }], [], 1, [], '茶1商品已售罄'],
    ['takes no ended activity', [{ activityState: 0 }], [], 1, [], '茶1活动已结束'],
    ['always unselects', [{}, {}], [1, 2], 1, [2]],
    ['unselects all', [{}, {}], [1, 2], 'all', []],
  ])('%s', (_, rows, chosen, tapped, after, refusal) => {
    const groups = cart(rows, chosen)
    const row = groups.flatMap(({ list }) => list).find(({ id }) => id === tapped)
    // For a single row this is the group holding it. For 'group' no row is found, and the first
    // group with more than one row is taken, which skips a lone row of another store.
    const group = groups.find(({ list }) => (row ? list.includes(row) : list.length > 1))
    const result = choose(groups, tapped === 'all' ? {} : { group, row })
    expect([ids(result.chosen), result.refusal]).toEqual([after, refusal])
  })

  test('chooses for deletion what could not be bought together', () => {
    const groups = cart([{ store: 0 }, mail, pickup, { ...elsewhere, isInvalid: '1' }])
    // Deleting asks none of the questions of buying: sold out, invalid, of another store or
    // without a common way, all four are chosen.
    expect(ids(choose(groups, {}, { isEdit: true }).chosen)).toEqual([1, 2, 3, 4])
  })
})

test('rows stand by store and small shop; what has sold out or changed is chosen no more', () => {
  const rows = [
    { merchantId: undefined },
    {},
    { shopId: 16 },
    elsewhere,
    { shopId: '16', store: 0 },
  ]
  const groups = cart(rows, [1, 3, 5])
  // Row 1 has no merchant and joins row 4 under store 12. Shop 16 is the same shop as number or as
  // string, so rows 3 and 5 stand together.
  expect(groups.map(({ list }) => ids(list))).toEqual([[1, 4], [2], [3, 5]])
  // Row 5 was chosen too, but its stock of 0 takes it out.
  expect(ids(chosenRows(groups))).toEqual([1, 3])
  const former = [{ id: 1, deliverWay: '[1]' }]
  // The row is remembered with the way '[1]' and now reads '[1,2]', so the former choice no longer
  // holds.
  expect(chosenRows(groupRows([groups[0]!.list[0]!], former))).toEqual([])
})

describe('settling', () => {
  const city = { deliverWay: '[1,3]' }
  const abroad = { isOtc: '5' }
  const shop = { shopId: 16 }
  const open = (orderType: number, more = {}) => ({
    order: expect.objectContaining({ orderType, merchantId: 11, ...more }),
  })
  // The order type follows a precedence: goods from abroad give 10 and the points shop 11 even
  // where the delivery ways alone would give 5. Two rows of one activity keep its type, any
  // mixture gives 20. The minimum counts as reached when equal: three at 33.30 are 99.90, although
  // plain floating point makes that 99.89999999999999.
  test.each<[string, Partial<Purchase>[], unknown, object?]>([
    ['ordinary rows', [{}, mail], open(1, { ids: '1,2' })],
    ['rows within the city beside others', [city, {}], open(5)],
    ['goods from abroad', [{}, { ...abroad, deliverWay: '[1,3]' }], open(10)],
    ['one activity', [seckill, seckill], open(3)],
    ['two activities', [seckill, { activityType: '3' }], open(20)],
    ['an activity beside others', [seckill, {}], open(20)],
    ['points-shop rows', [city], open(11), { isPoints: true }],
    ['a small shop', [shop], open(1, { shopId: 16 })],
    [
      'a customer of another store',
      [shop],
      open(1, { merchantId: 15, shopId: undefined }),
      { boundStore: 15 },
    ],
    [
      'two small shops, whatever their delivery',
      [{ ...shop, ...city }, { shopId: 17 }],
      { refusal: '门店与门店之间不能一起下单', isModal: true },
    ],
    ['goods and services', [{}, service], { refusal: '暂不支持一起下单' }],
    ['nothing', [], { refusal: '未选择结算商品' }],
    ['nothing, with a minimum', [], { refusal: '还差50.00元下单' }, { Min_Order_Money: 50 }],
    ['too little', [{ price: 39.9 }], { refusal: '还差10.10元下单' }, { Min_Order_Money: 50 }],
    ['just enough', [{ price: '33.30', quantity: 3 }], open(1), { Min_Order_Money: '99.90' }],
  ])('%s', (_, rows, result, { isPoints = false, boundStore, ...config }: any = {}) => {
    // Numbers the rows from 1 as cart does, so that all of them are chosen.
    const all = cart(rows, ids(rows.map((_, index) => ({ id: index + 1 }))))
    expect(settle(all, { config, isPoints, boundStore })).toEqual(result)
  })
})

test('a store’s head says what is missing; what is chosen above counts for the shop below', () => {
  const config: Config = { Min_Order_Money: 30, Free_Shipping: '50', Express_Fee: 8 }
  const texts = (rows: Partial<Purchase>[], of = config) =>
    shortfalls(cart(rows, [1, 2]), of).map((shortfall) => shortfallHint(shortfall, of)?.text)
  const shop = { shopId: 16 }
  // The first store has 10.00 of the 30.00 minimum. The shop's 20.00 is added to it, which makes
  // 30.00, so the minimum is met and 20.00 is lacking to free shipping at 50.00. The third row is
  // not chosen and lacks the whole 30.00.
  expect(texts([{}, { ...shop, price: 20 }, elsewhere])).toEqual([
    '还差20.00元下单',
    '还差20.00元包邮',
    '还差30.00元下单',
  ])
  expect(texts([{ price: 50 }])).toEqual(['已免运费'])
  // Without a threshold for free shipping there is nothing to say once the minimum is met.
  expect(texts([{ price: 50 }], { ...config, Free_Shipping: undefined })).toEqual([undefined])
})
