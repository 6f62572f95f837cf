/*
 * Buys, pays and refunds as customers do, then compares the platform's tables with what the screen
 * has told. The small helpers cover sign-in, address, cart and cashier; they don't navigate to
 * their page first, so each has to be called where the step before it ends. Counts and balances
 * are read before the first tap, so that rows which were there from the start don't enter the
 * figures. Two of the tests lose answers on the way, to see that a repeated tap makes neither a
 * second order nor a second payment.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { pointsOf } from '@server/tables/loyalty/points'
import { balanceOf, offlineBalanceOf } from '@server/tables/loyalty/wallet'
import { afterSales } from '@server/tables/order/afterSales'
import { orders } from '@server/tables/order/orders'
import { payments } from '@server/tables/order/payments'
import { lose } from './phone'
import {
  follow,
  isTold,
  loseAnswer,
  openApp,
  picture,
  platform,
  press,
  pressInside,
  submitOrder,
  topPage,
} from './support'
import { play } from '../support/backstage'
import { ordersNow } from '../support/orders'

const addChosen = (page: Page) =>
  page.getByRole('dialog').getByRole('button', { name: '加入购物车' }).tap()

const addToCart = async (page: Page) => {
  await press(page, '加入购物车')
  await addChosen(page)
}

/**
 * Works on both counts of a new and a known number, since the code by text message is the same; it
 * returns right after the tap, so the caller waits for whatever sign-in leads to.
 */
async function signIn(page: Page, mobile: string) {
  await page.getByPlaceholder('请输入手机号码').fill(mobile)
  await page.getByPlaceholder('请输入短信验证码').fill('1234')
  await page.getByText('已阅读并同意').tap({ position: { x: 4, y: 4 } })
  await page.getByRole('button', { name: '登录', exact: true }).tap()
}

/**
 * Starts on an order that has no address yet. The region is taken as the picker offers it, and
 * `mobile` is only the number on the parcel: it signs nobody in.
 */
async function addAddress(page: Page, mobile = '13700000001') {
  await page.getByText('请添加收货地址').tap()
  await page.getByPlaceholder('请填写收货人姓名').fill('王小明')
  await page.getByPlaceholder('请填写手机号').fill(mobile)
  await page.getByText('请选择所在地区').tap()
  await press(page, '确认')
  await page.getByPlaceholder('如街道、门牌号').fill('长安街 1 号')
  await page.getByText('设为默认').tap()
  await press(page, '确定')
}

/** The acquirer's page inside the app. */
const cashier = (page: Page) => page.frameLocator('iframe')

/**
 * 支付成功 comes twice: first from the acquirer inside the frame, then as the app's own heading after
 * going back. Going back before the first would leave the cashier while the payment is still under
 * way.
 */
async function payOrder(page: Page) {
  await submitOrder(page)
  await pressInside(page, '确认支付')
  await cashier(page).getByText('支付成功').waitFor()
  await page.goBack()
  await page.getByRole('heading', { name: '支付成功' }).waitFor()
}

/**
 * The button counts what is chosen, so (1) also checks that nothing else in the cart is ticked.
 * With two rows chosen it would read differently and the press would find no button.
 */
async function settle(page: Page, row: RegExp) {
  await page.getByRole('checkbox', { name: row }).tap()
  await press(page, '去结算(1)')
}

/**
 * Found by phone, because the test never learns which uid the new visitor has been given.
 */
const ordersOf = (mobile: string) => ordersNow(platform).filter(({ phone }) => phone === mobile)

test('a new visitor fills his cart from two stores, pays one order and gives the other up', async () => {
  const page = await openApp()
  await page.getByRole('navigation').getByText('Morvane商城').last().tap()
  await page.getByText('明前特级龙井').first().tap()
  await addToCart(page)
  await signIn(page, '13700000001')
  // The chooser is still open.
  await addChosen(page)
  await isTold(page, '加入购物车成功')

  await press(page, /领券/)
  await press(page, /新人见面礼/)
  await page.getByText('已领取').waitFor()
  await follow(page, '/pages/user/user')
  await press(page, '签到')
  await follow(page, '/product/detail/detail?id=2303')
  await addToCart(page)
  await press(page, /^购物车/)

  await settle(page, /龙井/)
  await addAddress(page)
  await page.getByText('-￥0.05').waitFor()
  await picture(page, 'order')
  await payOrder(page)
  await picture(page, 'paid')

  await follow(page, '/product/cart/cart')
  await settle(page, /栗子/)
  await submitOrder(page)
  await pressInside(page, '放弃支付')
  await cashier(page).getByText('已放弃支付').waitFor()
  await page.goBack()
  await page.getByRole('heading', { name: '支付失败，请重新支付' }).waitFor()

  // A point is worth a cent, and each full yuan paid brings one. The first order comes to 257.95 +
  // 10.00 + 0.05 = 268.00; its 257.95 brings 257 points, which take 2.57 off the second. State 3
  // is the paid order, state 1 the one given up.
  expect(ordersOf('13700000001')).toMatchObject([
    { state: 3, merchantId: 12, discountMoney: '10.00', payPointMoney: '0.05', payMoney: '257.95' },
    // The 257 points of the first order take their part of the second.
    { state: 1, merchantId: 11, expressFee: '8.00', payPointMoney: '2.57', payMoney: '35.33' },
  ])
})

test('whoever has bought as somebody new finds all her orders once she binds her old phone', async () => {
  const su = 1003
  // Read before she buys: the purchase is made under the new sign-in, and its points are expected
  // on account 1003 only after the phone is bound.
  const before = pointsOf(platform, su)
  const page = await openApp({ path: '/login/authorize/authorize' })
  await press(page, '同意并继续')
  await press(page, '授权登录')
  await page.locator('.messaging-sheet').getByRole('button', { name: '允许' }).tap()
  await page.waitForURL(/pages\/index/)
  await follow(page, '/product/detail/detail?id=2002')
  await press(page, '立即购买')
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
  await addAddress(page, '13800000003')
  await payOrder(page)

  await follow(page, '/pages/index/index')
  await page.getByRole('navigation').getByText('我的').tap()
  await page.getByPlaceholder('请输入手机号码').fill('13800000003')
  await page.getByPlaceholder('请输入短信验证码').fill('1234')
  await page.getByText('我已阅读并同意').tap({ position: { x: 4, y: 4 } })
  await press(page, /^绑定$/)
  await page.getByRole('navigation').getByText('我的').tap()
  // A point for each yuan, postage too.
  await page.getByText(String(before + 67)).waitFor()
  await press(page, '查看全部')
  await page.getByText('高山云雾绿茶').waitFor()
  await page.getByText('阿莫西林胶囊').first().waitFor()
  // The order has moved to the old account, though it was placed under another one.
  expect(ordersNow(platform).at(-1)).toMatchObject({ uid: su, state: 3 })
})

/**
 * Ends with the answer to the message sheet and waits for no outcome, because one caller expects a
 * network failure and the others a success.
 */
async function chooseReasonAndSend(page: Page) {
  await press(page, /退款原因/)
  await page.getByText('不想要了').tap()
  await press(page, '确定')
  await press(page, '提交申请')
  await page.locator('.messaging-sheet').getByRole('button', { name: '允许' }).tap()
}

test('a refund whose answer was lost is withdrawn, asked for again, and there', async () => {
  const page = await openApp({ path: '/mine/orderDet/orderDet?id=5023', signedInAs: 1001 })
  const asked = () => platform.rows(afterSales).filter(({ orderId }) => orderId === 5023)
  // The order may have had requests before; the slice at the end skips them.
  const before = asked().length
  const ask = async () => {
    await follow(page, '/mine/refund/applyRefund/applyRefund?id=5023&isrefund=1')
    await page.getByLabel(/^选择黄油曲奇/).tap()
    await chooseReasonAndSend(page)
  }
  // Only the answer is lost, the request itself arrives. That is why the order page shows it as
  // waiting although the form has reported a failure.
  await loseAnswer(page, '/api/orderRefund/save')
  await ask()
  await isTold(page, '网络不给力')
  await follow(page, '/mine/orderDet/orderDet?id=5023')
  await page.getByText('您已提交退款申请，等待审核中').tap()
  await press(page, '取消售后申请')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await isTold(page, '售后申请取消成功')
  await ask()
  await isTold(page, '售后申请提交成功')
  // Both requests are on record: the one whose answer was lost is withdrawn (49), the repeated one
  // is waiting (30).
  expect(asked().slice(before)).toMatchObject([{ refundState: 49 }, { refundState: 30 }])
})

test('whoever brings back one of two pieces has its price on her balance at the store again', async () => {
  const page = await openApp({ path: '/product/detail/detail?id=2301', signedInAs: 1003 })
  const paidIn = Number(offlineBalanceOf(platform, 1003))
  await press(page, '立即购买')
  await page.getByRole('dialog').getByRole('button', { name: '增加' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
  await page.getByRole('radio', { name: '自提' }).tap()
  for (const [row, means] of [
    ['积分抵现', '积分'],
    ['余额', '线下余额'],
  ] as const) {
    await press(page, new RegExp(`^${row}`))
    await page.getByRole('checkbox', { name: means }).first().tap()
    await press(page, '确定')
  }
  await picture(page, 'by-store-balance')
  await submitOrder(page)
  await page.getByRole('heading', { name: '支付成功' }).waitFor()
  // Two pieces at 52 yuan make 104, and all of it comes off the offline balance. Nothing is left
  // for the cashier, so the success heading follows the submission directly.
  expect(Number(offlineBalanceOf(platform, 1003))).toBe(paidIn - 104)

  const { id } = platform.rows(orders).at(-1)!
  // The form is sent with the quantity it opens with, which is one piece: 52.00 of the 104.
  await follow(page, `/mine/refund/applyRefund/applyRefund?id=${id}&isrefund=1`)
  await page.getByText('￥52.00').last().waitFor()
  await picture(page, 'refund-of-one')
  await chooseReasonAndSend(page)
  await isTold(page, '售后申请提交成功')
  for (const step of ['同意', '付款']) play(platform, `订单${id} `, step)
  // 104 went out and 52 came back, so the balance ends 52 below where it began.
  expect(Number(offlineBalanceOf(platform, 1003))).toBe(paidIn - 52)
  const request = platform.rows(afterSales).at(-1)!
  await follow(page, `/mine/refund/refundDetails/refundDetails?id=${request.id}&isrefund=1`)
  await page.getByText('退款成功').waitFor()
  await picture(page, 'refunded-one')
})

test('wherever the network breaks, one order is made and paid once', async () => {
  const customer = 1001
  const before = platform.rows(orders).length
  const page = await openApp({ signedInAs: customer })
  const submit = async () => {
    // The button takes one order in three seconds.
    await page.waitForTimeout(3000)
    await press(page, '提交订单')
  }
  /** What only reads comes again by itself. */
  const comesAgain = async (step: () => Promise<unknown>) => {
    const mend = await lose(page, '**/api/purchase/list*')
    await step()
    await topPage(page).getByRole('button', { name: '重试' }).waitFor()
    // Nobody taps 重试. The steps that follow need the loaded list, so they get on only if the page
    // asks again by itself.
    mend()
  }
  await comesAgain(() => follow(page, '/product/cart/cart'))
  await page.getByRole('checkbox', { name: /龙井/ }).tap()
  await comesAgain(() => press(page, '去结算(1)'))
  // The balance and the coupon are reckoned with.
  await page.getByText('-￥128.50').waitFor()
  await page.getByText('-￥20.00').waitFor()

  // Three breaks in a row, each further along. Offline, nothing leaves the phone; then the answer
  // to the saving is lost, so the page can't know that the order exists; then the answer to the
  // payment call is lost, when the page does know its order and locks the contents.
  await page.context().setOffline(true)
  await submit()
  await isTold(page, '订单还没有提交')
  await page.context().setOffline(false)
  await loseAnswer(page, '/api/order/save')
  await submit()
  await isTold(page, '订单还没有提交')
  await loseAnswer(page, '/api/order/weixin/pay')
  await submit()
  await page.getByText('订单已提交，内容不能再修改，请完成支付').waitFor()
  await picture(page, 'order-held')
  await submit()

  await cashier(page).getByText('确认支付').waitFor()
  await loseAnswer(page, '/outside/cashier')
  // Listened for before the tap, or the failure could pass unheard. The second tap on 确认支付 then
  // repeats a payment whose outcome the cashier doesn't know.
  const lost = page.waitForEvent('requestfailed')
  await pressInside(page, '确认支付')
  await lost
  await pressInside(page, '确认支付')
  await cashier(page).getByText('支付成功').waitFor()
  // The app's own question whether the order is paid loses its answer too, so the heading appears
  // only if it asks again.
  await loseAnswer(page, '/api/order/check')
  await page.goBack()
  await page.getByRole('heading', { name: '支付成功' }).waitFor()

  const made = ordersNow(platform).slice(before)
  expect(made).toMatchObject([{ uid: customer, state: 3, payMoney: '385.67' }])
  const paid = platform.rows(payments).filter(({ target }) => target === made[0]!.id)
  // A list has to match in length as well, so one entry means one payment. The cashier took 38567
  // cents and the balance gave 12850: 385.67 + 128.50 = 514.17, which brings the 514 points below.
  expect(paid).toMatchObject([{ state: 'paid', amount: 38567, wallet: 12850 }])
  // The points that he had are spent; his payment has brought new ones.
  expect([balanceOf(platform, customer), pointsOf(platform, customer)]).toEqual(['0.00', 514])
})
