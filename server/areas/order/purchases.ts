import { same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { buyerOf, checkPurchase, productOf } from '../../steps/order/purchases'
import { refuse } from '../../table'
import {
  cart,
  piecesInCart,
  purchaseRow,
  purchases,
  type KeptPurchase,
} from '../../tables/order/purchases'

/** Carts: what customers mean to buy, and what they buy at once. */
export default area(({ get, post, once }) => {
  /** The rows named by `ids`, else those of one cart, at the prices of the customer that staff name. */
  get('/api/purchase/list', (call) => {
    const ids = call.text('ids').split(',').filter(Boolean)
    const asked = ids.length
      ? call.own(purchases).filter(({ id }) => ids.includes(String(id)))
      : joinedCart(call)
    const buyer = buyerOf(call)
    return asked.map((row) => purchaseRow(row, call, buyer))
  })

  get('/api/purchase/count', piecesInCart)

  once('/api/purchase/cart', (call) => {
    const wanted = asked(call)
    const twin = twinOf(wanted, cart(call, wanted))
    const quantity = wanted.quantity + (twin?.quantity ?? 0)
    // Places in groups and bargained pieces lie in no cart.
    checkPurchase(call, { ...wanted, aprId: undefined, quantity })
    if (twin) twin.quantity += wanted.quantity
    else call.rows(purchases).push({ ...wanted, payMethod: undefined })
  })

  once('/api/purchase/direct/buy', (call) => {
    const wanted = asked(call)
    checkPurchase(call, wanted)
    call.rows(purchases).push({ ...wanted, isDirect: true })
    return String(wanted.id)
  })

  post('/api/purchase/quantity', (call) => {
    const row =
      call.own(purchases).find(({ id }) => id === call.number('id')) ?? refuse('购物车商品不存在')
    const quantity = call.number('quantity')
    checkPurchase(call, { ...row, quantity })
    row.quantity = quantity
  })

  post('/api/purchase/deletes', (call) => {
    const ids = call.text('ids').split(',')
    drop(
      call,
      call.own(purchases).filter(({ id }) => ids.includes(String(id))),
    )
  })
})

function drop({ rows }: Call, gone: KeptPurchase[]): void {
  const all = rows(purchases)
  all.splice(0, all.length, ...all.filter((row) => !gone.includes(row)))
}

/** The same goods of the same store, at the same activity, lie in a cart once. */
const twinOf = (wanted: KeptPurchase, rows: KeptPurchase[]) =>
  rows.find(
    (row) =>
      row.skuId === wanted.skuId &&
      row.merchantId === wanted.merchantId &&
      row.shopId === wanted.shopId &&
      row.offerId === wanted.offerId,
  )

/**
 * Of two accounts that became one, both may have had the same goods in the cart. They are joined when it is
 * opened, and no sooner: he may just be placing an order of one of the rows.
 */
function joinedCart(call: Call): KeptPurchase[] {
  const rows = cart(call)
  const again = rows.filter((row) => twinOf(row, rows) !== row)
  for (const row of again) twinOf(row, rows)!.quantity += row.quantity
  if (again.length) drop(call, again)
  return rows.filter((row) => !again.includes(row))
}

/** The purchase that a call describes, not kept yet. */
function asked(call: Call): KeptPurchase {
  const { number, user, newId } = call
  const product = productOf(call, number('productId'))
  return {
    id: newId(),
    uid: user.id,
    productId: product.id,
    skuId: number('skuId'),
    quantity: number('quantity'),
    merchantId: number('merchantId') || undefined,
    shopId: number('shopId') || undefined,
    offerId: number('activityId') || undefined,
    aprId: number('aprId') || undefined,
    payMethod: number('payMethod') || undefined,
    purchaseType: same(product.mode, 2) ? 2 : 1,
    addType: number('addType') === 2 ? 2 : 1,
  }
}
