/*
 * Checks which price a customer is shown or charged, with plain objects and no app. In the results
 * `price` is the amount that applies and `former` the higher one shown beside it. Both settings
 * and prices may come as text or numbers, so the cases mix them.
 */
import { expect, test } from 'vitest'
import { chosenPrice, listPrice, memberOffer, memberPriceOf, ownPrice } from '@/rules/product/price'

const member = { levelGrade: 1 }
const product = (
  salePrice: string,
  actualPrice: number,
  membersPrice: number,
  marketPrice: number,
) => ({
  salePrice,
  actualPrice,
  membersPrice,
  marketPrice,
})

// In the second case '99.00' against 100 gives a former price; compared as text, '99.00' would be
// the larger and it would be lost. Member prices count if they lie above 0 and below the sale
// price: 110 and 0 drop out, and 90 twice is listed once.
test.each([
  ['a market price below the sale price is not struck out', product('100.00', 100, 0, 99), 0, {}],
  ['texts are compared as numbers', product('99.00', 99, 0, 100), 0, { former: 100 }],
  [
    'member prices take the place of the market price',
    product('100', 80, 90, 120),
    '1',
    { memberPrices: [80, 90] },
  ],
  [
    'the same member price stands there once',
    product('100', 90, 90, 120),
    1,
    { memberPrices: [90] },
  ],
  ['a price of nothing is no member price', product('100', 0, 90, 120), 1, { memberPrices: [90] }],
  ['a higher price is no member price', product('100', 110, 90, 120), 1, { memberPrices: [90] }],
])('in lists %s', (_, goods, show_membership_price, more) => {
  const price = listPrice(goods, { show_membership_price })
  expect(price).toEqual({ price: goods.salePrice, ...more })
})

// The purchase price of 80 needs both the setting and a membership. Where it equals the sale price
// of 100 nothing is reduced, and the market price of 120 appears as the former one.
test.each([
  [
    'pays the sale price while there is no purchase price',
    product('100', 80, 80, 120),
    0,
    member,
    { price: '100' },
  ],
  [
    'pays the purchase price as a member',
    product('100', 80, 80, 120),
    1,
    member,
    { price: 80, former: '100' },
  ],
  ['pays the sale price without a level', product('100', 80, 80, 120), 1, null, { price: '100' }],
  [
    'sees the market price where nothing is reduced',
    product('100', 100, 0, 120),
    1,
    member,
    { price: '100', former: 120 },
  ],
])('a customer %s', (_, goods, is_open_purchase_price, membership, expected) => {
  expect(ownPrice(goods, { is_open_purchase_price }, membership)).toEqual(expected)
})

test.each([undefined, null])(
  'without a price of his own (%s) a member never pays nothing',
  (own) => {
    // The cast lets null and undefined through the type. Turned into a number, null would be 0,
    // which is below 100 and would make the product free.
    const goods = { ...product('100', 0, 90, 120), actualPrice: own as undefined, isVipProduct: 1 }
    const config = { is_open_purchase_price: 1, show_membership_price: 1 }
    expect(ownPrice(goods, config, member)).toEqual({ price: '100', former: 120 })
    // The offer falls back on the general member price: 100 less 90 saves '10.00', given as text.
    expect(memberOffer(goods)).toEqual({ price: 90, saving: '10.00' })
    expect(chosenPrice(goods, config, config, member)).toBe('100')
    expect(memberPriceOf(goods, config)).toBeUndefined()
  },
)
