import { showLoading, showModal, showToast } from '@/kit/dialogs'
import { checkBeforeOrder, requestPayment } from '@/kit/messaging'
import { navigateTo, redirectTo, topPage } from '@/kit/pages'
import { pause } from '@/kit/pause'
import type { Loose } from '@/records/loose'
import { isOn, same } from '@/rules/loose'
import { isFinal, type Failure } from './reply'
import { postRequest, type Data, report } from './road'
import { getStorage } from './storage'

/** How a payment has ended, as far as the app knows. */
export type PaymentEnd =
  | 'paid'
  /** The money was given, but the server had not heard of it when the app stopped asking. */
  | 'unconfirmed'
  /** The cashier page is open: whoever is shown again asks the server. */
  | 'cashier'
  | 'unpaid'
  /** The answer was lost: nobody knows whether it has begun. */
  | 'lost'
  /** It was called off or isn't there: nobody can pay it any more. */
  | 'gone'

/** How the server wants a payment to be made. */
interface PayReply {
  /** 2 or 3: wallet, points or a coupon have covered everything. */
  type?: Loose
  /** 8: on the cashier page at `payUrl`. */
  channel?: Loose
  payUrl?: string
  /** 115: the order is being paid already. */
  code?: Loose
  timeStamp?: string
  nonceStr?: string
  packages?: string
  signType?: string
  sign?: string
}

interface Poll {
  path: string
  data: Data
  every: number
  answers: number
  /** Covers the page meanwhile. */
  text?: string
}

const AT_ONCE = { every: 200, answers: 5, text: '加载中' }
const SOON = { every: 500, answers: 6 }
const PATIENTLY = { every: 1000, answers: 6, text: '支付校验中' }

/**
 * Asks every so often whether a payment has arrived, without waiting for the former answer. It ends
 * with the first yes, with the last planned answer, and at the latest after twice the planned time:
 * failed checks count for nothing, but nobody waits for ever.
 */
export function pollPayment({ path, data, every, answers, text }: Poll): Promise<boolean> {
  const page = topPage()
  return new Promise((resolve) => {
    let answered = 0
    let hide: (() => void) | undefined
    // Whoever goes on to another page meanwhile can use it.
    const cover = () => {
      hide?.()
      if (text) hide = showLoading(text, true, page)
    }
    cover()
    const timer = setInterval(async () => {
      cover()
      const reply = await report<{ isSuccess?: boolean }>(path, data)
      // The sign-in has lapsed: its page must not lie under the cover.
      if (!reply.ok) return reply.why === 'signedOut' ? end(false) : undefined
      answered++
      if (isOn(reply.data?.isSuccess)) end(true)
      else if (answered >= answers) end(false)
    }, every)
    const limit = setTimeout(() => end(false), 2 * every * answers)

    function end(isSuccess: boolean): void {
      clearInterval(timer)
      clearTimeout(limit)
      hide?.()
      resolve(isSuccess)
    }
  })
}

const confirmed = async (poll: Poll): Promise<PaymentEnd> =>
  (await pollPayment(poll)) ? 'paid' : 'unconfirmed'

const isCovered = ({ type }: PayReply) => same(type, 2) || same(type, 3)

function whyNotBegun(reply: Failure): PaymentEnd {
  if (reply.why === 'lost') return 'lost'
  return isFinal(reply) ? 'gone' : 'unpaid'
}

async function payByPhone(reply: PayReply): Promise<boolean> {
  const { timeStamp = '', nonceStr = '', packages = '', signType = '', sign = '' } = reply
  const answer = await requestPayment({
    timeStamp,
    nonceStr,
    package: packages,
    signType,
    paySign: sign,
  })
  return answer.ok
}

interface Payment {
  path: string
  data: Data
  /** Asked when nothing was left to pay. */
  covered: Poll
  /** Asked after the phone has paid. */
  paid: Poll
  /** Told when the phone has not paid. */
  failure?: string
  /** Tells why the server has begun no payment; a toast unless told otherwise. */
  tell?: (why: Failure) => void
}

/** Starts a payment, lets the phone pay what is left, and waits for the server's word. */
export async function pay(payment: Payment): Promise<PaymentEnd> {
  const { path, data, tell } = payment
  const reply = await postRequest<PayReply>(path, data, true, topPage(), tell)
  if (!reply.ok) return whyNotBegun(reply)
  if (!reply.data) return 'unpaid'
  if (isCovered(reply.data)) return confirmed(payment.covered)
  if (await payByPhone(reply.data)) return confirmed(payment.paid)
  showToast(payment.failure)
  return 'unpaid'
}

/** The region that the user last picked on a map, if any. */
function region(): Data {
  const { province, city } = getStorage<{ province?: string; city?: string }>('loctionAddressMap')
  return { province, city }
}

interface OrderPayment {
  /** What the wallet gives. */
  balance?: Loose
  /** 1: the whole amount at once, no instalment. */
  isFullPayment?: Loose
  /** The chosen instalment. */
  batchPay?: unknown
  tell?: Payment['tell']
}

/** Pays an order: with what it already uses, or on the cashier page. */
export async function payOrder(
  id: Loose,
  { balance, isFullPayment, batchPay, tell }: OrderPayment = {},
): Promise<PaymentEnd> {
  const page = topPage()
  const data: Data = {
    id,
    ...region(),
    balance: Number(balance) ? balance : '0.00',
    isFullPayment: isFullPayment || undefined,
    // The text "1" pays the whole amount as well, and still names the instalment.
    batchPayStr: batchPay && isFullPayment !== 1 ? JSON.stringify(batchPay) : undefined,
  }
  if (getStorage('isVideoScene')) {
    const check = await checkBeforeOrder()
    if (!check.ok) return 'unpaid'
    data.sceneCheckStr = JSON.stringify(check.data)
  }
  const reply = await postRequest<PayReply>('/api/order/weixin/pay', data, true, page, tell)
  if (!reply.ok) return whyNotBegun(reply)
  if (!reply.data) return 'unpaid'
  const { channel, payUrl } = reply.data
  // Whoever has gone on to another page meanwhile is not called back to the cashier.
  if (same(channel, 8) && payUrl && page?.isTop) {
    navigateTo('/pages/web-view/web-view', { url: payUrl })
    return 'cashier'
  }
  return isCovered(reply.data) ? 'paid' : 'unpaid'
}

/**
 * Whether something is paid, as far as the server can be reached. Money that is under way is given its
 * time.
 */
export type PaidCheck = (id: Loose, isUnderWay?: boolean) => Promise<boolean | undefined>

const checkAt =
  (path: string, field: string, poll: Partial<Poll> = {}): PaidCheck =>
  async (id, isUnderWay) => {
    const data = { [field]: id }
    if (isUnderWay && (await pollPayment({ path, data, ...PATIENTLY, ...poll }))) return true
    const reply = await report<{ isSuccess?: boolean } | null>(path, data)
    return reply.ok ? isOn(reply.data?.isSuccess) : undefined
  }

export const hasPaid = {
  order: checkAt('/api/order/check', 'id'),
  receipt: checkAt('/api/receipt/check', 'receiptId'),
  recharge: checkAt('/api/rrLogs/check', 'logsId', { every: 300, answers: 5, text: '载入中...' }),
  /** Of an order that was made outside the app. */
  outside: checkAt('/api/order/v2/check', 'id'),
}

/** Whether an order is paid by now; asked when its page is shown again after the cashier page. */
export const checkPaySuccess = (id: Loose): Promise<boolean> =>
  pollPayment({ path: '/api/order/check', data: { id }, ...PATIENTLY })

const pageAfterGivingUp = {
  registered: (id: Loose) => `/outpatient/detail/index?id=${id}`,
  course: () => undefined,
  match: () => '/match/activitys/activity',
}

/** Pays a registration at the clinic, a course or a contest by phone. */
export async function payOrders(
  id: Loose,
  source: keyof typeof pageAfterGivingUp = 'match',
): Promise<PaymentEnd> {
  const page = topPage()
  const reply = await postRequest<PayReply>('/api/order/weixin/pay', { id }, true)
  if (!reply.ok) return whyNotBegun(reply)
  if (!reply.data) return 'unpaid'
  if (same(reply.data.code, 115)) return tellBusy()
  if (isCovered(reply.data))
    return confirmed({ path: '/api/order/check', data: { id }, ...AT_ONCE })
  if (await payByPhone(reply.data)) return (await checkPaySuccess(id)) ? 'paid' : 'unconfirmed'

  const cancelled = await postRequest('/api/order/cancelPay', { id })
  const next = pageAfterGivingUp[source](id)
  if (cancelled.ok && next && page?.isTop) redirectTo(next)
  return 'unpaid'
}

async function tellBusy(): Promise<PaymentEnd> {
  const hide = showLoading('加载中')
  await pause(3000)
  hide()
  await showModal({
    title: '提示',
    content: '当前订单正在支付或30秒后重试',
    confirmText: '我知道了',
    showCancel: false,
  })
  return 'unpaid'
}

/** Pays what a store collects by its printed code. */
export function receipt(receiptId: Loose): Promise<PaymentEnd> {
  const check = { path: '/api/receipt/check', data: { receiptId } }
  return pay({
    path: '/api/receipt/weixin/pay',
    data: { id: receiptId },
    covered: { ...check, ...AT_ONCE },
    paid: { ...check, ...SOON },
  })
}

/** Pays on the app's own pay page: an order, or with status 4 a recharge of the wallet. */
export function payAppOrder(
  id: Loose,
  openId: string,
  status?: Loose,
  tell?: Payment['tell'],
): Promise<PaymentEnd> {
  const isRecharge = same(status, 4)
  const check = isRecharge
    ? { path: '/api/rrLogs/check', data: { logsId: id } }
    : { path: '/api/order/v2/check', data: { id } }
  return pay({
    path: isRecharge ? '/api/members/v2/weixin/pay' : '/api/order/v2/weixin/pay',
    data: { id, openId, ...region(), ...(isRecharge && { status: 4 }) },
    covered: { ...check, ...AT_ONCE },
    paid: { ...check, ...SOON, text: '加载中' },
    failure: '支付失败',
    tell,
  })
}
