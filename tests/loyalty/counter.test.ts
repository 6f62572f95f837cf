/*
 * Drives the payment page and the member card page by taps and typed amounts, then checks the
 * server's bills, collections and level orders. How a payment ends is set beforehand by
 * expectOutcome or played on the cashier page by leaveCashier. The clock is mocked where taps on
 * the same button have to count separately, and faults on the check request stand for a payment
 * whose result is not known. Rows hold cents, so 25.00 on the page is 25_00 in a bill.
 */
import { expect, test, vi } from 'vitest'
import { collections } from '@server/tables/loyalty/collections'
import { counterBills } from '@server/tables/loyalty/counter'
import { levelOrders } from '@server/tables/member/strategies'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, topPage } from '@/kit/pages'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  tap,
  toast,
  type,
} from '../support/app'
import { leaveCashier } from '../support/cashier'

const amount = () => screen().getByLabelText<HTMLInputElement>('付款金额')

test('a prepared code fixes amount and payee; given up on the cashier page it is paid later, once', async () => {
  // The scene is an encoded id=71. Amount and payee come with that code, hence the disabled field.
  const platform = await openApp({ route: '/topic/payment/payment?scene=id%3D71', user: 1001 })
  await sees('付款给：Morvane云平台青屿茶事·西溪店/周启明')
  expect(amount().value).toBe('25.00')
  expect(amount().disabled).toBe(true)
  // A bare click with a tap right behind it makes two hasty taps on the same button.
  screen().getByText('马上付款').click()
  await tap('马上付款')
  await leaveCashier(platform, 'leave')
  expect(route()).toBe('topic/payment/payment')
  // Moves the clock 5 seconds ahead for one reading, so that this tap is not dismissed as a hasty
  // repeat of the earlier ones.
  vi.spyOn(performance, 'now').mockReturnValueOnce(performance.now() + 5000)
  await tap('马上付款')
  await leaveCashier(platform, 'pay')
  await vi.waitFor(() => expect(route()).toBe('payment/success/success'))
  // Three taps and two visits to the cashier page leave one bill, as the one given up the first
  // time is taken up again.
  expect(platform.rows(counterBills)).toHaveLength(1)
  expect(platform.rows(collections).at(-1)).toMatchObject({
    payer: 1001,
    payee: 1002,
    amount: 25_00,
  })
  await tap('买单记录')
  await sees('25.00')
})

test('a typed amount is checked by the server; the same one is one payment, another one a new one', async () => {
  const platform = await openApp({
    route: '/topic/payment/payment?merchantId=12&uid=1002',
    user: 1003,
  })
  await sees('青屿茶事·西溪店/周启明')
  expect(topPage()!.window.title).toBe('Morvane云平台收银台')
  const now = performance.now()
  const clock = vi.spyOn(performance, 'now')
  const pay = async (money: string, turn: number) => {
    // Turns lie 3.1 seconds apart, so that every tap counts.
    clock.mockReturnValue(now + turn * 3100)
    await type('付款金额', money)
    await tap('马上付款')
  }
  // Three decimals are finer than a cent, so no bill comes of this amount: the first one below is
  // that of 12.
  await pay('1.005', 1)
  expect(toast()).toBe('请输入正确的付款金额')
  expectOutcome('payment', 'refused')
  // The refused payment leaves its bill open. The second 12 finds that bill again, while 12.5
  // needs one of its own, which makes 12_00 and 12_50.
  await pay('12', 2)
  await pay('12', 3)
  await pay('12.5', 4)
  expect(platform.rows(counterBills).map((bill) => bill.amount)).toEqual([12_00, 12_50])
  expectOutcome('payment', 'accepted')
  await pay('12.5', 5)
  clock.mockRestore()
  await sees('支付成功')
  expect(platform.rows(collections).at(-1)).toMatchObject({ payer: 1003, storeId: 12 })
})

test('a payment that is not confirmed is asked about, and goes only once it is known to be unpaid', async () => {
  const check = '/api/receipt/check'
  const platform = await openApp({ route: '/topic/payment/payment?merchantId=12', user: 1003 })
  const clock = vi.spyOn(performance, 'now')
  const wait = (turn: number) => clock.mockReturnValue(turn * 100_000)
  expectOutcome('payment', 'accepted')
  wait(1)
  // The payment itself goes through, but the check keeps saying that it did not. Without times the
  // fault lasts until the list of faults is emptied below.
  fault(platform, { path: check, kind: 'answer', data: { isSuccess: false } })
  await type('付款金额', '12')
  await tap('马上付款')
  await sees('付款结果确认中，请勿重复付款')
  platform.faults.length = 0

  // A check that fails tells nothing about the first payment, so the tap with 12.5 typed in may
  // only ask again and must not make a second bill. The following check gets through and reports
  // the 12.
  fault(platform, { path: check, kind: 'fail', times: 1 })
  wait(2)
  await type('付款金额', '12.5')
  await tap('查询付款结果')
  expect(platform.rows(counterBills).map(({ amount }) => amount)).toEqual([12_00])
  wait(3)
  await tap('查询付款结果')
  await vi.waitFor(() => expect(dialog()?.content).toMatch('￥12已成功'))
  await answer('confirm')
  expect(amount().value).toBe('')
  expect(platform.rows(counterBills).map(({ amount }) => amount)).toEqual([12_00])
})

test('whoever scans the code again, since no answer came, learns that he has paid', async () => {
  const code = { route: '/topic/payment/payment?merchantId=12', user: 1003 }
  const platform = await openApp(code)
  expectOutcome('payment', 'accepted')
  const path = '/api/receipt/check'
  fault(platform, { path, kind: 'answer', data: { isSuccess: false } })
  await type('付款金额', '25')
  await tap('马上付款')
  await sees('付款结果确认中，请勿重复付款')
  platform.faults.length = 0
  // Opening the page anew on the same platform must not lose the open question: while the check
  // fails, the notice and the 25 are still there.
  fault(platform, { path, kind: 'fail' })
  await openApp({ ...code, platform })
  await sees('付款结果确认中，请勿重复付款')
  expect(amount().value).toBe('25')

  platform.faults.length = 0
  // This time the check gets through. Opening the page is enough to ask, without a tap, and the
  // field is emptied because that amount has been paid.
  await openApp({ ...code, platform })
  await vi.waitFor(() => expect(dialog()?.content).toMatch('￥25已成功'))
  await answer('confirm')
  expect(amount().value).toBe('')
  expect(platform.rows(counterBills).map(({ amount }) => amount)).toEqual([25_00])
})

test('a link without a payee collects for the tenant; one with a stranger at the store collects nothing', async () => {
  // The store arrives as the text 'null', which has to count as no store: no merchant is asked
  // for, and the bill gets payee 0.
  const platform = await openApp({ route: '/topic/payment/payment?merchantId=null', user: 1001 })
  await sees('付款给：Morvane云平台')
  expect(platform.calls.some(({ path }) => path === '/api/merchant/getMerchant')).toBe(false)
  await type('付款金额', '5')
  expectOutcome('payment', 'refused')
  await tap('马上付款')
  expect(platform.rows(counterBills).at(-1)).toMatchObject({ payee: 0, amount: 5_00 })
  // User 1002 can collect at store 12, as the tests above show, but not at store 13.
  await openApp({ route: '/topic/payment/payment?merchantId=13&uid=1002', user: 1001, platform })
  await type('付款金额', '5')
  await tap('马上付款')
  expect(toast()).toBe('收款人不存在')
})

test('the member card is claimed where it is free, and stays claimed', async () => {
  const platform = await openApp({ route: '/topic/card/index', user: 1001 })
  await sees('有效期 7天')
  await tap('免费领取会员卡')
  await answer('confirm')
  await sees('会员卡已领取')
  // A free card goes through a level order as well, so one row is expected though nothing was
  // paid.
  expect(platform.rows(levelOrders)).toHaveLength(1)
})

test('a level with a price is bought once, and not by whoever holds a higher one', async () => {
  const { createPlatform } = await import('@server/index')
  const { strategies } = await import('@server/tables/member/strategies')
  const platform = createPlatform()
  // The first strategy is the free one. With it gone, the card page offers the one for 99.00
  // instead.
  platform.rows(strategies).shift()
  await openApp({ route: '/topic/card/index', user: 1003, platform })
  await tap('支付99.00元领取会员')
  expect(toast()).toBe('您不能开通低于现在等级会员')
  await openApp({ route: '/topic/card/index', user: 1001, platform })
  await tap('支付99.00元领取会员')
  await leaveCashier(platform, 'pay')
  await vi.waitFor(() => expect(route()).toBe('product/pay/pay'))
  vi.useFakeTimers()
  navigateBack()
  // Two seconds pass in fake time, so that whatever the card page puts off on return has run. The
  // real timers are back before the next wait.
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
  await sees('会员卡已领取')
  expect(seen()).not.toContain('支付99')
})
