/*
 * Plays two people in the real app and checks the outcome both on the screen and in the platform's
 * own rows. The first test follows one wallet through a top-up, a payment by code, a new relative
 * and signing out, so each step starts from what the last one left. The second saves a receiving
 * code and has a payment booked straight on the platform.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { relatives } from '@server/tables/account/relatives'
import { collect, collections } from '@server/tables/loyalty/collections'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { play } from '../support/backstage'
import { openApp, picture, platform } from './support'

const hand = (page: Page) => ({
  // Takes the last match, so that of several buttons with one name the latest in the document is
  // tapped.
  press: (name: string | RegExp) => page.getByRole('button', { name }).last().tap(),
  follow: (route: string) => page.evaluate((hash) => (location.hash = hash), `#${route}`),
  sees: (text: string | RegExp) => page.getByText(text).last().waitFor(),
})

test('a customer fills the wallet, pays by code, adds his mother, and leaves nothing behind', async () => {
  const page = await openApp({ path: '/wallet/index/index', signedInAs: 1004 })
  const { press, follow, sees } = hand(page)
  const before = Number(balanceOf(platform, 1004))
  await press(/充300元/)
  await press('立即充值')
  await page.locator('.messaging-sheet').getByText('放弃支付').tap()
  // Giving up must leave the balance as it was and still allow a second try.
  expect(Number(balanceOf(platform, 1004))).toBe(before)
  await press('立即充值')
  await page.locator('.messaging-sheet').getByText('确认支付').tap()
  // 300 paid in adds 315 to the balance.
  await sees(String(before + 315))

  await press('会员码')
  await page.getByAltText('会员码').waitFor()
  await picture(page, 'pay code')
  play(platform, '会员码', '扣款25元')
  await follow('/wallet/detailed/detailed')
  await sees('-25.00')
  await picture(page, 'wallet ledger')

  await follow('/mine/addFamily/addFamily')
  await press('否')
  // Typed with a space, which the saved row below no longer has.
  await page.getByPlaceholder('请输入真实姓名').fill('陈 素芬')
  await page.getByPlaceholder('请输入正确的身份证号码').fill('110101195003070021')
  await page.getByPlaceholder('用于接收短信，请仔细填写').fill('13700000009')
  await press(/^出日/)
  await press('确认')
  await press(/成员关系/)
  await page.getByRole('dialog').getByText('父母').tap()
  await page.getByRole('button', { name: '确定', exact: true }).last().tap()
  await expect.poll(() => platform.rows(relatives).at(-1)).toMatchObject({ name: '陈素芬' })

  await follow('/mine/set/index')
  await press('退出登录')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await sees(/登录/)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('陈素芬')
})

test('a store keeper saves his code; what is paid by it is in his records', async () => {
  const page = await openApp({ path: '/payment/receiveCode/receiveCode', signedInAs: 1002 })
  const { press, sees } = hand(page)
  // Waiting starts before the tap, or a quick download would be missed.
  const saved = page.waitForEvent('download')
  await press('保存收款码')
  await saved
  // Amounts are whole cents: 38_00 is shown as 38.00.
  collect(platform, { payer: 1001, payee: 1002, storeId: 11, amount: 38_00, note: '' })
  await press('收款记录')
  await sees(/38\.00/)
  expect(platform.rows(collections).at(-1)).toMatchObject({ payer: 1001, amount: 38_00 })
  await picture(page, 'money received')
})
