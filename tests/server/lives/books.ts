/*
 * Plays many days of a store's trade: goods paid in stages, group offers, clinic numbers,
 * withdrawals by a promoter, and now and then the closing of his account. The function from
 * `watch` then reads the figures the pages show, as manager and as promoter, and holds them
 * against sums made directly from payments, orders and registrations. Amounts are compared in
 * cents, while the pages give them in yuan. A deed or look that acts as somebody else ends by
 * going back to the customer.
 */
import { registrationStates } from '@/rules/clinic/registration'
import { cents, yuan } from '@/rules/money'
import { people, tokens } from '@server/people'
import { withdrawable } from '@server/steps/promotion/withdrawals'
import { accountOf } from '@server/steps/store/account'
import { referrals } from '@server/tables/account/accounts'
import { offers } from '@server/tables/activity/offers'
import { registrations } from '@server/tables/clinic/registrations'
import { roster } from '@server/tables/clinic/roster'
import { orders } from '@server/tables/order/orders'
import { isOver } from '@server/tables/order/orderState'
import { payments } from '@server/tables/order/payments'
import { products } from '@server/tables/product/products'
import { payFor, type Kind, type World } from './world'

const LIN = 1001
const PROMOTER = 1004
const MANAGER = 1005
const STORE = 11
const TEAPOT = 2010
const GROUP_OFFER = 7300
const PICKUP = 1

const isNew = ({ id }: { id: number }) => id > 100_000
const bought = ({ platform }: World) => platform.rows(orders).filter(isNew)
const numbers = ({ platform }: World) => platform.rows(registrations).filter(isNew)
const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

/**
 * Puts one piece into a purchase and saves the order with it. The sku follows from the product, so
 * 2010 gives 201000, and fields of `piece` come last and win over those set here.
 */
async function order({ post }: World, piece: { productId: number } & Record<string, unknown>) {
  const skuId = piece.productId * 100
  const wanted = { skuId, quantity: 1, merchantId: STORE, ...piece }
  const ids = await post('/api/purchase/direct/buy', wanted)
  const who = { userName: '林小满', phone: '13800000001', merchantId: STORE, mode: PICKUP }
  return post('/api/order/save', { ids, ...who })
}

const buyInStages = (world: World) => order(world, { productId: TEAPOT, payMethod: 2 })

/** Few others join, so that most of her groups fail, and her money goes back. */
async function openGroup(world: World) {
  const { productId } = world.platform.rows(offers).find(({ id }) => id === GROUP_OFFER)!
  const path = '/api/activity/createActivityPurchaseRecords'
  // The record of the group has to exist before the order, which names it by this id.
  const aprId = await world.post<number>(path, { acpId: GROUP_OFFER, type: 3 })
  return order(world, { productId, activityId: GROUP_OFFER, aprId })
}

async function takeNumber({ platform, one, post }: World) {
  // Negative days lie ahead, so these are the next three dates, without today.
  const soon = [1, 2, 3].map((days) => platform.daysAgo(-days).slice(0, 10))
  const slots = platform
    .rows(roster)
    .filter((slot) => slot.expertId && slot.merchantId === STORE && soon.includes(slot.date))
  const { id, merchantId } = one(slots)!
  const patient = { name: '林小满', phone: '13800000001' }
  return post('/api/rostering/v3/create', { id, merchantId, ...patient })
}

async function pay(world: World) {
  // Orders and clinic numbers are paid through the same door, so one draw covers both, those
  // already paid included.
  const id = world.one([...bought(world), ...numbers(world)])?.id
  if (!id) return
  return payFor(world, id)
}

async function giveNumberBack(world: World) {
  const orderId = world.one(numbers(world))?.id
  await world.post('/api/orderRefund/whole', { orderId })
  return orderId
}

/**
 * Makes a deed that presses a button under the given title, if its text holds a 1 followed by five
 * digits, as the ids of this life do.
 */
const press = (title: RegExp) => (world: World) => world.press(title, (text) => /1\d{5}/.test(text))

async function withdraw({ platform, upTo, as, post }: World) {
  as(PROMOTER)
  // The sum is drawn in cents out of what can be withdrawn and sent in yuan.
  const money = yuan(upTo(withdrawable(platform, PROMOTER)))
  await post('/api/withdraw', { money })
  as(LIN)
  return money
}

/** Whoever has brought her leaves for good. */
async function closeAccount({ platform, upTo, as, post }: World) {
  // Goes on only when the draw is 1, which makes the closing rarer than its place among the deeds
  // suggests.
  if (upTo(4) > 1) return
  // The row is looked up before the account is closed, and put back at the end if closing took it
  // away. Looked up afterwards, it might be gone.
  const known = platform.rows(tokens).find(({ token }) => token === 'known')!
  as(PROMOTER)
  await post('/api/cancellation')
  as(LIN)
  if (!platform.rows(tokens).includes(known)) platform.rows(tokens).push(known)
}

/** The money of a store and of who sells for it, over many days. */
export const books: Kind = {
  deeds: {
    buyInStages: [3, buyInStages],
    openGroup: [2, openGroup],
    takeNumber: [3, takeNumber],
    pay: [10, pay],
    giveNumberBack: [2, giveNumberBack],
    atTheStore: [3, press(/发货与核销/)],
    atTheFrontDesk: [2, press(/诊所：挂号/)],
    withdraw: [2, withdraw],
    closeAccount: [1, closeAccount],
    timePasses: [4, ({ wait, upTo }) => wait(upTo(20))],
  },

  watch(world) {
    const { platform, as, get } = world
    // Ties the customer to the promoter before the life goes on, so that her orders can earn him a
    // share.
    platform.rows(referrals).push({ uid: LIN, pid: String(PROMOTER), shareCode: '' })
    // With 99 in stock, many teapots can be sold before the shelf is empty.
    platform.rows(products).find(({ id }) => id === TEAPOT)!.skus[0]!.stock = 99
    // The demo's customers have paid by now.
    accountOf(platform, STORE)
    // Only days after this one are compared, so on the second day yesterday's figure is still left
    // out.
    const firstDay = platform.today()

    return async () => {
      const paid = platform.rows(payments).filter(({ state }) => state === 'paid')
      // A payment belongs to the day its payTime begins with, whatever day its order was made on.
      const cameOn = (day: string) =>
        sum(paid.filter(({ payTime }) => payTime?.startsWith(day)).map(({ amount }) => amount))
      as(MANAGER)
      const of = { merchantId: STORE }
      const desk = await get<Record<'dMoney' | 'yMoney' | 'mMoney', string>>(
        '/api/order/statistics',
        of,
      )
      const centre = await get<{ turnover: string }>('/manage/v3/morvane/merchant/report', of)
      as(PROMOTER)
      const settled = { state: 2, limit: 1000 }
      // The answer may be null, which counts as no rows and so as a sum of 0.
      const rows =
        (await get<{ money: string }[] | null>('/api/distribution/incomeV2', settled)) ?? []
      as(LIN)
      const days = [
        [platform.today(), desk.dMoney],
        [platform.daysAgo(1).slice(0, 10), desk.yMoney],
      ] as const
      const account = accountOf(platform, STORE)
      const isHere = (uid: number) => platform.rows(people).some(({ id }) => id === uid)
      // Once the promoter has left, nothing is asked about him and 0 is expected, which his rows
      // then have to come to as well.
      const able = isHere(PROMOTER) ? withdrawable(platform, PROMOTER) : 0

      return {
        'Each payment counts on its own day': days.map(
          ([day, money]) => day > firstDay && cents(money) !== cameOn(day) && `${money} on ${day}`,
        ),
        'An order is sold once, when it is first paid': bought(world).map(({ id, payTime }) => {
          // An order paid in stages has several payments. The first in the table sets the time of
          // sale, and for an unpaid order both sides must be undefined.
          const first = paid.find(({ target }) => target === id)
          return payTime !== first?.payTime && `order ${id}`
        }),
        'What a patient pays is in the account of his store, less what he gets back': numbers(
          world,
        ).map(({ id, state, refundMoney }) => {
          const came = sum(paid.filter(({ target }) => target === id).map(({ amount }) => amount))
          // Money goes back only for a returned number. One paid with 2000 cents and returned with
          // 2000 must stand at 0 in the account, and a missing entry counts as 0 too.
          const back = state === registrationStates.returned ? cents(refundMoney) : 0
          const entry = account.find((each) => each.id === id)
          return (entry ? entry.money - entry.refunded : 0) !== came - back && `number ${id}`
        }),
        'A store reads one turnover on all its pages': [
          desk.mMoney !== centre.turnover && `${desk.mMoney} and ${centre.turnover}`,
        ],
        'The rows of what can be taken out come to it': [
          sum(rows.map(({ money }) => cents(money))) !== able && `not ${able}`,
        ],
        'Nobody who has left costs a store his share of open orders': platform
          .rows(orders)
          .map(
            (each) =>
              !isOver(each, platform) &&
              each.earners?.some(({ uid }) => !isHere(uid)) &&
              `order ${each.id}`,
          ),
      }
    }
  },
}
