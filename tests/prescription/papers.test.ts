/*
 * Follows a photographed prescription from upload through the pharmacist's price to a paid order,
 * then checks the wording of the review page and the sample legal texts. The long test moves
 * through the pages as a customer would, while play gives the price from the other side. Its steps
 * depend on each other, since a picture, an address and a successful save are needed before there
 * is anything to price.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { uploads } from '@server/tables/prescription/uploads'
import { expectOutcome } from '@/kit/messaging'
import { play } from '../support/backstage'
import { fault, openApp, route, seen, sees, settled, tap, toast, type } from '../support/app'
import { leaveCashier } from '../support/cashier'
import { chooses, picture } from '../support/files'
import { ordersNow } from '../support/orders'

let platform: Platform
beforeEach(() => {
  platform = createPlatform()
})

test('a photographed prescription is sent once, priced and paid like any order', async () => {
  await openApp({ route: '/fillPrescription/index/index', user: 1001, platform })
  // Set before anything is sent: the subscription is refused, and the prescription must go out all
  // the same.
  expectOutcome('subscription', 'refused')
  await sees(/3402 ?待审核.*3401 ?拒绝抓药/)
  await tap('上传药方')
  await tap('提交处方')
  expect(toast()).toBe('请上传处方图片')
  chooses(picture('1.png'), picture('2.png'))
  await tap('请上传处方图片')
  await vi.waitFor(() => expect(document.querySelectorAll('main img').length).toBeGreaterThan(1))
  await tap('提交处方')
  expect(toast()).toBe('请选择收货地址')
  await type('备注，给商家留言', '饭后服用')
  await tap('收货地址')
  await tap(/林建国/)
  await sees('平江路 18 号')
  // The first save fails, so the second tap has to send the same form again with its pictures,
  // remark and address intact.
  fault(platform, { path: '/api/orderdurg/save', kind: 'fail', times: 1 })
  await tap('提交处方')
  await settled()
  await tap('提交处方')
  await vi.waitFor(() => expect(route()).toBe('fillPrescription/index/index'))
  const sent = platform.rows(uploads)[0]!
  expect(sent).toMatchObject({ remarks: '饭后服用', isFrying: 0, addressDTO: { name: '林建国' } })
  // The addresses of the two pictures are joined by a comma in one field.
  expect(sent.drugImgUrl.split(',')).toHaveLength(2)
  // Two prescriptions were there at the start, so three means that the failed attempt left nothing
  // behind.
  expect(platform.rows(uploads)).toHaveLength(3)

  play(platform, `处方${sent.id}`, '报价86元')
  await tap('处方详情')
  await sees('医生/药师已根据处方进行报价')
  await tap('查看报价')
  await sees(/按方抓药.*86/)
  await tap('立即付款')
  await leaveCashier(platform, 'pay')
  await vi.waitFor(() =>
    expect(ordersNow(platform).at(-1)).toMatchObject({ state: 3, actualMoney: '86.00' }),
  )
})

// Order 5034 reads as a failed review when a prescription number is given, and as a failed
// prescribing when it is empty.
test.each([
  ['5032&drugNo=CF1', /处方审核中，请稍等！查看订单/],
  ['5034&drugNo=CF1', /处方审核失败，请重新下单~ ?返回/],
  ['5034&drugNo=', /开方失败，请重新下单~ ?返回/],
])('the review of order %s says how it stands', async (query, text) => {
  const address = `/prescription/audit/audit?orderId=${query}`
  await openApp({ route: address, user: 1003, platform })
  await vi.waitFor(() => expect(seen()).toMatch(text))
})

test('the legal texts can be read by anybody, and say that they are samples', async () => {
  // Each text is opened without a user, and its last heading shows that it is there to the end.
  for (const [name, last] of [
    ['consultationAgreement', '十一、其他'],
    ['privacyPolicy', '五、联系我们'],
    ['riskNotification', '三、患者确认'],
  ]) {
    await openApp({ route: `/prescription/${name}/index`, platform })
    await sees('示例文本')
    expect(seen()).toContain(last)
  }
})
