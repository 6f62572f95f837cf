/*
 * Lets one buyer purchase, pay and ask for refunds at random, and says rule by rule which sums no
 * longer add up. `live` calls `watch` once to prepare the platform's rows, then calls the function
 * it returns after each deed, refused ones too. Deeds and rules meet in those rows: orders,
 * requests and point changes are read afresh each time, so a rule judges what the tables hold and
 * not what a deed answers. Amounts are compared in cents, and a rule holds as long as its list has
 * nothing truthy in it.
 */
import type { Coupon } from '@/records/coupon'
import { cents, yuan } from '@/rules/money'
import { isVoid } from '@/rules/order/afterSale'
import { pointsSpent } from '@/rules/order/refund'
import { configuration } from '@server/tables/config'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { changePoints, POINTS_BACK, pointsChanges } from '@server/tables/loyalty/points'
import { changeWallet, offlineBalanceOf, offlineBalances } from '@server/tables/loyalty/wallet'
import { afterSales, isWhole, type KeptAfterSale } from '@server/tables/order/afterSales'
import { isParcel, isWaiting } from '@server/tables/order/orderState'
import { products } from '@server/tables/product/products'
import { askRefund, buy, hers, isPaid, LIN, pay, press, STORE, sum } from './orders'
import type { Kind, World } from './world'

/** Cookies, chestnuts and biscuits come by mail; an album is opened online. */
const SHELF = [2301, 2302, 2303, 2405]
/**
 * In cents, so 1000.00; `watch` writes it as yuan, and the first rule counts down from it.
 */
const PAID_IN = 1_000_00

/** She pays with all that she has: a coupon, points, her wallet, and what she has paid in at the store. */
const buyByAllMeans = (world: World) => {
  const { platform, random, get } = world
  const id = platform.newId()
  // Each purchase brings its own coupon, so a late order can have one though earlier orders used
  // theirs.
  platform.rows(takenCoupons).push({ id, uid: LIN, couponId: 1810, takenAt: platform.daysAgo(0) })
  // Enough for a part of what she buys.
  changeWallet(platform, LIN, 20_00, { logType: 5, note: '' })
  changePoints(platform, LIN, 3000, { source: 99, sourceStr: '', note: '' })
  return buy(world, {
    shelf: SHELF,
    async more(ids) {
      const held = await get<Coupon[]>('/api/v3/coupon/use', { ids, merchantId: STORE })
      // With no usable coupon `find` gives undefined, the same as not wanting one. The offline
      // offer is the whole balance as it stands at that moment.
      return {
        coupon: random() < 0.7 ? held.find(({ isUse }) => isUse) : undefined,
        offline: random() < 0.5 ? offlineBalanceOf(platform, LIN) : undefined,
      }
    },
  })
}

/**
 * With nothing open `one` answers undefined, and the deed passes without a request being sent.
 */
function withdraw({ platform, one, get }: World) {
  const isOpen = (each: KeptAfterSale) => each.orderId > 100_000 && !isVoid(each) && !isPaid(each)
  const id = one(platform.rows(afterSales).filter(isOpen))?.id
  return id && get('/api/orderRefund/cancel', { refundId: id })
}

/** What of an order's money is back in her hands; `isByLine`: the tenant takes back single goods. */
export const refunds = (isByLine: boolean): Kind => ({
  deeds: {
    buy: [2, buyByAllMeans],
    pay: [2, pay],
    askRefund: [8, askRefund],
    withdraw: [1, withdraw],
    atTheStore: [1, press(/发货与核销/)],
    aboutRefunds: [12, press(/售后/)],
  },

  watch(world) {
    const { platform } = world
    platform.rows(configuration)[0]!.is_open_multiple_refund = isByLine ? 1 : 0
    for (const product of platform.rows(products)) product.freightId = 73
    platform.rows(offlineBalances).push({ uid: LIN, balance: yuan(PAID_IN) })

    return () => {
      const all = hers(world)
        .filter(({ payTime }) => payTime)
        .map((order) => {
          const { id, state, deliverList = [] } = order
          const requests = platform.rows(afterSales).filter(({ orderId }) => orderId === id)
          const [wallet, online, offline] = [
            order.balancePayMoney,
            order.payMoney,
            order.offlinePaymentMoney,
          ].map(cents) as [number, number, number]
          // An open or withdrawn request has brought nothing, so only paid ones count.
          const back = sum(requests.filter(isPaid).map(({ refundMoney }) => cents(refundMoney)))
          return {
            what: `order ${id}`,
            order,
            isBack: state === 43,
            requests,
            back,
            offline,
            byAccounts: wallet + online,
            hasLeft: deliverList.some((part) => part.state > 1),
            parcels: deliverList.filter(isParcel),
          }
        })
      // Spending is a negative change, hence the minus: -300 alone gives 300, -300 and +300 give
      // 0, and -300 and +350 give -50, which is too much back.
      const spentOn = (id: number) =>
        -sum(
          platform
            .rows(pointsChanges)
            .filter(({ note, sourceStr }) => {
              return note === `订单${id}` && ['订单抵扣', POINTS_BACK].includes(sourceStr)
            })
            .map(({ integralChange }) => integralChange),
        )

      return {
        'The balance at the store has back what it gave, once wallet and online payment have theirs':
          (() => {
            // The store's balance comes last: with 30.00 by accounts, 50.00 offline and 45.00
            // back, 15.00 has returned to it and 35.00 is still out. Without single goods it is
            // all or nothing.
            const left = all.map(({ isBack, back, offline, byAccounts }) =>
              isByLine ? offline - Math.max(0, back - byAccounts) : isBack ? 0 : offline,
            )
            const due = PAID_IN - sum(left)
            const held = cents(offlineBalanceOf(platform, LIN))
            return [held !== due && `${held} in place of ${due}`]
          })(),
        'Pieces bring back their price in money and points, less the coupon once': all.map(
          ({ what, order, requests }) => {
            const asked = requests.filter((each) => !isVoid(each) && !isWhole(each))
            const price = sum(
              asked
                .flatMap(({ listRefundProduct }) => listRefundProduct)
                .map(({ payMoney, refundStock }) => cents(payMoney) * Number(refundStock)),
            )
            const money = asked.map((each) => cents(each.refundPayMoney))
            // Cents that one point was worth in this order; `|| 1` keeps an order without points
            // from dividing by zero.
            const rate = cents(order.payPointMoney) / (pointsSpent(order) || 1)
            const points = asked.map(({ integral }) => Number(integral ?? 0) * rate)
            const due = price - cents(order.discountMoney)
            const brought = sum([...money, ...points])
            // Each request may lose one cent to rounding: with two requests and 5000 due, 4998
            // passes and 4997 does not.
            return brought < due - asked.length && `${what}: ${brought} in place of ${due}`
          },
        ),
        'Points are back with the last refund, and never more than were spent': all.map(
          ({ what, order, isBack }) => {
            const spent = spentOn(order.id)
            // Points still out are wrong only once the whole order is back; a negative rest is
            // wrong at any time.
            return (spent < 0 || (isBack && spent > 0)) && `${what}: ${spent}`
          },
        ),
        'Whoever gives back all before it left has all his money': all.map(
          ({ what, isBack, hasLeft, back, byAccounts, offline }) => {
            const due = byAccounts + (isByLine ? offline : 0)
            return isBack && !hasLeft && back !== due && `${what}: ${back} in place of ${due}`
          },
        ),
        'The freight comes back once nothing was sent and nothing is left to be': all.map(
          ({ what, order, requests, parcels }) => {
            const fees = requests.filter((each) => isPaid(each) && each.refundExpressFee)
            // An order without parcels counts as unused, since `every` holds for an empty list.
            const isUnused = parcels.every((part) => part.state === 1 && !isWaiting(part))
            const isInMoney = !cents(order.discountMoney) && !cents(order.payPointMoney)
            const isDue = isByLine && isUnused && isInMoney && cents(order.expressFee) > 0
            // At most one paid request may carry the freight, and none once a parcel is in use.
            // Where it is due, one must.
            return (fees.length > (isUnused ? 1 : 0) || (isDue && !fees.length)) && what
          },
        ),
      }
    }
  },
})
