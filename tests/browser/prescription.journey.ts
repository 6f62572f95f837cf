/*
 * Follows one order for a prescription drug from payment to its release to the store. The
 * customer's part is tapped on the screen, while the refusal, the prescription and the release are
 * played from backstage for the same order id. The questions are answered twice, since a refusal
 * sends the customer back to the start of the consultation.
 */
import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { relatives } from '@server/tables/account/relatives'
import { chatMessages } from '@server/tables/chat'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { play } from '../support/backstage'
import { openApp, picture, platform, submitOrder, topPage } from './support'

const CUSTOMER = 1001

const press = (page: Page, name: string) =>
  topPage(page).getByRole('button', { name, exact: true }).last().tap()
const inDialog = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).tap()

/** Answers the questions that are asked before the doctor comes. */
async function consult(page: Page) {
  await press(page, '急性咽炎')
  await press(page, '提交')
  // One after the other, as each answer has to be tapped before the next is due.
  for (const answer of ['是，我确定', '是，我确定', '否']) await press(page, answer)
  await page.getByText('请问有无肝、肾功能异常？').waitFor()
}

test('a prescription drug: paid, refused by the doctor, prescribed, and released to the store', async () => {
  const people = platform.rows(relatives)
  // Empties the customer's list of relatives, so that a new one must be entered. The array is
  // changed in place because the platform holds this very one; the rows to keep are gathered
  // before the splice removes anything.
  people.splice(0, people.length, ...people.filter(({ uid }) => uid !== CUSTOMER))
  const page = await openApp({ path: '/product/detail/detail?id=2108', signedInAs: CUSTOMER })
  await press(page, '预约下单')
  await inDialog(page, '预约下单')
  await submitOrder(page)
  await press(page, '去开处方')
  // Taken while it is the newest order; every backstage step names it by id.
  const order = platform.rows(orders).at(-1)!

  await press(page, '新建用药人')
  await page.getByPlaceholder('请输入真实姓名').fill('林小满')
  await page.getByPlaceholder('请输入手机号码').fill('13800000001')
  await page.getByPlaceholder('请输入身份证号码').fill('11010519491231002x')
  await press(page, '保存并使用')
  await page.getByText('林小满').waitFor()
  await picture(page, 'prescription form')
  await consult(page)
  await picture(page, 'prescription questions')

  // The network is gone when the answers go out: they are sent again.
  await page.context().setOffline(true)
  await press(page, '没有')
  await press(page, '重新提交')
  // Still offline, so the second try fails as well and the button must come back.
  await page.getByRole('button', { name: '重新提交' }).waitFor()
  await page.context().setOffline(false)
  await press(page, '重新提交')
  await page.getByText(/您前面还有\d人在排队中/).waitFor()
  await page.getByText('这次不舒服有多久了').waitFor()
  await page.getByPlaceholder('请输入内容').fill('三天了')
  await press(page, '发送')
  await page.getByText('近期有没有发热').waitFor()
  await page.reload()
  await page.getByText('三天了').waitFor()
  // The message must survive the reload and be stored just once.
  expect(platform.rows(chatMessages).filter(({ text }) => text === '三天了')).toHaveLength(1)
  await page.getByPlaceholder('请输入内容').fill('没有发热')
  await press(page, '发送')
  await page.getByRole('button', { name: '播放语音' }).waitFor()
  await picture(page, 'prescription talk')
  play(platform, `订单${order.id}`, '拒绝开方')
  await page.getByText('因症状与所购药品不符，开方失败，请重新开方').waitFor()
  await inDialog(page, '查看订单')

  await press(page, '重新开方')
  await consult(page)
  await press(page, '没有')
  await page.getByText('医生正在开方中，请耐心等待...').waitFor()
  play(platform, `订单${order.id}`, '开方')
  await page.getByText('您的订单开方成功！').waitFor()
  await inDialog(page, '查看订单')
  await page.getByText('处方审核').first().waitFor()
  play(platform, `订单${order.id}`, '放行')
  // The row is judged by stateOf, which also looks at the platform, and not by a field of its own.
  expect(stateOf(order, platform)).toBe(3)
})
