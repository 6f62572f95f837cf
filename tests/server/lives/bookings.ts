/*
 * Plays a customer who buys massages and service cards, books hours for them, gives visits away
 * and asks for refunds, while the store redeems codes and presses its buttons. The deeds draw from
 * whatever orders, visits and appointments the life has made so far, whatever state these are in.
 * After them the function from `watch` compares appointments with used visits, payments and the
 * roster. It remembers what was served and used at the last look, so it has to be called in the
 * order of events.
 */
import { holdsPlace, standing } from '@server/steps/clinic/appointments'
import { relatives } from '@server/tables/account/relatives'
import { appointments, type KeptAppointment } from '@server/tables/clinic/appointments'
import { roster } from '@server/tables/clinic/roster'
import { cardUses, type CardUse } from '@server/tables/loyalty/serviceCards'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { payments } from '@server/tables/order/payments'
import type { Kind, World } from './world'

const LIN = 1001
const KEEPER = 1002
const FRIEND = 1004
const STORE = 11
/** A massage, and a card for five of them. */
const SERVICES = [2109, 2111]

const isNew = ({ id }: { id: number }) => id > 100_000
const hers = ({ platform }: World) => platform.rows(orders).filter(isNew)
const visits = ({ platform }: World) =>
  platform.rows(cardUses).filter(({ orderProductId }) => orderProductId > 100_000)

/** An hour of today or tomorrow, for one of the family. */
function anHour({ platform, one }: World) {
  // daysAgo(-1) is tomorrow, and its first ten characters are the date without the time, as the
  // roster writes it.
  const days = [platform.today(), platform.daysAgo(-1).slice(0, 10)]
  const free = platform
    .rows(roster)
    .filter((slot) => !slot.expertId && slot.merchantId === STORE && days.includes(slot.date))
  // There must be an hour in the store on one of the two days; without one, taking the fields
  // apart throws.
  const { id: shiftId, date } = one(free)!
  const person = one(platform.rows(relatives).filter(({ uid }) => uid === LIN))!
  return { shiftId, date, merchantId: STORE, patientIds: person.id }
}

async function buy(world: World) {
  const { platform, random, one, upTo, post } = world
  const productId = one(SERVICES)!
  const wanted = { productId, skuId: productId * 100, quantity: upTo(2), merchantId: STORE }
  const ids = await post('/api/purchase/direct/buy', wanted)
  const who = { userName: '林小满', phone: '13800000001', merchantId: STORE, mode: 1 }
  // In about half of the purchases an hour is booked along with the order. Otherwise the value is
  // false, and spreading false adds no field.
  const booked = random() < 0.5 && { serviceAppointmentDTO: JSON.stringify(anHour(world)) }
  const id = await post<number>('/api/order/save', { ids, ...who, ...booked })
  await post('/api/order/v2/weixin/pay', { id })
  // The newest payment of the order is looked for from the end. There is none if the order was not
  // made, and about one bill in five is left open on purpose by the draw below.
  const bill = platform.rows(payments).findLast(({ target }) => target === id)
  if (bill && random() < 0.8)
    await post('/outside/messaging/pay', { package: `prepay_id=${bill.id}`, paySign: bill.key })
  return `${id}: ${wanted.quantity} of ${productId}`
}

async function book(world: World) {
  // A line is drawn from all her new orders, so one that is unpaid or already booked is tried as
  // well.
  const line = world.one(hers(world).flatMap(({ purchases }) => purchases))
  if (!line) return
  const asked = { relationId: line.id, type: 3, ...anHour(world) }
  await world.post('/api/rostering/v3/appointment', asked)
  return `${line.id} ${asked.date}`
}

async function callOff({ platform, one, post }: World) {
  const id = one(platform.rows(appointments).filter(isNew))?.id
  await post('/api/rostering/v3/cancel/appointment', { id, resaon: '没空' })
  return id
}

async function giveAway(world: World) {
  const use = world.one(visits(world))
  // The friend receives the visit only if a button that shows its code could be pressed. Otherwise
  // the deed ends before the user is changed.
  if (!use || !world.press(/服务次卡/, (text) => text.includes(use.code))) return
  world.as(FRIEND)
  await world.post('/api/v3/secondary/card/give/receive', { id: use.id })
  world.as(LIN)
  return use.id
}

async function redeem(world: World) {
  const code = world.one(visits(world))?.code
  world.as(KEEPER)
  await world.post('/api/v3/secondary/card/write', { code })
  world.as(LIN)
  return code
}

async function askRefund({ one, upTo, post, ...world }: World) {
  const order = one(hers(world as World))
  if (!order) return
  const refundQuantity = upTo(Number(order.products[0]!.quantity))
  const refundMoney = Number(order.products[0]!.salePrice) * refundQuantity
  // Each order of this life is bought with a single product, so the first product and the first
  // purchase are the same line. Two pieces at a price of 30 ask for 60.
  const pieces = [{ orderProductId: order.purchases[0]!.id, refundQuantity }]
  const jsonStr = JSON.stringify([{ refundProductList: pieces }])
  const asked = { orderId: order.id, refundType: 1, refundReason: 1, refundMoney, jsonStr }
  await post('/api/orderRefund/save', asked)
  return `${order.id}: ${refundQuantity}`
}

/** Visits and booked services of 林小满, who also gives some away. */
export const bookings: Kind = {
  deeds: {
    buy: [4, buy],
    book: [5, book],
    callOff: [1, callOff],
    giveAway: [1, giveAway],
    redeem: [2, redeem],
    atTheDesk: [8, ({ press }) => press(/服务预约/, (text) => /预约1\d{5}/.test(text))],
    askRefund: [2, askRefund],
    aboutRefunds: [3, ({ press }) => press(/售后/, (text) => /订单1\d{5}/.test(text))],
    timePasses: [1, ({ wait, upTo }) => wait(upTo(30))],
  },

  watch(world) {
    const { platform } = world
    // These lists hold the row objects themselves, and `includes` below compares by identity. Were
    // the rows replaced by copies, all that was served before would count as served just now.
    let served: KeptAppointment[] = []
    let used: CardUse[] = []
    return () => {
      const all = platform.rows(appointments).filter(isNew)
      const nowServed = all.filter(({ isServed }) => isServed)
      const nowUsed = visits(world).filter(({ useTime }) => useTime)
      const justServed = nowServed.filter((each) => !served.includes(each))
      const justUsed = nowUsed.filter((each) => !used.includes(each))
      ;[served, used] = [nowServed, nowUsed]
      // Tells whether a line was bought as a card, by its having visits. An appointment without a
      // line is none.
      const isCard = (lineId?: number) =>
        visits(world).some(({ orderProductId }) => orderProductId === lineId)
      const open = all.filter((each) => {
        const { isMade, isOff, isServed } = standing(platform, each)
        return isMade && !isOff && !isServed && each.isConfirm !== 0
      })
      // For a card, being served must go with exactly one newly used visit of the same person. Two
      // visits used between two looks would therefore break the rule, even if one of them was
      // right.
      return {
        'Whoever is served has used one visit of his own': justServed.map(
          ({ id, uid, orderProductId }) =>
            isCard(orderProductId) &&
            !(justUsed.length === 1 && justUsed[0]!.uid === uid) &&
            `appointment ${id}`,
        ),
        'Nobody has come before his day, unless the store says so': all.map(
          (each) =>
            isCard(each.orderProductId) &&
            !each.isServed &&
            each.date > platform.today() &&
            standing(platform, each).isServed &&
            `appointment ${each.id}`,
        ),
        'Who was served has paid, and keeps what he has paid for': nowServed.map((each) => {
          const order = hers(world).find(({ id }) => id === each.orderId)
          // An appointment whose order cannot be found among the new ones counts as paid, so only
          // its being called off can be wrong.
          const isPaid = !order || [3, 4, 7].includes(stateOf(order, platform))
          return (!isPaid || standing(platform, each).isOff) && `appointment ${each.id}`
        }),
        'A service is booked once at a time': open.map(
          ({ id, orderProductId }, place) =>
            open.findIndex((each) => each.orderProductId === orderProductId) < place &&
            `appointment ${id}`,
        ),
        'An hour has the places that were released': platform.rows(roster).map((slot) => {
          // Places are judged only for hours in which this life holds one. With 3 released and 1
          // already taken, 2 more fit, and a third gives 3 + 1 > 3.
          const held = all.filter((each) => each.slotId === slot.id && holdsPlace(platform, each))
          return held.length > 0 && held.length + slot.taken > slot.released && `hour ${slot.id}`
        }),
      }
    }
  },
}
