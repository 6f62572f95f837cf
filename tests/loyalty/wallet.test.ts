/*
 * Follows money into the wallet and out of it: recharges, cards, the pay code and the records of
 * money received. The tests act on the screens and compare balances and rows on the platform,
 * calling the server's own functions where something happens outside the app, such as a payment
 * arriving or a cashier taking a code. Amounts in the tables are in hundredths, whereas balances
 * and screens use whole units, so many checks convert between the two.
 */
import { describe, expect, test, vi } from 'vitest'
import { collections } from '@server/tables/loyalty/collections'
import { payCodes, takeByCode } from '@server/tables/loyalty/payCodes'
import { rechargeCards } from '@server/tables/loyalty/rechargeCards'
import { balanceOf, rechargeRules, recharges } from '@server/tables/loyalty/wallet'
import { pay, payments } from '@server/tables/order/payments'
import { dialogs } from '@/kit/dialogs'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo } from '@/kit/pages'
import { screenBrightness, setScreenBrightness } from '@/kit/screenLight'
import {
  consent,
  fault,
  loadAnew,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  tapTwice,
  toast,
  type,
} from '../support/app'
import { keys } from '../support/keyboard'

describe('the wallet', () => {
  test('an offer is paid with its gift; a typed amount is no offer any more', async () => {
    const platform = await openApp({ route: '/wallet/index/index', user: 1001 })
    const before = Number(balanceOf(platform, 1001))
    await tap('充300元')
    await tap(/^充值金额/)
    await keys('充值')
    await consent('确认支付')
    // The offer adds its gift to what is paid: 300 and 15 make 315. The recharge row holds the
    // same sums in hundredths, as 300_00 and 15_00.
    await sees(String(before + 315))
    expect(platform.rows(recharges)).toMatchObject([{ amount: 300_00, gift: 15_00, isPaid: true }])

    await tap(/^充值金额/)
    await keys('5', '.', '2', '7', '9')
    await keys('充值')
    await consent('确认支付')
    // The notice has to be gone before the row is read, since the recharge may still be under way
    // while it shows. Confirming can take longer than the default wait, hence the 5000
    // milliseconds.
    await vi.waitFor(() => expect(dialogs.notice).toBeUndefined(), 5000)
    expect(platform.rows(recharges).at(-1)).toMatchObject({ gift: 0, isPaid: true })
  })

  test('what was paid while the phone loaded the app anew is told, and not asked for again', async () => {
    const platform = await openApp({ route: '/wallet/index/index', user: 1001 })
    await tap('充300元')
    await keys('充值')
    // The payment row must exist before the app is loaded anew, because it is the row that gets
    // paid behind the app's back.
    await vi.waitFor(() => expect(platform.rows(payments)).toHaveLength(1))
    await loadAnew()
    pay(platform, platform.rows(payments)[0]!)
    await keys('充值')
    await vi.waitFor(() => expect(toast()).toBe('充值成功'), 2000)
    // User 1001 starts with 128.50, so 300 paid and a gift of 15 make 443.50. The single recharge
    // row below shows that the second press started nothing new.
    await sees('443.50')
    expect(platform.rows(recharges)).toHaveLength(1)
  })

  test('no amount, too much, a refusal and a payment given up change nothing', async () => {
    const platform = await openApp({ route: '/wallet/index/index', user: 1001 })
    await keys('充值')
    expect(toast()).toBe('请输入充值金额')
    await keys('0')
    await keys('充值')
    expect(toast()).toBe('输入的充值金额需大于0')
    // One more than the limit of 300000. The page already shows the former rule, so it is left and
    // returned to before the changed offer can be tapped.
    platform.rows(rechargeRules)[0]!.rechargeAmount = 300_001
    navigateTo('/wallet/detailed/detailed')
    await sees('余额：')
    navigateBack()
    await tap('充300001元')
    await tap('立即充值')
    expect(toast()).toBe('输入的充值金额需小于30万元')
    expect(platform.rows(recharges)).toEqual([])

    const before = balanceOf(platform, 1001)
    await tap('充500元')
    // The outcome is set before the tap that starts the payment, as the answer has to be ready
    // when the app asks for it.
    expectOutcome('payment', 'refused')
    await tap('立即充值')
    expect(balanceOf(platform, 1001)).toBe(before)
  })

  test('a card is credited once', async () => {
    const platform = await openApp({ route: '/wallet/rechargeCard/index', user: 1001 })
    const before = Number(balanceOf(platform, 1001))
    const [card] = platform.rows(rechargeCards)
    await tap('确认激活')
    expect(toast()).toBe('请输入充值卡号')
    await type('输入充值卡卡号', String(card!.id))
    await type('输入充值卡密码', '000000')
    await tap('确认激活')
    expect(toast()).toBe('激活失败')
    await type('输入充值卡密码', card!.password)
    // Two quick taps on a valid card must credit it once: the balance rises by 50 and not by 100.
    await tapTwice('确认激活')
    expect(toast()).toBe('充值成功！')
    expect(Number(balanceOf(platform, 1001))).toBe(before + 50)
  })
})

describe('the pay code', () => {
  test('the preferred account pays first, once, and the screen is as dark as before', async () => {
    // A value other than 1 is needed here, or the last check could not tell a restored brightness
    // from one that was never changed.
    setScreenBrightness(0.3)
    const platform = await openApp({ route: '/pages/user/user', user: 1003 })
    navigateTo('/mine/payCode/payCode')
    await tap(/账户余额/)
    await tap(/线下余额/)
    await tap('确认')
    await settled()
    expect(screenBrightness()).toBe(1)
    navigateBack()
    expect(screenBrightness()).toBe(0.3)

    const code = platform.rows(payCodes).at(-1)!
    expect(code.accounts).toEqual(['2'])
    const wallet = Number(balanceOf(platform, 1003))
    const taking = { amount: 160_00, storeId: 1 }
    takeByCode(platform, code.key, taking)
    // Of the 160.00 taken, the wallet gives only 10; the other 150 come from the account chosen on
    // the page. A second use of the same key is then refused.
    expect(Number(balanceOf(platform, 1003))).toBe(wallet - 10)
    expect(() => takeByCode(platform, code.key, taking)).toThrow('已使用')
  })

  test('without a code the page says so and asks again', async () => {
    const platform = await openApp({ user: 1001 })
    // Only the first request fails, so 重试 gets a real answer, and the balance appears even though
    // there is no code to show.
    fault(platform, { path: '/api/v3/payment/user/info', kind: 'fail', times: 1 })
    navigateTo('/mine/payCode/payCode')
    await tap('重试')
    await sees('点击刷新付款码')
    expect(seen()).toContain('￥128.50')
  })
})

describe('money received by code', () => {
  test('the records follow period and search; a default is there next time', async () => {
    const platform = await openApp({ route: '/payment/receiveList/receiveList', user: 1002 })
    const total = platform.rows(collections).at(-1)!.amount
    await sees(`收入 ¥${(total / 100).toFixed(2)}`)
    await tap('本日')
    await tap('本年度')
    await tap('设为默认')
    await tap('确定')
    await sees('本年度')
    await type('搜索客户名称、收款人', '查无此人')
    // Opening the page a second time proves that the default was kept, and that the period is not
    // just the state of the page below.
    navigateTo('/payment/receiveList/receiveList')
    await sees('本年度')
    expect(route()).toBe('payment/receiveList/receiveList')

    await tap('本年度')
    await tap('选择日期')
    await tap('确认')
    await tap('确定')
    const { data } = platform.calls.findLast(({ path }) => path === '/api/receipt/collectionLogs')!
    expect(data).toMatchObject({ timeType: '0', startTime: expect.stringMatching(/^\d{4}-/) })
    // Only the first day has been picked, so the request carries a startTime and leaves endTime
    // out altogether instead of sending it empty.
    expect(data).not.toHaveProperty('endTime')

    // Two days of one's own are there next time, too.
    await tap(/至$/)
    await tap('设为默认')
    await tap('确定')
    navigateTo('/payment/receiveList/receiveList')
    await sees(`${data.startTime}至`)
  })

  test('a customer reads his own payments alone', async () => {
    const platform = await openApp({
      route: '/payment/paymentList/paymentList?openId=x',
      user: 1003,
    })
    // The expected rows are picked by payer, that is the signed-in user, whatever openId the route
    // carries. Counting the label then shows that no other customer's payments are listed.
    const own = platform.rows(collections).filter(({ payer }) => payer === 1003)
    await sees(`订单编号：${own[0]!.id}`)
    expect(seen().match(/订单编号/g)).toHaveLength(own.length)
  })
})
