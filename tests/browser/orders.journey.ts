/*
 * Leads a single order through its whole life on one phone, from a payment that is given up to a
 * request for a refund that is withdrawn. The customer's steps are taken on the screen, and only
 * the shipping is played on the platform's side. Every stage needs the one before it: the order
 * must be paid before it is shipped, and received before it is rated.
 */
import { expect, test } from 'vitest'
import { orders } from '@server/tables/order/orders'
import { play } from '../support/backstage'
import { openApp, picture, platform, submitOrder, topPage } from './support'
import { ordersNow } from '../support/orders'

test('from the purchase to the refund: given up, paid, shipped, received, rated, partly refunded, cancelled', async () => {
  const page = await openApp({ path: '/product/detail/detail?id=2001', signedInAs: 1001 })
  // Used for the whole walk although the pages change: a locator is looked up anew at each use, so
  // it finds whatever page is on top by then.
  const screen = topPage(page)
  const button = (name: string | RegExp) => screen.getByRole('button', { name, exact: true })
  const press = (name: string | RegExp) => button(name).last().tap()
  const confirm = () => page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  // Takes one step in the payment frame, waits for its outcome and goes back to the app. A step
  // other than 确认支付 is expected to end as a payment given up.
  const cashier = async (step: string) => {
    const frame = page.frameLocator('iframe')
    // The page may still be sliding in, which a finger would wait for.
    await frame.getByRole('button', { name: step }).press('Enter')
    await frame.getByText(step === '确认支付' ? '支付成功' : '已放弃支付').waitFor()
    await press('返回')
  }

  await press('立即购买')
  const chooser = screen.getByRole('dialog')
  // Raises the quantity from one to two, the number that the refund offers later on.
  await chooser.getByRole('button', { name: '增加' }).tap()
  await chooser.getByRole('button', { name: '立即购买' }).tap()
  await screen.getByText('林小满').first().waitFor()
  await picture(page, 'order confirmation')
  await submitOrder(page)
  await cashier('放弃支付')
  await screen.getByText('支付失败，请重新支付').waitFor()

  // The order exists although its payment was given up. Its id finds the same order again in the
  // lists from here on.
  const { id } = platform.rows(orders).at(-1)!
  await page.evaluate((route) => (location.hash = route), '#/mine/order/order?state=1')
  await screen.getByRole('link', { name: `订单${id}` }).tap()
  await button('立即付款').waitFor()
  await picture(page, 'unpaid order')
  await press('立即付款')
  await cashier('确认支付')
  await screen.getByText('支付成功').waitFor()

  await press('查看订单')
  // Shipped while the list is open; choosing the tab afterwards must bring up the new state.
  play(platform, `订单${id}`, '发货')
  await screen.getByRole('tab', { name: '待收货' }).tap()
  await screen.getByRole('link', { name: `订单${id}` }).tap()
  await screen.getByText(/：运输中$/).tap()
  await screen.getByText('物流跟踪').waitFor()
  await picture(page, 'way of a parcel')
  await press('返回')
  await press('确认收货')
  await confirm()

  await screen.getByRole('tab', { name: '已完成' }).tap()
  await button('立即评价').first().tap()
  await screen.getByRole('radio', { name: '服务态度5星' }).tap()
  await picture(page, 'rating')
  await press('发表评价')
  await screen.getByRole('link', { name: `订单${id}` }).tap()

  await press('申请售后')
  await press(/^仅退款/)
  await screen.getByText('可退数量：2').waitFor()
  // The amount stands beside its caption, so the text of their common parent is read.
  expect(await screen.getByText('退款金额').locator('..').textContent()).toContain('268.00')
  await picture(page, 'refund')
  await press(/^退款原因/)
  await screen.getByRole('radio', { name: '不想要了' }).tap()
  await press('确定')
  await press('提交申请')
  await page.getByRole('button', { name: '允许' }).tap()
  await screen.getByText('您已提交退款申请，等待审核中').tap()
  await picture(page, 'request for a refund')
  await press('取消售后申请')
  await confirm()
  await screen.getByText('已取消售后').first().waitFor()
  // Withdrawing the request must leave the order in place, with its rating still recorded.
  expect(ordersNow(platform).at(-1)).toMatchObject({ state: 7, isEvaluate: 1 })
})
