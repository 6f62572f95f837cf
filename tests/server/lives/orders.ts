/*
 * Plays the whole way of an order: buying with points, wallet and instalments, paying, splitting
 * parcels, visits, prescriptions, refunds and cancelling. The customer's side works out amounts
 * with the same rules the app uses and posts them, while store and doctor act through their
 * buttons. The function from `watch` keeps a copy of the orders from the look before, because
 * several rules are about what has just changed. From refunds it books which pieces never left and
 * which came back, and checks parcels, stock, money and visits against that. Some helpers are
 * exported for use elsewhere.
 */
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import type { Coupon } from '@/records/coupon'
import type { Order } from '@/records/order'
import type { Purchase } from '@/records/purchase'
import { orderAmounts, type OrderInputs } from '@/rules/order/orderAmounts'
import { openToRefund, refundAmount, refundGroups, wholeRefund } from '@/rules/order/refund'
import { stateOfUse } from '@server/steps/loyalty/serviceCards'
import { accountOf } from '@server/steps/store/account'
import { configuration } from '@server/tables/config'
import { cardUses } from '@server/tables/loyalty/serviceCards'
import { pointsOf } from '@server/tables/loyalty/points'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { afterSales, type KeptAfterSale } from '@server/tables/order/afterSales'
import type { KeptShipment } from '@server/tables/order/keptOrder'
import { orders as kept } from '@server/tables/order/orders'
import { payments, type Payment } from '@server/tables/order/payments'
import { canPrescribe } from '@server/tables/prescription/consultations'
import { products } from '@server/tables/product/products'
import { ordersNow } from '../../support/orders'
import { payFor, type Kind, type World } from './world'

export const LIN = 1001
const KEEPER = 1002
export const STORE = 11
const DRUG = 2108
const TEAPOT = 2010
/** Beside them chestnuts, biscuits, a massage, and a card for five. */
const SHELF = [DRUG, TEAPOT, 2303, 2301, 2109, 2111]

/**
 * Takes the orders through ordersNow, which gives them with their present state. A change to be
 * kept has to be made on the table's own rows, as talkToTheDoctor does.
 */
export const hers = ({ platform }: World) => ordersNow(platform).filter(({ id }) => id > 100_000)
export const isPaid = ({ refundState }: KeptAfterSale) => same(refundState, 43)
/**
 * A request runs until its refundState is one of these four. The value of isPaid is among them, so
 * no request is both paid and running.
 */
const isRunning = ({ refundState }: KeptAfterSale) =>
  ![32, 42, 43, 49].some((ended) => same(refundState, ended))
export const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

/** What of a shelf somebody buys, and how she pays beside points and wallet. */
interface Purse {
  shelf: number[]
  /**
   * Called with the joined purchase ids once the goods are chosen, so that a coupon or a payment
   * outside can be picked to suit them.
   */
  more: (ids: string) => Promise<Pick<OrderInputs, 'offline'> & { coupon?: Coupon }>
}

export async function buy(world: World, { shelf = SHELF, more }: Partial<Purse> = {}) {
  const { platform, random, upTo, one, post, get } = world
  const bought: string[] = []
  // The same product may be drawn twice, which makes two lines of it in one order.
  for (const productId of Array.from({ length: upTo(3) }, () => one(shelf)!)) {
    // The second draw is made for a teapot only. A teapot paid in parts is bought singly.
    const isByParts = productId === TEAPOT && random() < 0.5
    const how = isByParts ? { payMethod: 2, quantity: 1 } : { quantity: upTo(3) }
    const piece = { productId, skuId: productId * 100, merchantId: STORE, ...how }
    bought.push(await post('/api/purchase/direct/buy', piece))
  }
  const ids = bought.join()
  const mode = upTo(2)
  const where = { ids, merchantId: STORE, addressId: 501 }
  const rows = await get<Purchase[]>('/api/purchase/list', { ids })
  const freight = mode === 1 ? 0 : await get<string>('/api/purchase/freight', where)
  const points = random() < 0.5 ? { held: pointsOf(platform, LIN), ratio: 100 } : undefined
  const wallet = random() < 0.5 ? balanceOf(platform, LIN) : undefined
  const others = await more?.(ids)
  const amounts = orderAmounts({ rows, freight, points, wallet, ...others })
  // Sends only what orderAmounts has really used. A coupon that was offered but took nothing off
  // goes out as an empty id, and likewise for the sums.
  const paid = {
    couponId: amounts.coupon ? others?.coupon?.id : '',
    offlinePaymentMoney: amounts.offline ? yuan(amounts.offline) : '',
    payIntegral: amounts.points ? 1 : 0,
    balancePayMoney: amounts.wallet ? yuan(amounts.wallet) : '',
  }
  const who = { userName: '林小满', phone: '13800000001' }
  return post('/api/order/save', { ...where, ...who, mode, ...paid })
}

export async function pay(world: World) {
  // Takes orders in state 1 and those with a `configure`, so an order that has been paid in part
  // can be drawn again.
  const id = world.one(hers(world).filter(({ state, configure }) => state === 1 || configure))?.id
  if (!id) return
  return payFor(world, id)
}

export async function askRefund(world: World) {
  const { platform, random, one, upTo, get, post } = world
  const orderId = one(hers(world).filter(({ payTime }) => payTime))?.id
  if (!orderId) return
  const order = await get<Order>('/api/order/detail', { id: orderId })
  // Each piece open to a refund is chosen with a chance of 0.6, so the choice can be empty, and
  // the request is sent all the same.
  const chosen = openToRefund(order.deliverList)
    .flatMap(({ items }) => items)
    .filter(() => random() < 0.6)
    .map((item) => ({ ...item, refundQuantity: upTo(Number(item.shouldQuantity)) }))
  const isByLine = isOn(platform.rows(configuration)[0]!.is_open_multiple_refund)
  // The configuration decides whether the sum follows the chosen pieces or the whole order, so
  // both sides have to read the same setting.
  const refundMoney = yuan(isByLine ? refundAmount(order, chosen).money : wholeRefund(order))
  const why = one([
    { refundType: 1, refundReason: 1 },
    { refundType: 2, refundReason: 11, refundMethod: 2 },
  ])
  const jsonStr = JSON.stringify(refundGroups(chosen))
  await post('/api/orderRefund/save', { orderId, refundMoney, jsonStr, ...why })
  return `${orderId} ${chosen.map((item) => `${item.productName}×${item.refundQuantity}`).join()}`
}

/** The store lets a few pieces leave on their own. */
async function split(world: World) {
  const { one, upTo, as, post } = world
  const part = one(hers(world).flatMap(({ deliverList = [] }) => deliverList))
  if (!part) return
  // One less than a draw out of one more lets a line ask for none of its pieces as well as for
  // all: 3 pieces can give 0 to 3.
  const list = part.extendDTOList.map(({ orderProductId, deliverQuantity }) => ({
    id: orderProductId,
    quantity: upTo(deliverQuantity + 1) - 1,
  }))
  as(KEEPER)
  await post('/api/v3/order/deliver/split', { id: part.id, list: JSON.stringify(list) })
  as(LIN)
  return part.orderId
}

async function visit({ platform, one, as, post }: World) {
  // Visits that were used before are drawn too, so a code may be shown a second time.
  const bought = platform.rows(cardUses).filter(({ orderProductId }) => orderProductId > 100_000)
  const code = one(bought)?.code
  if (!code) return
  as(KEEPER)
  await post('/api/v3/secondary/card/write', { code })
  as(LIN)
  return code
}

/** She has told the doctor what ails her. */
function talkToTheDoctor({ platform, one }: World) {
  const waiting = platform.rows(kept).filter(({ id, prescription }) => id > 100_000 && prescription)
  const order = one(waiting)
  // Written straight into the kept row, without a call to the server, and only while canPrescribe
  // allows it for this order.
  if (order && canPrescribe(order, platform)) order.prescription = 21
  return order?.id
}

async function cancel(world: World) {
  const id = world.one(hers(world))?.id
  if (id) await world.post('/api/order/cancel', { id })
  return id
}

export const press = (title: RegExp) => (world: World) => {
  // The space at the end keeps one id from matching the start of a longer one: '订单100001 ' is not
  // in '订单1000012 '. The text gets a space as well, so an id at its very end is found.
  const ids = hers(world).map(({ id }) => `订单${id} `)
  return world.press(title, (text) => ids.some((id) => `${text} `.includes(id)))
}

export const orders: Kind = {
  deeds: {
    buy: [4, buy],
    pay: [6, pay],
    askRefund: [4, askRefund],
    split: [1, split],
    visit: [2, visit],
    atTheStore: [5, press(/发货与核销/)],
    aboutRefunds: [6, press(/售后/)],
    withTheDoctor: [2, press(/医生|药师/)],
    talkToTheDoctor: [1, talkToTheDoctor],
    cancel: [1, cancel],
  },

  watch(world) {
    const { platform } = world
    // One number for each product, from its first sku. Later looks are compared by place, so the
    // order of the products must not change.
    const stocks = () => platform.rows(products).map(({ skus }) => Number(skus[0]!.stock))
    const firstStocks = stocks()
    /** Pieces by their line: those that were given back before they left, and those that came back later. */
    const stayed = new Map<number, number>()
    const returned = new Map<number, number>()
    // What the orders looked like at the last look, and below it the refunds already booked.
    // Without the second list each look would book the same refund again.
    let former: ReturnType<typeof hers> = []
    let settled: KeptAfterSale[] = []

    /** Looks where the pieces were whose money has just come back. */
    function noteRefunds() {
      const paid = platform.rows(afterSales).filter(isPaid)
      for (const { refundType, listRefundProduct } of paid.filter(
        (each) => !settled.includes(each),
      ))
        for (const { orderProductId, deliverId, refundStock } of listRefundProduct) {
          // The part is sought in the orders of the look before, since its state now no longer
          // tells where the pieces were when the money went back.
          const part = former
            .flatMap(({ deliverList = [] }) => deliverList)
            .find(({ id }) => id === deliverId)
          // A service that is given back was never used.
          const isUnused = part?.state === 1 || same(part?.productForm, 2)
          // Pieces not yet sent, or given back as an unused service, never left. Of the others
          // only those of refundType 2 came back; for the rest money alone was returned, and no
          // piece is booked.
          const book = isUnused ? stayed : same(refundType, 2) ? returned : undefined
          book?.set(orderProductId, (book.get(orderProductId) ?? 0) + Number(refundStock))
        }
      settled = paid
    }

    return () => {
      // Has to come first: it needs `former` before that is replaced, and the amounts due below
      // need what it books.
      noteRefunds()
      const all = hers(world).map((order) => {
        const { id, state, products: bought, purchases, deliverList } = order
        const before = former.find((each) => each.id === id)
        // A part has just left if it was in state 1 at the last look and is beyond it now. A part
        // whose id was not there before does not count.
        const isNew = (part: KeptShipment) =>
          part.state > 1 && before?.deliverList?.find((each) => each.id === part.id)?.state === 1
        return {
          what: `order ${id} in state ${state}`,
          order,
          before,
          /** The parts that have left or were used just now. */
          left: deliverList?.filter(isNew) ?? [],
          lines: bought.map((line, place) => {
            // Products and purchases of an order stand in the same order, so the place joins a
            // line to its id.
            const lineId = purchases[place]!.id
            // Pieces that are still to go or have gone: of 3 bought with 1 given back before it
            // left, 2.
            const due = line.quantity - (stayed.get(lineId) ?? 0)
            return { ...line, lineId, due, isDrug: line.id === DRUG && due > 0 }
          }),
          requests: platform.rows(afterSales).filter(({ orderId }) => orderId === id),
        }
      })
      // A deep copy, because later deeds change orders in place and would change the memory with
      // them.
      former = structuredClone(hers(world))
      const uses = platform.rows(cardUses)
      const usesOf = (lineId: unknown) => uses.filter((use) => use.orderProductId === lineId)
      const account = accountOf(platform, STORE)
      const buttons = world.buttons(/./, () => true).map(({ text }) => `${text} `)

      // Each rule gives a list in which falsy entries are fine and a text tells what is wrong.
      // Numbers such as a length of 0 count as falsy too, which lets lines without any parcel
      // pass.
      return {
        'What was given back before it left is in no parcel': all.flatMap(
          ({ what, order, lines }) =>
            lines.map(({ lineId, title, due }) => {
              const items = order.deliverList?.flatMap(({ extendDTOList }) => extendDTOList) ?? []
              const own = items.filter(({ orderProductId }) => orderProductId === lineId)
              const held = sum(own.map(({ deliverQuantity }) => deliverQuantity))
              return own.length && held !== due && `${what}: ${held} ${title} in place of ${due}`
            }),
        ),
        'A drug leaves with its prescription alone, and only drugs wait for one': all.map(
          ({ what, order, before, left, lines }) => {
            const hasLeft = left.some(({ extendDTOList }) =>
              extendDTOList.some((item) => item.productId === DRUG && item.deliverQuantity),
            )
            const isWaiting = order.state >= 20 && order.state < 30
            // The order as it was before decides: a drug may not have left while a prescription
            // was still noted there. The other half finds orders in the twenties that have no drug
            // due any more.
            const isWrong = before?.prescription ? hasLeft : false
            return (isWrong || (isWaiting && !lines.some(({ isDrug }) => isDrug))) && what
          },
        ),
        'Nothing leaves while its buyer wants his money back': all.map(
          ({ what, left, requests }) => {
            const pieces = requests.filter(isRunning).flatMap((each) => each.listRefundProduct)
            // Of several cards one can be used, and another given back.
            const isAsked = ({ id }: KeptShipment) =>
              pieces.some((each) => each.deliverId === id && !usesOf(each.orderProductId).length)
            return left.some(isAsked) && what
          },
        ),
        'The shelf holds what nobody has bought, and what came back': stocks().map(
          (stock, place) => {
            const { id, title } = platform.rows(products)[place]!
            const sold = all
              .filter(({ order }) => order.state !== 8)
              .flatMap(({ lines }) => lines.filter((line) => line.id === id))
            // Pieces that came back are on the shelf again. From 10 at first, with 3 bought, 1
            // that never left and 1 returned, 2 - 1 = 1 is gone and 9 must be left.
            const gone = sum(sold.map(({ lineId, due }) => due - (returned.get(lineId) ?? 0)))
            const due = firstStocks[place]! - gone
            return stock !== due && `${stock} ${title} in place of ${due}`
          },
        ),
        'Nobody gets back more than he has paid, and the store reads what that was': all.map(
          ({ what, order, requests }) => {
            const isOurs = ({ target, state }: Payment) => target === order.id && state === 'paid'
            const own = platform.rows(payments).filter(isOurs)
            // Money from the wallet counts as paid beside the amount of the payment, all in cents.
            const paid = sum(own.map(({ amount, wallet }) => amount + wallet))
            // Running requests are counted with the paid ones, so that several open at once cannot
            // together ask for more than was paid.
            const asked = requests.filter((each) => isPaid(each) || isRunning(each))
            const back = sum(asked.map(({ refundMoney }) => cents(refundMoney)))
            const noted = account.find(({ id }) => id === order.id)?.money ?? 0
            const isWrong = back > paid || noted !== paid
            return isWrong && `${what}: paid ${paid}, noted ${noted}, back ${back}`
          },
        ),
        'No visit is used whose money is back': all.flatMap(({ what, lines }) =>
          lines.map(({ lineId, due }) => {
            const used = usesOf(lineId).filter(({ useTime }) => useTime).length
            // A card is good for five visits. Of two cards with one given back, due is 1 and at
            // most 5 visits may be used.
            return used > due * 5 && `${what}: ${used}`
          }),
        ),
        'Somebody can do the next step of every order': all.map(
          ({ what, order, requests, lines }) => {
            // An order without parts, or in state 7 or 43, needs no next step. Any other must have
            // one: with the customer, on a button that names it, in an open visit or in a running
            // refund. Otherwise it would be stuck, and is reported.
            const isOver = !order.deliverList || [7, 43].includes(order.state)
            const isHers = order.state === 6 || canPrescribe(order, platform)
            const isTheirs = buttons.some((text) => text.includes(`订单${order.id} `))
            const hasVisits = lines
              .flatMap(({ lineId }) => usesOf(lineId))
              .some((use) => stateOfUse(platform, use) === 1)
            return !(isOver || isHers || isTheirs || hasVisits || requests.some(isRunning)) && what
          },
        ),
      }
    }
  },
}
