/*
 * Checks the payment functions of the app together with the server they call, from the start of a
 * payment to the row it leaves behind. What is paid is a simple bill that counts its payments, so
 * paying twice shows at once. The functions answer with a word such as paid, unpaid, cashier or
 * gone, which is compared with the page shown, the calls sent and the wallet. The last cases run
 * on fake timers and measure how long the app waits for the money.
 */
import { describe, expect, test, vi } from 'vitest'
import type { Platform } from '@server/platform'
import { table } from '@server/table'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { payable, payments } from '@server/tables/order/payments'
import { dialogs } from '@/kit/dialogs'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import { cents } from '@/rules/money'
import {
  checkPaySuccess,
  payAppOrder,
  payOrder,
  payOrders,
  receipt,
  setStorage,
} from '@/utils/request'
import { balancePay, balanceLogs, remainder } from '@/utils/route'
import { answer, consent, dialog, fault, openApp, route, settled, toast } from '../support/app'

/** Something to pay: 30 yuan, of the user 1001. */
const bills = table('bills', () => [{ id: 7, uid: 1001, due: 30_00, timesPaid: 0 }], {
  stays: true,
})
// Both doors lead to the same bill, so a payment through either raises the same `timesPaid`.
// `paid` sets `due` to 0, which is why a later start answers "paid" without charging again.
for (const door of ['order', 'receipt'] as const) {
  payable(door, 'bill', {
    find: ({ rows }, id) => rows(bills).find((bill) => bill.id === id),
    mayPay: ({ uid }, user) => uid === user.id,
    title: () => '春茶礼盒',
    due: ({ due }) => due,
    paid: (_platform, bill) => {
      bill.due = 0
      bill.timesPaid++
    },
  })
}

const sent = (platform: Platform, path: string) =>
  platform.calls.filter((call) => call.path === path).map(({ data }) => data)

/** Presses a button of the cashier page that the app has opened. */
async function atCashier(platform: Platform, step: 'pay' | 'leave') {
  // The address carries the payment and its key in the query. A press of the button sends them in
  // the body instead, together with the step.
  const address = new URL(topPage()!.query.url!)
  const body = new URLSearchParams([...address.searchParams, ['step', step]])
  const page = await platform.fetch(
    new Request(address.origin + address.pathname, { method: 'POST', body }),
  )
  return page.text()
}

describe('an order', () => {
  test('is paid on the cashier page, once, however often it is started', async () => {
    const platform = await openApp({ user: 1001 })
    expect(await payOrder(7)).toBe('cashier')
    expect(route()).toBe('pages/web-view/web-view')
    const first = topPage()!.query.url
    expect(first).toMatch(/\/outside\/cashier\?payment=\d+&key=[\w-]+$/)
    navigateBack()
    expect(await payOrder(7)).toBe('cashier')
    // Starting again before paying leads to the same payment, not to a second one beside it.
    expect(topPage()!.query.url).toBe(first)

    expect(await atCashier(platform, 'pay')).toContain('支付成功')
    // The second press gets the same page, but the bill is booked once.
    expect(await atCashier(platform, 'pay')).toContain('支付成功')
    expect(platform.rows(bills)[0]).toMatchObject({ due: 0, timesPaid: 1 })
    expect(await checkPaySuccess(7)).toBe(true)
    expect(await payOrder(7)).toBe('paid')
  })

  test('takes its share from the wallet only when the rest has arrived', async () => {
    const platform = await openApp({ user: 1001 })
    // More than the wallet holds is refused before a payment is made; the rows below show just the
    // two later ones.
    expect(await payOrder(7, { balance: '1000' })).toBe('unpaid')
    expect(toast()).toBe('钱包余额不足')
    const before = cents(balanceOf(platform, 1001))
    await payOrder(7, { balance: '12.50' })
    expect(await atCashier(platform, 'leave')).toContain('已放弃支付')
    expect(cents(balanceOf(platform, 1001))).toBe(before)

    await payOrder(7, { balance: '12.50' })
    await atCashier(platform, 'pay')
    // Of 30.00 the wallet gives 12.50, so the cashier asks for 17.50. The share leaves the wallet
    // only with the second payment, as the first was given up.
    expect(platform.rows(payments).map(({ state, amount }) => [state, amount])).toEqual([
      ['cancelled', 17_50],
      ['paid', 17_50],
    ])
    expect(cents(balanceOf(platform, 1001))).toBe(before - 12_50)
  })

  test('that the wallet covers needs no cashier', async () => {
    const platform = await openApp({ user: 1001 })
    expect(await payOrder(7, { balance: 30 })).toBe('paid')
    expect(platform.rows(bills)[0]!.timesPaid).toBe(1)
  })

  test('is paid with what the caller and the app know', async () => {
    const platform = await openApp({ user: 1001 })
    setStorage('loctionAddressMap', { province: '浙江省', city: '杭州市' })
    const batchPay = { id: 3 }
    await payOrder(7, { balance: 0, batchPay })
    // Paying in full overrides the instalment: `batchPay` is passed, but no `batchPayStr` is sent.
    await payOrder(7, { isFullPayment: 1, batchPay })
    // With `isVideoScene` set, a failed check stops the start early, so the list below holds two
    // calls and not three. It also shows that the id goes out as text and a missing balance as
    // '0.00'.
    expectOutcome('orderCheck', 'failed')
    setStorage('isVideoScene', true)
    expect(await payOrder(7)).toBe('unpaid')
    const common = { id: '7', province: '浙江省', city: '杭州市', balance: '0.00' }
    expect(sent(platform, '/api/order/weixin/pay')).toEqual([
      { ...common, batchPayStr: '{"id":3}' },
      { ...common, isFullPayment: '1' },
    ])
  })

  // `mayPay` is false for this user, and the answer is the one for an order that does not exist.
  test('of somebody else is not there', async () => {
    await openApp({ user: 1003 })
    expect(await payOrder(7)).toBe('gone')
    expect(toast()).toBe('订单不存在')
  })
})

describe('by phone', () => {
  test('a person sees what he pays, and the server hears of it', async () => {
    const platform = await openApp({ user: 1001 })
    // Not awaited yet, because it ends only after the sheet has been answered below.
    const paying = payOrders(7)
    await vi.waitFor(() =>
      expect(document.querySelector('.messaging-sheet')?.textContent).toMatch(/春茶礼盒.*30\.00/),
    )
    await consent('确认支付')
    expect(await paying).toBe('paid')
    expect(platform.rows(bills)[0]!.timesPaid).toBe(1)
  })

  test('who gives up lands on his list, but is not called away from another page', async () => {
    const platform = await openApp({ route: '/mine/address/address', user: 1001 })
    expectOutcome('payment', 'refused')
    expect(await payOrders(7, 'course')).toBe('unpaid')
    expect(route()).toBe('mine/address/address')
    expect(platform.rows(payments)[0]!.state).toBe('cancelled')

    // The slow cancellation leaves time to open another page before the app would lead to the
    // list. It must then stay where the person went.
    fault(platform, { path: '/api/order/cancelPay', kind: 'slow', ms: 30, times: 1 })
    const left = payOrders(7)
    // The second call is that of this payment; the first came from the one above.
    await vi.waitFor(() => expect(sent(platform, '/api/order/weixin/pay')).toHaveLength(2))
    navigateTo('/mine/addAddress/addAddress')
    await left
    expect(route()).toBe('mine/addAddress/addAddress')

    await payOrders(7, 'registered')
    expect([route(), topPage()!.query.id]).toEqual(['outpatient/detail/index', '7'])
  })

  test('an order that is being paid already is left alone', async () => {
    await openApp({ user: 1001 })
    // This payment is left open on purpose, with its sheet unanswered, so the next one finds the
    // order busy.
    void payOrders(7)
    await settled()
    // The timers are faked only once the first payment is under way, and made real again before
    // the dialog is answered.
    vi.useFakeTimers()
    const second = payOrders(7)
    await vi.advanceTimersByTimeAsync(3000)
    expect(dialog()?.content).toBe('当前订单正在支付或30秒后重试')
    vi.useRealTimers()
    await answer('confirm')
    expect(await second).toBe('unpaid')
  })

  test('receipts and app orders are paid the same way', async () => {
    const platform = await openApp({ user: 1001 })
    expectOutcome('payment', 'refused')
    expect(await payAppOrder(7, 'open-id')).toBe('unpaid')
    expect(toast()).toBe('支付失败')
    expectOutcome('payment', 'accepted')
    expect(await receipt(7)).toBe('paid')
    // The receipt has settled the shared bill already, so this ends as paid without a second
    // booking.
    expect(await payAppOrder(7, 'open-id')).toBe('paid')
    expect(platform.rows(bills)[0]!.timesPaid).toBe(1)
  })

  test('a recharge fills the wallet, with what comes on top', async () => {
    const platform = await openApp({ user: 1001 })
    const before = cents(balanceOf(platform, 1001))
    const recharge = await remainder<number>({ rulesId: 32 })
    expectOutcome('payment', 'accepted')
    expect(await balancePay(recharge.ok ? recharge.data : 0, '4')).toBe('paid')
    // 300.00 paid and 15.00 on top make 315.00, in cents 31500.
    expect(cents(balanceOf(platform, 1001))).toBe(before + 315_00)
    const rows = await balanceLogs<object[]>({ logType: -1, page: 1, limit: 10 })
    expect(rows.ok && rows.data[0]).toMatchObject({
      logType: 5,
      actuallyMenoy: '300.00',
      giveMenoy: '15.00',
    })
  })
})

describe('waiting for the money', () => {
  // A check that fails is made up for by another: two failures turn 6 checks into 8. If every one
  // fails, a limit ends the waiting after 12 seconds and 11 checks.
  test.each([
    { what: 'the planned answers say no', times: 0, seconds: 6, checks: 6 },
    { what: 'two checks fail', times: 2, seconds: 8, checks: 8 },
    { what: 'every check fails', times: 99, seconds: 12, checks: 11 },
  ])('ends when $what', async ({ times, seconds, checks }) => {
    const platform = await openApp({ user: 1001 })
    if (times) fault(platform, { path: '/api/order/check', kind: 'fail', times })
    vi.useFakeTimers()
    const ended = vi.fn<(isSuccess: boolean) => void>()
    void checkPaySuccess(7).then(ended)
    // Stops a tenth of a second before the expected end and then steps a tenth past it, so ending
    // too early fails as well as ending too late.
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 100)
    expect(ended).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(200)
    expect(ended).toHaveBeenCalledExactlyOnceWith(false)
    const failed = Math.min(times, checks)
    // Failed requests are not recorded among the calls: 8 checks with 2 failures leave 6, and 11
    // with 11 leave none.
    expect(sent(platform, '/api/order/check')).toHaveLength(checks - failed)
  })

  test('covers the page that waits, and no other', async () => {
    await openApp({ user: 1001 })
    navigateTo('/mine/about/about')
    await settled()
    vi.useFakeTimers()
    void checkPaySuccess(7)
    await vi.advanceTimersByTimeAsync(1100)
    expect(dialogs.notice?.text).toBe('支付校验中')
    // The wait goes on, but its notice belongs to the page that was left and must not cover the
    // one below.
    navigateBack()
    await vi.advanceTimersByTimeAsync(2000)
    expect(dialogs.notice).toBeUndefined()
  })
})
