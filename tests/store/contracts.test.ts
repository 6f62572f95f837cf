/*
 * Walks through the signing of contracts: which ones a merchant is offered, how a signature is
 * drawn, and how somebody authorised signs in the merchant's stead. The page starts with the
 * merchant's own name, goes to the canvas and comes back with a drawing, and is then submitted.
 * What was agreed is read from the `contracts` table, where `by` remains the merchant and `donor`
 * is the one who signed for him.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { orders } from '@server/tables/order/orders'
import { contracts } from '@server/tables/store/contracts'
import { topPage } from '@/kit/pages'
import { orderTypes } from '@/rules/orderTypes'
import {
  answer,
  openApp,
  route,
  screen,
  seen,
  sees,
  tap,
  toast,
  toasts,
  type,
} from '../support/app'
import { draws } from '../support/signature'

const CONTRACT = '/merchant/merchantContract/index'
const ENTRY = { merchantId: 12, code: 'shrz0001', title: '入驻条例' }

test.each([
  ['7', '印刷三级厂智能包装联盟协议'],
  ['6', 'Morvane-云平台企业用户入住约定条例'],
])('a merchant of kind %s signs: %s', async (merchantType, entry) => {
  const query = { merchantId: 12, merchantType }
  await openApp({ route: '/merchant/merchantContractList/index', query, user: 1002 })
  expect(seen()).toContain(`合同${entry}商品上线销售条例`)
  await tap('商品上线销售条例')
  // The numbers of the query arrive as text, so 12 is compared as `'12'`.
  expect(topPage()!.query).toMatchObject({ merchantId: '12', code: 'xsht0001' })
  // The platform has not signed it yet.
  await sees('查看合同')
  expect(seen()).not.toMatch(/点击签名|下载合同/)
})

test('somebody authorised signs for the merchant, and the contract is there to download', async () => {
  const platform = await openApp({ route: CONTRACT, query: ENTRY, user: 1002 })
  await tap('点击签名')
  expect(screen().getByPlaceholderText<HTMLInputElement>('授权人姓名').value).toBe('周启明')
  await tap('去签名')
  await tap('确认')
  // Confirming an empty canvas leads nowhere: the route stays and a message asks for the
  // signature.
  expect([route(), toast()]).toEqual(['order/canvasDraw/index', '请先签名'])
  await draws(platform)

  await tap('点击签名')
  await tap('授权人签名')
  // Cancelling leaves the way of signing and the finished drawing as they were; the change takes
  // effect with the confirmation below.
  await answer('cancel')
  expect(topPage()!.data).toMatchObject({ switchIndex: 1, drawUrl: expect.stringMatching(/png$/) })
  await tap('授权人签名')
  await answer('confirm')
  // A refusal stands beside the step that answers it, and the loop taps before taking the step, so
  // the order must be that of the page's checks. The first number is 18 digits long but has
  // 19901305 for a birthday, a thirteenth month; the second ends in a small `x` and is accepted.
  const steps: [refusal: string, step: () => Promise<void>][] = [
    ['请填写授权人姓名', () => type('请填写授权人姓名', '吴悠')],
    ['请填写授权人身份证号', () => type('请填写授权人身份证号', '330106199013050014')],
    ['请填写正确的身份证号码', () => type('请填写授权人身份证号', '33010619901205001x')],
  ]
  for (const [refusal, step] of steps) {
    await tap('去签名')
    expect(toast()).toBe(refusal)
    await step()
  }
  await tap('去签名')
  await draws(platform)
  await sees('*授权签名')
  await tap('提交')
  await sees('下载合同')
  expect(toast()).toBe('签订成功')
  expect(platform.rows(contracts)[0]!.second).toMatchObject({
    by: '周启明',
    donor: { name: '吴悠', idNumber: '33010619901205001x' },
  })
})

test.each([
  ['a customer', 1003, '苏雨晴', {}],
  ['a store', 1002, '周启明', { shopId: 12, orderType: orderTypes.packaging }],
])('%s who buys chips signs by somebody authorised', async (_, user, name, bought) => {
  const platform = createPlatform()
  const order = platform.rows(orders).find(({ chipContract }) => chipContract === 1)!
  // An empty `bought` leaves the seeded store in place, while the other row makes the buyer a
  // store by changing `shopId` and `orderType`. The query below reads `order.shopId` after this
  // change.
  Object.assign(order, { uid: user, ...bought })
  const query = { title: '芯片采购合同', merchantId: order.shopId, type: 2, orderId: order.id }
  await openApp({ route: CONTRACT, query, user, platform })
  await tap('点击签名')
  expect(screen().getByPlaceholderText<HTMLInputElement>('授权人姓名').value).toBe(name)
  await tap('授权人签名')
  await type('请填写授权人姓名', '吴悠')
  await type('请填写授权人身份证号', '33010619901205001x')
  await tap('去签名')
  await draws(platform)
  await tap('提交')
  await sees('下载合同')
  // The whole list of messages is compared, so no refusal may have come up on the way.
  expect(toasts).toEqual(['签订成功'])
  const signed = platform.rows(contracts).find(({ orderId }) => orderId === order.id)
  expect(signed?.second).toMatchObject({ by: name, donor: { name: '吴悠' } })
})
