/*
 * Shows what buyer and maker may do with a request in each of its states, and what happens when
 * something changes between looking and confirming. Pages are driven by tapping, while the
 * request's row is altered directly to play the other side. Dialogs matter for the order of steps:
 * a change can be made before the tap that opens one or while it is still waiting for its answer,
 * and both cases are covered.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { packagingRequests } from '@server/tables/packaging/requests'
import { certifications } from '@server/tables/store/certifications'
import { navigateBack } from '@/kit/pages'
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
  tapTwice,
  toast,
} from '../support/app'

const SU = 1003
const MAKER = 1005

const requestIn = (platform: ReturnType<typeof createPlatform>, id: number) =>
  platform.rows(packagingRequests).find((request) => request.id === id)!

/** The buttons and the note of a request's card. */
function card(code: RegExp) {
  const text = screen().getByText(code).closest('article')!
  return {
    buttons: [...text.querySelectorAll('footer button')].map(({ textContent }) =>
      textContent!.trim(),
    ),
    text: text.textContent!,
  }
}

test.each<
  [
    side: string,
    user: number,
    route: string,
    cards: [id: number, buttons: string[], note: string][],
  ]
>([
  [
    'buyer',
    SU,
    '/order/packagePriceList/index',
    [
      [7201, ['取消报价'], ''],
      [7202, ['取消报价', '确认报价'], '商家已报价，请尽快确认报价'],
      [7203, [], '您已接受报价，请等待商家制定合同'],
      [7204, ['签订合同'], '您已接受报价，请尽快签订合同'],
      [7205, [], ''],
      [7214, ['查看合同', '查看订单'], ''],
    ],
  ],
  [
    'maker',
    MAKER,
    '/order/packagePriceListManage/index',
    [
      [7201, ['取消报价', '立即报价'], ''],
      [7202, ['取消报价', '修改报价'], '报价单发送成功，请尽快联系客户确认'],
      [7203, ['确定合同'], '客户已接受报价，请确认电子合同'],
      [7204, [], '客户已接受报价，未签订合同'],
      [7205, [], ''],
    ],
  ],
])('the %s is offered what each state allows', async (_side, user, path, cards) => {
  await openApp({ route: path, user })
  await sees('产品 No.1')
  for (const [id, buttons, note] of cards) {
    const { buttons: offered, text } = card(new RegExp(`BJ${id}`))
    // The id is put into both arrays so that a failure names the card it belongs to. An empty list
    // demands that no button is offered.
    expect([id, offered]).toEqual([id, buttons])
    // Every text contains the empty string, so a row with '' as its note makes no statement about
    // the note.
    expect(text).toContain(note)
  }
  expect(card(/BJ7201/).text).toMatch(
    /产品 No.1.*明前龙井礼盒.*成品尺寸：320×240×90.*定制数量：500.*共2个产品报价：￥-/,
  )
})

test('a buyer accepts the price that he has seen; one that has changed is shown first', async () => {
  const platform = createPlatform()
  await openApp({ route: '/order/packagePriceList/index', user: SU, platform })
  await tap('确认报价')
  await sees('所有费用总价')
  const request = requestIn(platform, 7202)
  const former = request.content!
  // Without the g flag only the first quoted amount is replaced; sums stored as plain numbers
  // don't match. The changed price is in the row before the tap, so the page must find out before
  // it asks anything.
  request.content = former.replace(/"amount":"[\d.]+"/, '"amount":"9999.00"')
  await tap('接受报价')
  expect([dialog(), toast()]).toEqual([undefined, '报价有更新，请确认新的报价'])
  await sees('￥9999.00')

  await tap('接受报价')
  // Now the row changes while the dialog is open. The buyer has seen 9999.00 and confirms, but the
  // price is the former one again, so the request has to stay at state 2.
  request.content = former
  await answer('confirm')
  expect([request.state, toast()]).toEqual([2, '报价有更新，请确认新的报价'])
  // By now the page shows what the row holds, and a double tap still leads to one dialog and one
  // acceptance.
  await tapTwice('接受报价')
  await answer('confirm')
  expect([request.state, toast()]).toEqual([3, '已接受报价'])
  await sees('正在为您准备电子合同')
  navigateBack()
  await sees('您已接受报价')
  expect(card(/BJ7202/).text).toContain('已确认')
})

test('who is no longer certified is told so before he accepts', async () => {
  const platform = createPlatform()
  // Changed before the page opens. The refusal has to come before the acceptance: after the dialog
  // is cancelled the route and state 2 are unchanged.
  platform.rows(certifications).find(({ bindId }) => bindId === SU)!.state = 3
  await openApp({ route: '/order/priceDetail/index?id=7202', user: SU, platform })
  await tap('接受报价')
  expect(dialog()?.content).toBe('您的认证信息未通过审核，请重新认证且审核通过后再进行报价确认')
  await answer('cancel')
  expect([route(), requestIn(platform, 7202).state]).toEqual(['order/priceDetail/index', 2])
})

test('either side gives a request up; a refusal changes nothing', async () => {
  const platform = createPlatform()
  await openApp({ route: '/order/packagePriceListManage/index', user: MAKER, platform })
  const path = '/manage/v3/morvane/customized/cancel'
  fault(platform, { path, kind: 'refuse', times: 1 })
  await tap('取消报价')
  await answer('confirm')
  expect(toast()).toBe('操作失败，请稍后再试')
  await tap('取消报价')
  await answer('confirm')
  expect(toast()).toBe('已取消报价')
  // A request that was given up has state 0, which is what the negation picks out. The refused
  // attempt must not have added to the count.
  expect(platform.rows(packagingRequests).filter(({ state }) => !state)).toHaveLength(2)

  await openApp({ route: '/order/packageDetail/index?id=7201', user: SU, platform })
  await tap('取消报价')
  await answer('confirm')
  await sees('已终止报价')
  // The maker's cancellation above fell on a different request, so 7201 is still open here for the
  // buyer to give up.
  expect(requestIn(platform, 7201).state).toBe(0)
  expect(seen()).not.toContain('取消报价')
})

// A stranger gets the same text as for a request that doesn't exist, and the product's name must
// not slip through. The loop covers the buyer's pages, the last lines the maker's page with
// another user.
test('nobody else reads a request, its price or its papers', async () => {
  for (const path of ['packageDetail', 'priceDetail']) {
    await openApp({ route: `/order/${path}/index?id=7202`, user: 1001 })
    await sees('定制单不存在')
    expect(seen()).not.toContain('龙井')
  }
  await openApp({ route: '/order/priceDetailManage/index?id=7202', user: 1002 })
  await sees('定制单不存在')
})
