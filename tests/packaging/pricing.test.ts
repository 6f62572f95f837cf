/*
 * Works the maker's price sheet: pricing the lines, overriding sums by hand, splitting the total
 * into instalments, and sending the quotation or sending it anew. Tests type on the screen and
 * then compare the page's data with the request's row, whose content is the quotation as a JSON
 * string. The first test is one long path on which every step builds on the sums left by the one
 * before, so its steps can't be reordered.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { packagingRequests } from '@server/tables/packaging/requests'
import type { Quotation } from '@/records/packaging'
import { navigateBack, topPage } from '@/kit/pages'
import {
  answer,
  comeBack,
  dialog,
  fault,
  openApp,
  route,
  routes,
  screen,
  seen,
  sees,
  tap,
  tapTwice,
  toast,
  type,
} from '../support/app'

const MAKER = 1005
const SUBMIT = '/manage/v3/morvane/customized/submit'

/**
 * Returns the row itself along with the platform, so a test can watch its state change after each
 * submission without looking it up again.
 */
async function openSheet(id: number) {
  const platform = createPlatform()
  await openApp({ route: `/order/packageDetailManage/index?id=${id}`, user: MAKER, platform })
  await tap('立即报价')
  await sees('确认生成报价单')
  const request = platform.rows(packagingRequests).find((each) => each.id === id)!
  return { platform, request }
}

/** Types into the n-th field of this name. */
async function fill(label: string, place: number, text: string) {
  const field = screen().getAllByLabelText<HTMLInputElement>(label)[place]!
  field.value = text
  // Setting `value` from code raises no event, so the page would not notice the text without this
  // one.
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await sees('保存')
}

test('a maker prices line by line, adds a mould and a plan, and sends one quotation', async () => {
  const { platform, request } = await openSheet(7201)
  // The page's title reads the same.
  await tap('报价', 1)
  expect(
    screen()
      .getAllByLabelText<HTMLInputElement>(/项名称$/)
      .map(({ value }) => value),
  ).toEqual(['灰板裱特种纸', '四色印刷', '烫金'])
  await fill('单价', 0, '1.125')
  // Emptying the unit price leaves the total worked out from it. At 500 pieces, 1.125 gives 562.50
  // and 0.2 gives 100, and with 0 for the third line the sum below is 662.50.
  await fill('单价', 0, '')
  await tap('保存')
  expect(dialog()?.content).toBe('印刷工艺 报价项未填写总价')
  await answer('confirm')
  await fill('单价', 1, '0.2')
  await fill('总价', 2, '0')
  await sees('￥662.5')
  await tap('修改总价')
  // The first three fields of this name belong to the lines; the fourth is the total of the whole
  // form, set by hand to 600 against a computed 662.50.
  await fill('总价', 3, '600')
  await tap('保存')
  await sees('优惠价￥600.00总价￥662.50')

  // The mould belongs to no answer.
  await tap('报价', 2)
  await fill('附加费用第1项名称', 0, '刀模')
  await fill('总价', 0, '99.99')
  await tap('保存')
  await sees('￥699.99')
  await tap('修改总价')
  await type('总价', '700.01')
  // Coming back to the page must not recompute the total: 600 + 99.99 is 699.99, yet the 700.01
  // entered by hand has to stay.
  comeBack()
  expect(topPage()!.data.amount).toBe('700.01')

  await tap('修改')
  await tap('保存')
  expect(toast()).toBe('请填写分期付款日期')
  for (const stage of topPage()!.data.deliver.stages) stage.payDate = '2033-01-01'
  await tap('保存')
  await sees('付款日：2033-01-01')
  // Saving the plan does return to the computed sum. Half of 699.99 is 349.995, rounded up to 350,
  // and the last instalment takes the remaining 349.99.
  expect([topPage()!.data.amount, seen()]).toEqual([
    699.99,
    expect.stringMatching(/￥350.*￥349\.99/),
  ])

  fault(platform, { path: SUBMIT, kind: 'fail', times: 1 })
  await tap('确认生成报价单')
  expect(dialog()?.content).toBe('定制产品暂未报价，确定生成报价单？')
  await answer('confirm')
  expect([route(), request.state]).toEqual(['order/priceSheet/index', 1])
  await tapTwice('确认生成报价单')
  await answer('confirm')
  expect(routes()).toEqual(['order/packageDetailManage/index', 'order/priceSuccess/index'])
  const { amount, forms } = JSON.parse(request.content!) as Quotation
  // The comparison is strict about types: a total typed by hand stays text, a computed one is a
  // number, and the last form, which carries the plan, has no sum.
  expect([request.state, amount, forms.map((form) => form.amount)]).toEqual([
    2,
    '699.99',
    ['600', 0, 99.99, ''],
  ])
  expect(forms.at(-1)!.deliver!.stages.map((stage) => stage.amount)).toEqual([350, 349.99])

  await tap('查看报价单')
  await sees(/刀模￥99\.99/)
  navigateBack()
  await sees('等待确认')
})

test('a price that is sent after it was accepted is accepted anew before anybody signs', async () => {
  const platform = createPlatform()
  const request = platform.rows(packagingRequests).find(({ id }) => id === 7204)!
  await openApp({ route: '/order/priceDetailManage/index?id=7204', user: MAKER, platform })
  await tap('修改报价')
  await sees('￥2695.00')
  await tap('修改总价')
  await type('总价', '2500')
  await tap('确认生成报价单')
  await answer('confirm')
  // A new price takes back the earlier acceptance and any signature, so the buyer is asked to
  // accept again.
  expect(request).toMatchObject({ state: 2, isConfirm: 0, toType: 0 })

  await openApp({ route: '/order/priceDetail/index?id=7204', user: 1003, platform })
  await sees('￥2500.00')
  await sees('接受报价')
})

test('a price that is changed again before its maker is back at the list stands there', async () => {
  await openApp({ route: '/order/packagePriceListManage/index', user: MAKER })
  await tap(/定制单BJ72020/)
  for (const price of ['1999', '1888']) {
    await tap('修改报价')
    await tap('修改总价')
    await type('总价', price)
    await tap('确认生成报价单')
    await answer('confirm')
    await tap('查看报价单')
    await sees(`￥${price}.00`)
  }
  // Goes back over every page that the two rounds left on the stack, since the list at the bottom
  // must show the latest price, not the first.
  while (routes().length > 1) navigateBack()
  await sees('报价：￥1888.00')
})
