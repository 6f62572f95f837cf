/*
 * Follows a brochure's visitor through claiming a coupon and topping up a wallet, while a
 * half-filled form must keep its text. The balance read at the start is the yardstick for the
 * later sums. One top-up is confirmed normally; the other loses its confirmation until the
 * connection is mended.
 */
import { expect, test } from 'vitest'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { lose } from './phone'
import { isTold, openApp, picture, platform } from './support'

test('on a brochure a coupon and 100 yuan come in while the form waits, also over a broken network', async () => {
  const page = await openApp({
    path: '/material/pagesDetail/index?code=sc2844',
    signedInAs: 1004,
  })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).first().tap()
  const wallet = () => Number(balanceOf(platform, 1004))
  const before = wallet()
  const form = page.getByText('给您留个座位')
  await form.waitFor()
  await picture(page, 'brochure')

  // The pinned way leads to the form, and steps aside once its button can be seen.
  await page.getByRole('button', { name: '我要参加' }).last().tap()
  await expect.poll(async () => (await form.boundingBox())!.y).toBeLessThan(300)
  const name = page.getByPlaceholder('请填写您的姓名')
  await name.fill('王女士')
  await press('立即领取')
  await page.getByText('领取成功').waitFor()
  await picture(page, 'brochure coupon')
  await press('关闭')
  expect(await name.inputValue()).toBe('王女士')

  const pay = () => page.locator('.messaging-sheet').getByText('确认支付').tap()
  await press('充100元')
  // A count of one means the pinned copy of the button is gone and the form's own remains.
  await expect.poll(() => page.getByRole('button', { name: '我要参加' }).count()).toBe(1)
  await press('立即充值')
  await pay()
  await page.getByText('充值成功').waitFor()
  await press('关闭')
  expect(wallet()).toBe(before + 100)

  // Breaks just the call that checks a payment's result; the returned function restores it.
  const mend = await lose(page, '**/api/rrLogs/check*')
  await press('充300元')
  await press('立即充值')
  await pay()
  await isTold(page, '充值结果确认中，请稍后查看余额')
  expect(await page.getByText('充值成功').count()).toBe(0)
  // The chosen amount was cleared after the unconfirmed payment, so a second press can't pay
  // another 300.
  await press('立即充值')
  await isTold(page, '输入的充值金额需大于0')
  mend()

  await press('去使用')
  await page.getByText('新人见面礼').waitFor()
  await page.goBack()
  await page.getByText('充值成功').waitFor()
  expect(await name.inputValue()).toBe('王女士')
  await page.evaluate(() => (location.hash = '#/wallet/index/index'))
  // Both top-ups count in the end: 100 plus 300 makes 400 above the start.
  await page.getByText(String(before + 400)).waitFor()
})
