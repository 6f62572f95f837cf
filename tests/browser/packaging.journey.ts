/*
 * Follows one custom packaging order through two phones, a buyer's and a maker's, which take turns
 * on the same platform. The buyer fills in a request, the maker prices it, both sign, and the
 * buyer pays in two parts before the maker orders chips for it. Every stage needs the one before,
 * so the order of the steps can't be changed. Reloads in between check that half-finished answers
 * survive.
 */
import { expect, test } from 'vitest'
import { addresses } from '@server/tables/account/addresses'
import { orders } from '@server/tables/order/orders'
import { play } from '../support/backstage'
import { drawName, openApp, picture, platform, topPage } from './support'
import { ordersNow } from '../support/orders'

const BUYER = 1003
const MAKER = 1005

/** What somebody does on a phone of his own. */
async function phoneOf(user: number, path: string) {
  // All lookups but the dialog's go through the page on top, so buttons of pages lying beneath it
  // are not tapped by mistake.
  const page = await openApp({ path, signedInAs: user })
  const screen = topPage(page)
  // Several rows carry the same button, so place picks one, counted from 0. The exact flag counts
  // for plain strings only; a pattern needs its own ^ or $.
  const tap = (name: string | RegExp, place = 0) =>
    screen.getByRole('button', { name, exact: true }).nth(place).tap()
  return {
    page,
    screen,
    tap,
    sees: (text: string | RegExp) => screen.getByText(text).first().waitFor(),
    fill: (label: string | RegExp, text: string, place = 0) =>
      screen.getByLabel(label, { exact: true }).nth(place).fill(text),
    confirm: (name = '确定') =>
      page.getByRole('dialog').getByRole('button', { name, exact: true }).tap(),
    // Changes only the hash, so the app moves to the route without being loaded anew.
    open: (route: string) => page.evaluate((hash) => (location.hash = hash), `#${route}`),
    async sign() {
      await tap('点击签名')
      await drawName(page)
      await tap('确认')
      await tap('提交')
    },
  }
}

test('boxes made to order: asked for, priced, signed by both, and paid in two parts', async () => {
  // Both new addresses copy the first row and replace what tells them apart, so that each of the
  // two users has one to pick later on.
  const [known] = platform.rows(addresses)
  platform
    .rows(addresses)
    .push(
      { ...known!, id: 601, uid: BUYER, name: '苏雨晴', house: '文三路 90 号' },
      { ...known!, id: 602, uid: MAKER, name: '禾木仓库', house: '工业北路 66 号' },
    )
  const buyer = await phoneOf(BUYER, '/merchant/merchantDetail/index?id=13')
  const toForm = async () => {
    await buyer.tap(/立即定制$/)
    await buyer.tap(/^智能包装定制/)
    await buyer.tap('同意并使用')
  }
  await toForm()
  // The first product has 1000 pieces and the second 500; the prices further down depend on these
  // counts.
  for (const [name, count, print] of [
    ['春茶礼盒', '1000', '烫金'],
    ['随手礼袋', '500', '四色印刷'],
  ]) {
    await buyer.tap('添加')
    await buyer.tap(/包装类型/)
    await buyer.tap('礼盒')
    await buyer.tap('保存')
    await buyer.fill(/产品名称/, name!)
    await buyer.fill(/定制数量/, count!)
    await buyer.fill(/成品尺寸/, '300×200×80')
    await buyer.tap(/材质/)
    await buyer.tap(/^350克白卡/)
    await buyer.tap('保存')
    await buyer.tap(/印刷工艺/)
    await buyer.tap(print!)
    await picture(buyer.page, 'packaging option')
    await buyer.tap('保存')
    await buyer.tap('盒盖内侧')
    await buyer.tap('保存')
  }
  await buyer.sees('No.2')

  // Something else in between: the answers are still there.
  await buyer.tap('返回')
  // A second tap on the same place would come too fast to be meant.
  await buyer.page.goBack()
  await toForm()
  await buyer.sees('随手礼袋')
  await buyer.tap(/^设计与交付/)
  await buyer.tap(/期望交货日期/)
  await buyer.tap('下一步')
  await buyer.tap('确认')
  await buyer.tap('授权微信地址')
  // A phone that opens a map or looks for a file may load the app anew.
  await buyer.page.reload()
  await buyer.screen.getByText('苏雨晴').first().tap()
  await buyer.tap('上传文件')
  await buyer.page.reload()
  // The listener must be in place before the tap that opens the chooser. The promise is awaited
  // only when the file is handed over.
  const chooser = buyer.page.waitForEvent('filechooser')
  await buyer.tap('上传文件')
  const drawing = {
    name: '刀版图.pdf',
    mimeType: 'application/pdf',
    buffer: Buffer.from('%PDF-1.4'),
  }
  await (await chooser).setFiles(drawing)
  await buyer.tap('返回APP')
  await buyer.sees('刀版图.pdf')
  await picture(buyer.page, 'packaging answer')
  await buyer.tap('保存')
  await buyer.tap(/^企业信息/)
  await buyer.tap('保存')
  await picture(buyer.page, 'packaging request')
  await buyer.tap('预览并确认')
  await buyer.sees('收起')
  await buyer.page.reload()
  await buyer.screen.getByRole('checkbox').tap()
  await buyer.tap('提交定制需求，获取报价')
  await buyer.confirm('继续')
  await buyer.sees('提交成功，等待厂商报价')

  const maker = await phoneOf(MAKER, '/order/packagePriceListManage/index')
  await maker.tap('立即报价')
  await maker.tap('报价')
  // Two lines are priced by the piece and the third by its total: 1000 × 2.5 + 1000 × 0.4 + 100 =
  // 3000.
  await maker.fill('单价', '2.5')
  await maker.fill('单价', '0.4', 1)
  await maker.fill('总价', '100', 2)
  await picture(maker.page, 'packaging line prices')
  await maker.tap('保存')
  await maker.tap('报价')
  // The second product gets totals only, 400 + 99.99 + 100 = 599.99, where the odd cent will make
  // the halves uneven.
  for (const [place, total] of ['400', '99.99', '100'].entries())
    await maker.fill('总价', total, place)
  await maker.tap('保存')
  await maker.tap('报价')
  await maker.fill('附加费用第1项名称', '刀模')
  await maker.fill('总价', '300')
  // Loaded anew before saving: the extra 300 must still be there, since 3000 + 599.99 + 300 gives
  // the 3899.99 expected next.
  await maker.page.reload()
  await maker.tap('保存')
  await maker.sees('￥3899.99')
  await maker.tap('修改')
  for (const place of [0, 1]) {
    await maker.tap(/^时间/, place)
    await maker.tap('确认')
  }
  await picture(maker.page, 'packaging plan')
  await maker.tap('保存')
  // Half of 3899.99 is 1949.995, which no payment can be, so the parts are 1950.00 and 1949.99 and
  // still add up to the whole.
  await maker.sees('￥1949.99')
  await picture(maker.page, 'packaging quotation')
  await maker.tap('确认生成报价单')
  await maker.tap('查看报价单')
  await maker.sees('等待确认')

  await buyer.open('/order/packagePriceList/index')
  await buyer.tap('确认报价')
  await buyer.sees('￥3899.99')
  await buyer.tap('接受报价')
  await buyer.confirm()
  await buyer.sees('正在为您准备电子合同')

  await maker.open('/order/packagePriceListManage/index?state=3')
  await maker.tap('确定合同')
  await maker.tap('确认合同')
  await maker.confirm('确认无误')
  await maker.confirm()
  await maker.tap('签订合同')
  await maker.sign()
  await maker.sees('客户已接受报价，未签订合同')

  // The added query makes this hash differ from the one opened earlier; setting a hash to the
  // value it already has leads nowhere.
  await buyer.open('/order/packagePriceList/index?again=1')
  await buyer.tap('签订合同')
  await buyer.sign()
  await buyer.confirm()
  await buyer.sees('待支付￥1949.99')
  // Read once the buyer has signed, while his order is the newest row. Its id is needed for the
  // second payment, the backstage step and the chips.
  const order = platform.rows(orders).at(-1)!
  expect(order).toMatchObject({ uid: BUYER, money: '3899.99', orderType: 28 })

  await buyer.tap('支付 ￥1950.00')
  await buyer.tap('在线支付')
  // The cashier lives in a frame of its own, which lookups on the page don't reach into.
  const cashier = buyer.page.frameLocator('iframe')
  await cashier.getByRole('button', { name: '确认支付' }).press('Enter')
  await cashier.getByText('支付成功').waitFor()
  await buyer.tap('返回')
  await buyer.sees('查看订单')
  await buyer.open(`/mine/orderDet/orderDet?id=${order.id}`)
  await buyer.tap('支付 ￥1949.99')
  await buyer.tap('对公转账')
  await buyer.sees('¥1949.99')
  await buyer.fill(/企业全称/, '晴川文化有限公司')
  await buyer.fill(/联系电话/, '13800000003')
  // Again the wait comes before the tap. Any picture will do as a receipt, so the screen itself is
  // sent.
  const receipt = buyer.page.waitForEvent('filechooser')
  await buyer.tap(/点击上传/)
  await (
    await receipt
  ).setFiles({
    name: 'receipt.png',
    mimeType: 'image/png',
    buffer: await buyer.page.screenshot(),
  })
  await picture(buyer.page, 'bank transfer')
  await buyer.tap('提交')
  await buyer.confirm()
  // A bank transfer is not complete when the form is sent: somebody backstage confirms the money
  // first. Only then is the whole sum, 1950.00 + 1949.99, expected as paid.
  play(platform, `订单${order.id}`, '确认到账')
  expect(ordersNow(platform).at(-1)).toMatchObject({ state: 3, actualMoney: '3899.99' })

  await maker.open('/order/packageListManage/index?state=3')
  await maker.sees('￥3899.99')
  await picture(maker.page, 'packaging orders')
  await maker.tap('采购芯片')
  await maker.sees('￥612.00')
  await maker.tap('授权微信地址')
  await maker.screen.getByText('禾木仓库').first().tap()
  await maker.tap('修改', 1)
  await maker.tap(/^交货日期/)
  await maker.tap('确认')
  await maker.tap('保存')
  await maker.tap('提交芯片采购订单')
  // The chips are an order of their own, tied to the buyer's by its id. The row is polled for
  // because the tap returns before the platform has answered.
  const chips = { chipsFor: order.id, money: '612.00' }
  await expect.poll(() => platform.rows(orders).at(-1)).toMatchObject(chips)
  await maker.sees('￥612.00')
})
