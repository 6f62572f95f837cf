import type { User } from '@/records/user'
import { cents } from '@/rules/money'
import { brief } from '../../lines'
import { dateText, type Call, type Platform } from '../../platform'
import { refuse, table } from '../../table'
import { balanceOf, changeWallet } from '../loyalty/wallet'

/** The paths that start payments tell these apart; ids are unique within one. */
export type Door = 'order' | 'receipt' | 'recharge'

/** A kind of record that can be paid: how it is found, what is due, and what being paid does. */
export interface Payable<T> {
  find: (platform: Platform, id: number) => T | undefined
  /** Others learn nothing of the record. */
  mayPay: (record: T, user: User, platform: Platform) => boolean
  title: (record: T) => string
  /** In cents; nothing once it is paid. `asked` is what the app sent, a chosen instalment for one. */
  due: (record: T, asked: Record<string, any>, platform: Platform) => number
  /** Whether it was called off: nothing is due then, and yet it is not paid. */
  isOff?: (record: T, platform: Platform) => boolean
  /** Whether it still waits to be paid where nothing is due: points, a coupon or a balance cover it. */
  isOpen?: (record: T) => boolean
  /** Why nobody can pay it any more, though it was not called off: its hour is over, its buyer has it. */
  lapsed?: (record: T, platform: Platform) => string | undefined
  /** Why no payment can start at the moment; one that is on its way arrives all the same. */
  waitsFor?: (record: T, platform: Platform) => string | undefined
  /** The part of it that the record itself takes from the wallet; else what the app asks for counts. */
  wallet?: (record: T, platform: Platform) => number
  /** Runs once for each payment, when its money has arrived. */
  paid: (platform: Platform, record: T, payment: Payment) => void
}

/** Money on its way, or arrived. */
export interface Payment {
  id: number
  door: Door
  kind: string
  /** The id of what is paid. */
  target: number
  uid: number
  title: string
  /** To be paid online, in cents. */
  amount: number
  /** What the wallet gives, in cents; taken when the rest has arrived. */
  wallet: number
  /** What the app asked for when it started the payment. */
  asked: Record<string, any>
  state: 'open' | 'paid' | 'cancelled'
  /** Known to the one who was sent to pay. */
  key: string
  startTime: number
  /** The call that has started it. */
  callId?: string
  payTime?: string
}

export const payments = table<Payment>('payments', () => [], { stays: true })

interface Kind extends Payable<any> {
  door: Door
  kind: string
}
const OFF = '订单已取消，请重新下单'
const kinds = new Map<string, Kind>()

/** Lets records of a kind be paid through a door: `payable('order', 'course', { … })`. */
export function payable<T>(door: Door, kind: string, how: Payable<T>): void {
  kinds.set(`${door} ${kind}`, { ...how, door, kind })
}

function findBill({ platform, user }: Call, door: Door, id: number): { kind: Kind; record: any } {
  for (const kind of kinds.values()) {
    const record = kind.door === door && kind.find(platform, id)
    if (record && kind.mayPay(record, user, platform)) return { kind, record }
  }
  return refuse('订单不存在')
}

const ofTarget = ({ rows }: Pick<Call, 'rows'>, door: Door, id: number) =>
  rows(payments).filter((payment) => payment.door === door && payment.target === id)

export const openPayment = (call: Pick<Call, 'rows'>, door: Door, id: number) =>
  ofTarget(call, door, id).find(({ state }) => state === 'open')

/**
 * Starts to pay a record. What is left after the wallet is to be paid online; when nothing is left,
 * the payment is booked at once. Asking again goes on with the same payment.
 */
export function startPayment(call: Call, door: Door, id: number, wallet = 0): Payment | undefined {
  const { kind, record } = findBill(call, door, id)
  const asked = brief(call.data)
  if (kind.isOff?.(record, call.platform)) refuse(OFF)
  const due = kind.due(record, asked, call.platform)
  if (due <= 0 && !kind.isOpen?.(record)) return undefined
  const reason = kind.lapsed?.(record, call.platform) ?? kind.waitsFor?.(record, call.platform)
  if (reason) refuse(reason)
  if (kind.wallet) wallet = kind.wallet(record, call.platform)
  if (wallet > due || wallet > cents(balanceOf(call, call.user.id))) refuse('钱包余额不足')

  const open = openPayment(call, door, id)
  const amount = due - wallet
  if (open?.uid === call.user.id && open.amount === amount && open.wallet === wallet) {
    return Object.assign(open, { asked, startTime: call.now, callId: call.callId })
  }
  cancel(open)
  const payment: Payment = {
    id: call.newId(),
    door,
    kind: kind.kind,
    target: id,
    uid: call.user.id,
    title: kind.title(record),
    amount,
    wallet,
    asked,
    state: 'open',
    key: crypto.randomUUID(),
    startTime: call.now,
    callId: call.callId,
  }
  call.rows(payments).push(payment)
  if (amount === 0) book(call.platform, payment)
  return payment
}

/**
 * The money has arrived: the record and the wallet hear of it once, however often this is called. What
 * can't be paid any more takes none.
 */
export function book(platform: Platform, payment: Payment): void {
  const { door, kind, target, asked, uid, wallet, amount } = payment
  if (payment.state === 'paid') return
  const how = kinds.get(`${door} ${kind}`)
  const record = how?.find(platform, target)
  const reason = record && (how!.isOff?.(record, platform) ? OFF : how!.lapsed?.(record, platform))
  if (reason) refuse(reason)
  const isDue = !!record && how!.due(record, asked, platform) === amount + wallet
  const hasWallet = !wallet || cents(balanceOf(platform, uid)) >= wallet
  if (payment.state !== 'open' || !isDue || !hasWallet) refuse('订单已变动，请返回重新支付')
  payment.state = 'paid'
  payment.payTime = dateText(platform.now())
  if (wallet)
    changeWallet(platform, uid, -wallet, { logType: 3, note: '支付订单', orderId: target })
  how!.paid(platform, record, payment)
}

/** Somebody pays online, if nothing has come in between since he was sent to do so. */
export function pay(platform: Platform, payment: Payment): void {
  const how = kinds.get(`${payment.door} ${payment.kind}`)
  const record = how?.find(platform, payment.target)
  const reason = record && payment.state === 'open' && how!.waitsFor?.(record, platform)
  if (reason) refuse(reason)
  book(platform, payment)
}

/** Nobody pays this any more; what has arrived stays. */
export function cancel(payment?: Payment): void {
  if (payment?.state === 'open') payment.state = 'cancelled'
}

export function cancelPayments(call: Call, door: Door, id: number): void {
  findBill(call, door, id)
  cancel(openPayment(call, door, id))
}

/** Whether the latest payment of a record has arrived, or nothing is due any more. */
export function isPaid(call: Call, door: Door, id: number): boolean {
  const { kind, record } = findBill(call, door, id)
  const latest = ofTarget(call, door, id).at(-1)
  if (kind.isOff?.(record, call.platform)) return false
  if (latest?.state === 'paid') return true
  return !kind.isOpen?.(record) && kind.due(record, latest?.asked ?? {}, call.platform) <= 0
}
