/*
 * Takes one order with three kinds of goods through its separate fates, seen by the customer and
 * by the store. The pieces are put into the table of purchases, ordered and paid together, and
 * then part: one chestnut is refunded, the card is used up, the drug is refused and refunded, and
 * the rest is handed out. After the changes both pages are opened again and must agree about what
 * is left.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { cardUses } from '@server/tables/loyalty/serviceCards'
import { orders } from '@server/tables/order/orders'
import { purchases } from '@server/tables/order/purchases'
import { stores } from '@server/tables/store/stores'
import { play } from '../support/backstage'
import { ordersNow } from '../support/orders'
import { openApp, picture, platform, press, submitOrder, topPage } from './support'

const LIN = 1001
const KEEPER = 1002

const open = (page: Page, route: string) =>
  page.evaluate((hash) => (location.hash = hash), `#${route}`)
const sees = (page: Page, text: string | RegExp) => topPage(page).getByText(text).first().waitFor()

/** One piece of an order: she asks for her money on her phone, the store agrees and pays. */
async function giveBack(page: Page, orderId: number, goods: RegExp) {
  await open(page, `/mine/refund/refundType/refundType?id=${orderId}`)
  await press(page, /^仅退款/)
  await topPage(page).getByRole('checkbox', { name: goods }).tap()
  await press(page, /^退款原因/)
  await topPage(page).getByRole('radio', { name: '不想要了' }).tap()
  await press(page, '确定')
  await press(page, '提交申请')
  await page.getByRole('button', { name: '允许' }).tap()
  await page.getByText('售后申请提交成功').waitFor()
  // The store has to agree before it can pay. The space after the number ends it, so that the
  // words for order 12 do not fit order 123 as well.
  for (const step of ['同意', '付款']) play(platform, `订单${orderId} `, step)
}

test('a drug, three chestnuts and a card in one order: one chestnut comes back, the doctor refuses, the rest goes on', async () => {
  // Opens every store around the clock, so that the result does not depend on the hour at which
  // the test runs.
  for (const store of platform.rows(stores)) store.businessTime = '00:00-23:59'
  // What the three purchases have in common. They go straight into the table, and their ids 71, 72
  // and 73 are the ones named in the address of the order page.
  const row = { uid: LIN, merchantId: 11, purchaseType: 1, addType: 1 } as const
  platform
    .rows(purchases)
    .push(
      { ...row, id: 71, productId: 2108, skuId: 210800, quantity: 1 },
      { ...row, id: 72, productId: 2303, skuId: 230300, quantity: 3 },
      { ...row, id: 73, productId: 2111, skuId: 211100, quantity: 1 },
    )
  const page = await openApp({
    path: '/product/subOrder/subOrder?ids=71,72,73&merchantId=11',
    signedInAs: LIN,
  })
  await submitOrder(page)
  const cashier = page.frameLocator('iframe')
  await cashier.getByRole('button', { name: '确认支付' }).press('Enter')
  await cashier.getByText('支付成功').waitFor()
  await press(page, '返回')
  await sees(page, '去开处方')
  const order = platform.rows(orders).at(-1)!
  await giveBack(page, order.id, /栗子/)

  // The ordered piece is known by the id of its purchase, so 73 leads to the card and to the code
  // that the keeper needs.
  const visit = platform.rows(cardUses).find(({ orderProductId }) => orderProductId === 73)!
  const keeper = await openApp({
    path: `/merchant/writeDetail/index?code=${visit.code}`,
    signedInAs: KEEPER,
  })
  await press(keeper, '确认核销')
  await keeper.getByRole('dialog').getByRole('button').last().tap()
  await sees(keeper, '核销人员')
  order.prescription = 21
  play(platform, `订单${order.id} `, '拒绝开方')

  const detail = `/mine/orderDet/orderDet?id=${order.id}`
  const atStore = `/merchant/show?id=${order.id}&merchantId=11`
  // Three chestnuts less one refunded leave two, so both sides must show ×2 and no ×3. The absence
  // is checked only after the waits, when the page is filled.
  for (const [who, route] of [
    [page, detail],
    [keeper, atStore],
  ] as const) {
    await open(who, route)
    await sees(who, '×2')
    await sees(who, '开方失败')
    expect(await topPage(who).getByText('×3').count()).toBe(0)
  }
  await sees(page, /开方失败原因/)
  await picture(page, 'mixed order refused')
  // As long as the refused drug has not been given back, the store cannot hand out the rest; the
  // same button is pressed further down, after that refund.
  expect(await topPage(keeper).getByRole('button', { name: '提货出库' }).count()).toBe(0)

  await giveBack(page, order.id, /阿莫西林/)
  await open(page, detail)
  await sees(page, '出示核销码')
  await open(page, '/mine/order/order?state=3')
  await sees(page, '待配货')
  await picture(page, 'mixed order goes on')
  // The keeper's page was loaded before the drug was refunded and is fetched anew to get the
  // button.
  await keeper.reload()
  await press(keeper, '提货出库')
  await keeper.getByRole('dialog').getByRole('button').last().tap()
  await keeper.getByText('核销成功').waitFor()
  await picture(keeper, 'mixed order at the store')
  expect(ordersNow(platform).at(-1)!.state).toBe(7)
})
