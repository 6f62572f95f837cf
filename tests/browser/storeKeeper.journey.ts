/*
 * Follows one store from its unsigned contract to a changed shop page, mixing taps on the keeper's
 * phone with direct changes to the platform's tables for what others do: the second signature, a
 * customer's purchase and the shipping. The sale has an amount of its own, 233.33, so that it can
 * be recognised by its text on page after page. At the end the stored row and a customer's view
 * are both checked.
 */
import { expect, test } from 'vitest'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { contracts } from '@server/tables/store/contracts'
import { stores } from '@server/tables/store/stores'
import { play } from '../support/backstage'
import { follow, openApp, openWindow, picture, platform } from './support'

const CENTRE = '/business/index/index?merchantId=12'

/** 林小满 has just paid for tea. */
function buyTea(amount: string): number {
  const all = platform.rows(orders)
  // A paid order from the sample data serves as the pattern, so store 12 must have one of mode 2
  // in state 3; without it the spread below would fail.
  const former = all.find(
    (order) => order.merchantId === 12 && order.mode === 2 && stateOf(order, platform) === 3,
  )!
  const id = platform.newId()
  const now = platform.daysAgo(0)
  const money = { money: amount, actualMoney: amount, payMoney: amount }
  // The parts are copied and renumbered, or they would still name the former order.
  const deliverList = former.deliverList!.map((part) => ({ ...part, id: id * 10, orderId: id }))
  // The former order comes first, so that the fields after it win: new id, buyer, times, amounts
  // and parts, the rest as it was.
  all.push({ ...former, id, uid: 1001, createDate: now, payTime: now, ...money, deliverList })
  return id
}

test('a store keeper signs up, finds a sale on every page, ships it and tells customers more', async () => {
  const first = await openApp({ path: CENTRE, signedInAs: 1002 })
  await first.getByText('请尽快签订入驻合同').waitFor()
  await first.getByRole('button', { name: '去签订' }).tap()
  await first
    .getByText(/入住约定条例/)
    .first()
    .waitFor()
  const contract = platform.rows(contracts).find(({ merchantId }) => merchantId === 12)!
  // Stands in for the other party, who has no page in this journey. Without it the reminder that
  // is counted below would still be due.
  contract.second = { by: '周启明', date: platform.daysAgo(0) }

  const id = buyTea('233.33')
  const page = await openApp({ path: CENTRE, signedInAs: 1002 })
  await page.getByText(String(id), { exact: true }).waitFor()
  // count() doesn't wait. It proves something here because the order's number, awaited above,
  // shows that the page has its data.
  expect(await page.getByText('请尽快签订入驻合同').count()).toBe(0)
  await picture(page, 'merchant centre')
  await follow(page, '/finance/receiveList/receiveList')
  await page.getByText('+233.33').waitFor()
  await picture(page, 'receipts')
  await follow(page, '/business/settlement/index?merchantId=12&state=1')
  await page.getByText('233.33', { exact: true }).first().waitFor()
  play(platform, `订单${id}`, '发货')

  await follow(page, '/business/shop/manage/index')
  await page.getByText('店铺基础信息').tap()
  // Not saved yet: the name has to outlast both the second window and the reload, and goes out
  // with the first 保存 further down.
  await page.getByPlaceholder('请输入店铺名称').fill('青屿新茶·西溪店')
  // In a second window he looks at his other store.
  const other = await openWindow(page, '/business/index/index?merchantId=11')
  await other.getByText('MD0011').waitFor()
  await other.close()
  // The phone loads the app anew meanwhile.
  await page.reload()
  await page.getByText('营业状态').tap()
  await page.getByText('歇业').last().tap()
  await page.getByRole('button', { name: '保存' }).tap()
  await page.getByText('品牌介绍').waitFor()
  await page.getByText('品牌介绍').tap()
  await page.getByPlaceholder('请填写公司简介').fill('今年的第一锅茶已经炒好')
  await page.getByRole('button', { name: '保存' }).tap()
  await page.getByText('企业相册').waitFor()
  // The title typed before the reload, the state chosen after it and the text of the second form
  // must all have arrived; isBusiness 0 is 歇业.
  expect(platform.rows(stores).find((store) => store.id === 12)).toMatchObject({
    title: '青屿新茶·西溪店',
    briefIntroduction: '今年的第一锅茶已经炒好',
    isBusiness: 0,
  })
  const customer = await openApp({ path: '/merchant/merchantDetail/index?id=12', signedInAs: 1001 })
  await customer.getByText('青屿新茶·西溪店').first().waitFor()
})
