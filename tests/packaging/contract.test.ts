/*
 * Takes a packaging request from the wording of its contract through both signatures to the order.
 * The maker has to confirm the terms before he can sign, and the buyer signs after him; toType on
 * the request counts this progress from 0 to 2. Further tests change the price while the buyer is
 * signing, tie a contract back to its request and compare a signed contract with a waiting one.
 * The pages and the checks work on the same platform rows.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { contractOfRequest, requestOfContract } from '@server/steps/packaging/contract'
import { orders } from '@server/tables/order/orders'
import { packagingRequests } from '@server/tables/packaging/requests'
import { contracts } from '@server/tables/store/contracts'
import { navigateBack, topPage } from '@/kit/pages'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  routes,
  seen,
  sees,
  tap,
  toast,
  type,
} from '../support/app'
import { draws } from '../support/signature'

const BUYER = 1003
const MAKER = 1005

test('the maker words and signs the contract, the buyer signs, and one order comes of it', async () => {
  const platform = createPlatform()
  const request = platform.rows(packagingRequests).find(({ id }) => id === 7203)!
  const orderCount = platform.rows(orders).length
  await openApp({ route: '/order/priceDetailManage/index?id=7203', user: MAKER, platform })
  await tap(/^《销售合同》/)
  // Before the terms are confirmed the maker cannot sign, and is sent to confirm them first.
  expect(dialog()?.content).toBe('请先前往管理平台确认合同后签订')
  await answer('confirm')

  await openApp({ route: '/order/packagePriceListManage/index', user: MAKER, platform })
  await tap('确定合同')
  await tap('修改合同')
  await type('签订日期', '2099-12-01')
  await tap('需方承担')
  await tap('2%')
  await tap('保存')
  await answer('confirm')
  // The terms keep what was chosen as text: the date falls into three parts, and quantities are
  // strings here, though the order below holds them as numbers.
  expect(platform.rows(contracts).at(-1)!.terms).toMatchObject({
    year: '2099',
    month: '12',
    day: '01',
    freight: '需方承担',
    quality: { spare: '2%' },
    goods: [
      { name: '手提袋', quantity: '500' },
      { name: '运输纸箱', quantity: '200' },
    ],
  })
  expect(seen()).not.toContain('点击签名')
  await tap('确认合同')
  await answer('confirm')
  await answer('confirm')
  expect(route()).toBe('order/packagePriceListManage/index')

  await tap('签订合同')
  // Submitting without a signature changes nothing, so toType is still 0.
  await tap('提交')
  expect(request.toType).toBe(0)
  await tap('点击签名')
  await draws(platform)
  await tap('提交')
  expect([route(), request.toType]).toEqual(['order/packagePriceListManage/index', 1])
  await sees('客户已接受报价，未签订合同')

  // Who employs the buyer is no party to it.
  platform.rows(people).find(({ id }) => id === BUYER)!.companyName = 'Morvane云平台'
  await openApp({ route: '/order/packagePriceList/index', user: BUYER, platform })
  await tap('签订合同')
  await tap('点击签名')
  await draws(platform)
  // Both have signed, and the order gets lost: later it is asked for alone.
  fault(platform, { path: '/api/v3/morvane/customized/createOrder', kind: 'fail', times: 1 })
  await tap('提交')
  // The signature was kept although the order failed: toType is 2 and the request stands at 3, one
  // short of the 4 it reaches with an order.
  expect([request.toType, request.state, toast()]).toEqual([2, 3, '服务器开小差了，请稍后再试'])
  navigateBack()
  await tap('签订合同')
  // No signature is drawn this time. The submit asks for the order alone, so the contract path has
  // seen a single POST from the page in the end.
  await tap('提交')
  expect(dialog()?.title).toBe('感谢您选择我们的服务')
  await answer('confirm')
  expect(routes()).toEqual(['order/packagePriceList/index', 'mine/orderDet/orderDet'])
  expect(platform.rows(orders)).toHaveLength(orderCount + 1)
  const signatures = platform.calls.filter(
    ({ method, path }) => method === 'POST' && path === '/api/v3/morvane/customized/contract',
  )
  expect(signatures).toHaveLength(1)

  expect(platform.rows(contracts).at(-1)!.second!.by).toBe('晴川文化有限公司')
  const order = platform.rows(orders).at(-1)!
  expect(order).toMatchObject({ orderType: 28, uid: BUYER, merchantId: 13, money: '2520.00' })
  expect(order.products.map(({ title, quantity }) => [title, quantity])).toEqual([
    ['手提袋', 500],
    ['运输纸箱', 200],
  ])
  // The 2520.00 of the order is asked for in two halves of 1260.00 each.
  await sees(/第1期待支付￥1260\.00.*第2期待支付￥1260\.00/)
  expect(request).toMatchObject({ state: 4, orderId: order.id })
})

test.each([
  ['the list', '/order/packagePriceList/index', '签订合同'],
  ['the price', '/order/priceDetail/index?id=7204', '立即签约'],
])('a buyer who comes from %s to sign is led to the new price', async (_, from, step) => {
  const platform = createPlatform()
  const request = platform.rows(packagingRequests).find(({ id }) => id === 7204)!
  // Puts the request back to an unanswered quote with another price. The pattern has no global
  // flag, so it replaces the first amount in the content and leaves later ones alone.
  const quoteAnew = () =>
    Object.assign(request, {
      state: 2,
      isConfirm: 0,
      toType: 0,
      content: request.content!.replace(/"amount":"[\d.]+"/, '"amount":"9999.00"'),
    })
  await openApp({ route: from, user: BUYER, platform })
  await tap(step)
  await tap('点击签名')
  await draws(platform)
  // The price changes after the signature is drawn and before it is sent. The signature belongs to
  // the old price, so the buyer has to see the new one and accept it first.
  quoteAnew()
  await tap('提交')
  expect(toast()).toBe('报价有更新，请确认新的报价')
  await sees('￥9999.00')
  await sees('接受报价')
  expect(route()).toBe('order/priceDetail/index')
})

test('a contract tells of its own request', () => {
  const platform = createPlatform()
  // Goes from a request to its contract and back. toBe demands the very same row, so a mere copy
  // or a neighbour with equal values would fail.
  for (const request of platform.rows(packagingRequests).filter(({ state }) => state >= 3))
    expect(requestOfContract(platform, contractOfRequest(platform, request))).toBe(request)
})

test('a contract that both have signed is there to download; one that waits can be read', async () => {
  const query = { code: 'BJ721501003', id: 7215, merchantId: 13, type: 2, isOnlyRead: true }
  const platform = await openApp({ route: '/order/packageContract/index', query, user: BUYER })
  await sees('下载合同')
  expect(seen()).not.toContain('查看合同')
  const [contract] = platform.rows(contracts).slice(-1)
  // Fetches the file past the page, to prove that a real PDF lies behind the download button.
  const file = await platform.fetch(
    new Request(`http://127.0.0.1/outside/contract/${contract!.key}/${contract!.code}.pdf`),
  )
  expect(file.headers.get('content-type')).toBe('application/pdf')

  await openApp({
    route: '/order/packageContract/index',
    query: { ...query, code: 'BJ720401003', id: 7204 },
    user: BUYER,
    platform,
  })
  await sees('查看合同')
  // Read-only hides the submit button, and a contract still waiting for a signature offers no
  // download.
  expect(seen()).not.toMatch(/下载合同|提交/)
  expect(topPage()!.data.isOnlyRead).toBe(true)
})
