/*
 * Plays a promoter's beginnings and his first payout on two phones that share one platform. The
 * first customer sends the application form and is approved; the second page belongs to a promoter
 * who already has earnings and draws 20 yuan of them. `play` does the office's part between the
 * taps, so the screen has to show that a request has arrived before it is called. The tables then
 * tell what came of it.
 */
import { expect, test } from 'vitest'
import { people } from '@server/people'
import { earningsOf } from '@server/steps/promotion/books'
import { withdrawals } from '@server/tables/promotion/withdrawals'
import { play } from '../support/backstage'
import { isTold, openApp, picture, platform } from './support'

test('a customer becomes a promoter; another takes out what he has earned', async () => {
  const page = await openApp({ path: '/promote/info/info', signedInAs: 1001 })
  await page.getByText('免费申请开通').tap()
  await page.getByPlaceholder('请填写地址').fill('浙江省杭州市')
  await page.getByText('我已阅读并了解').tap()
  await picture(page, 'promoter application')
  await page.getByRole('button', { name: /^申请成为/ }).tap()
  await page.getByText('审核中').waitFor()
  play(platform, '林小满', '通过')
  expect(platform.rows(people).find(({ id }) => id === 1001)!.isDistriUser).toBe(2)

  const promoter = await openApp({ path: '/promote/team/team', signedInAs: 1004 })
  await promoter.getByText('所有客户').waitFor()
  expect(earningsOf(platform, 1004).length).toBeGreaterThan(10)
  await promoter.getByRole('button', { name: '立即提现' }).tap()
  await promoter.getByText('尾号5678').waitFor()
  await promoter.getByPlaceholder('输入提现金额').fill('20')
  await picture(promoter, 'withdrawal')
  await promoter.getByRole('button', { name: '提现', exact: true }).tap()
  await isTold(promoter, '您的提现申请已受理')
  play(platform, '陈立 提现', '打款')
  // Typed in yuan, kept in cents: 20 becomes 2000. The request just made is the last row.
  expect(platform.rows(withdrawals).at(-1)).toMatchObject({ state: 2, money: 20_00 })
  await promoter.getByText('累计提现').last().tap()
  await promoter.getByText('提取成功').first().waitFor()
})
