/*
 * Checks that a cashier page takes no money once something has happened that rules the payment
 * out. Each case buys one kind of thing through `buys`, opens its payment, lets `since` change the
 * platform or the clock, and then sends the outside payment message with the id and key of that
 * payment. The answer must give the expected reason, and the payment must not become 'paid'.
 */
import { expect, test } from 'vitest'
import { relatives } from '@server/tables/account/relatives'
import { roster } from '@server/tables/clinic/roster'
import { contests, type KeptContest } from '@server/tables/course/contests'
import { memberships } from '@server/tables/member/memberships'
import { payments } from '@server/tables/order/payments'
import { ask } from './client'

const NOON = new Date(2026, 5, 15, 12).getTime()
const HOUR = 3_600_000

/** 林小满, with a clock that can be put forward. */
function start() {
  // The clock adds this variable whenever it is asked, so waits add up: after wait(1) it reads
  // 13:00.
  let later = 0
  const customer = ask(1001, { now: () => NOON + later })
  return { ...customer, wait: (hours: number) => void (later += hours * HOUR) }
}
type Customer = ReturnType<typeof start>

const buys = {
  level: async ({ post }: Customer) =>
    (await post<{ id: number }>('/api/levelStrategy/buyNowStrategy', { strategyId: 5102 })).id,
  course: ({ post }: Customer) => post<number>('/api/lesson/create', { id: 8402 }),
  async event({ post }: Customer) {
    const people = [{ name: '林小满', phone: '13800000001', sex: '2' }].map((answers) =>
      Object.entries(answers).map(([code, value]) => ({ code, title: code, value })),
    )
    // FAIR is declared further down, which works because this body runs only once the module is
    // loaded. The id of the price is 8106 * 10 = 81060.
    const asked = { matchId: FAIR, id: FAIR * 10, params: JSON.stringify(people) }
    const enlistId = await post('/api/v3/enlist/create', asked)
    return post<number>('/api/v3/enlist/launchCrowd', { enlistId })
  },
  async service({ platform, post }: Customer) {
    const wanted = { productId: 2111, skuId: 211100, quantity: 1, merchantId: 11 }
    const ids = await post('/api/purchase/direct/buy', wanted)
    // Dates are written year first, so comparing them as text finds a day after the 15th. Hours
    // with an expert are passed over.
    const slot = platform
      .rows(roster)
      .find((each) => !each.expertId && each.merchantId === 11 && each.date > '2026-06-15')!
    const [person] = platform.rows(relatives).filter(({ uid }) => uid === 1001)
    const { id: shiftId, date, merchantId } = slot
    const booked = { shiftId, date, merchantId, patientIds: [person!.id] }
    const buyer = { mode: 1, merchantId, userName: '林小满', phone: '13800000001' }
    const serviceAppointmentDTO = JSON.stringify(booked)
    return post<number>('/api/order/save', { ids, ...buyer, serviceAppointmentDTO })
  },
}

const FAIR = 8106
const isFair = ({ id }: KeptContest) => id === FAIR
const gold = { uid: 1001, cardNo: 'MV1', levelGrade: 2, expireTime: '2027-01-01 00:00:00' }

test.each<[keyof typeof buys, string, (customer: Customer) => unknown, string]>([
  [
    'level',
    'who has a higher one meanwhile',
    ({ platform }) => platform.rows(memberships).push(gold),
    '您不能开通低于现在等级会员',
  ],
  ['level', 'whose order is closed', ({ wait }) => wait(1), '订单已取消，请重新下单'],
  [
    'course',
    'who is a member meanwhile, and has it',
    ({ platform }) => platform.rows(memberships).push(gold),
    '您已拥有该课程',
  ],
  [
    'event',
    'who comes when it is over',
    ({ platform }) => (platform.rows(contests).find(isFair)!.enlistEndTime = platform.daysAgo(0)),
    '报名已截止',
  ],
  ['service', 'whose hour is over', ({ wait }) => wait(24 * 9), '订单已取消，请重新下单'],
  [
    'event',
    'who has closed his account',
    ({ send }) => send('/api/cancellation'),
    '订单已变动，请返回重新支付',
  ],
])(
  'an open cashier page for a %s takes no money of somebody %s',
  async (kind, _, since, reason) => {
    const customer = start()
    const { platform, post, send } = customer
    await post('/api/order/weixin/pay', { id: await buys[kind](customer), balance: 0 })
    // The row itself is held on to, so that its state can be read again after the attempt to pay.
    const payment = platform.rows(payments).at(-1)!
    // With an amount of 0 the case would prove nothing, as no money would be asked for.
    expect(payment.amount).toBeGreaterThan(0)
    await since(customer)
    const given = { package: `prepay_id=${payment.id}`, paySign: payment.key }
    expect((await send('/outside/messaging/pay', given)).msg).toBe(reason)
    expect(payment.state).not.toBe('paid')
  },
)
