/*
 * Sends one article down a chain and checks that each link of it is remembered. The salesperson's
 * poster brings a customer, her link brings a friend, and afterwards the salesperson and a manager
 * look at who came by whom. Each phone needs what the one before it has left: a code in the table,
 * a link in the message sheet, a visit on record. The order of the steps therefore can't be
 * changed.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { referrals } from '@server/tables/account/accounts'
import { codes } from '@server/tables/codes'
import { behaviours } from '@server/tables/material/behaviour'
import { formAnswers } from '@server/tables/store/formAnswers'
import { openApp, picture, platform } from './support'

const ARTICLE = 'ccode=sc304&rootCode=native_content'

/** Leaves a page, so that the visit is on record. */
async function leave(page: Page) {
  // Counted before the hash changes. Waiting for a further row matters because the reports at the
  // end are made from these visits.
  const known = platform.rows(behaviours).length
  await page.evaluate(() => (location.hash = '#/mine/about/about'))
  await expect.poll(() => platform.rows(behaviours).length).toBeGreaterThan(known)
}

test('an article goes from a salesperson to a customer and on to her friend, and he reads how', async () => {
  const seller = await openApp({ path: `/martial/content/index?${ARTICLE}`, signedInAs: 1004 })
  await seller.getByText('一键转发').tap()
  await seller.getByText('生成海报').tap()
  await seller.getByAltText('海报').waitFor()
  await picture(seller, 'shared article poster')

  // Another phone scans the poster; nobody is signed in there.
  const { page, key } = platform.rows(codes).at(-1)!
  const customer = await openApp({ path: `/${page}?scene=${key}` })
  await customer.getByText('去登录').tap()
  await customer.getByPlaceholder('请输入手机号码').fill('13800000001')
  await customer.getByPlaceholder('请输入短信验证码').fill('1234')
  await customer.getByText('已阅读并同意').tap({ position: { x: 4, y: 4 } })
  await customer.getByRole('button', { name: '登录', exact: true }).tap()
  await customer.getByText('陈立的名片').waitFor()
  await picture(customer, 'shared article')
  // She came by the poster of 1004, so he becomes her referrer once she has signed in. The table
  // keeps `pid` as text, though `uid` is a number.
  await expect
    .poll(() => platform.rows(referrals).find(({ uid }) => uid === 1001)?.pid)
    .toBe('1004')
  await customer.getByLabel('转发', { exact: true }).tap()
  const link = await customer.locator('.messaging-sheet').getByText(/http/).textContent()
  await customer.locator('.messaging-sheet').getByRole('button').last().tap()
  await leave(customer)

  // Only the part behind the # is the app's route; the rest is the address it was shared under.
  const friend = await openApp({ path: link!.trim().split('#')[1], signedInAs: 1003 })
  await friend.getByText('一键转发').waitFor()
  await leave(friend)
  await friend.evaluate(() => (location.hash = '#/martial/leaflet/index?ccode=sc2841&userId=1001'))
  await friend.getByPlaceholder('请填写您的姓名').fill('苏雨晴')
  await friend.getByText('请选择所在地区').tap()
  await friend.getByText('杭州市民中心').first().tap()
  await friend.getByRole('button', { name: '确定', exact: true }).tap()
  const choosing = friend.waitForEvent('filechooser')
  await friend.getByText('上传图片').tap()
  const buffer = await friend.screenshot()
  const photos = ['a.png', 'b.png'].map((name) => ({ name, mimeType: 'image/png', buffer }))
  await (await choosing).setFiles(photos)
  await friend.getByLabel('查看第2张图片').waitFor()
  // Both pictures are shown before they are fully sent; the form must wait until no percentage is
  // left.
  await expect.poll(() => friend.getByText(/^\d+%/).count()).toBe(0)
  await friend.getByText('立即预约').tap()
  await friend.getByText('你的信息已成功提交').waitFor()
  const lead = platform.rows(formAnswers).at(-1)
  const sent = (name: string) => lead!.valueList.find(({ fieldName }) => fieldName === name)
  // The photos share one field, separated by commas, so two parts mean that both have arrived.
  expect(sent('参考图片')!.fieldValue!.split(',')).toHaveLength(2)
  expect(sent('所在地区')!.fieldValue).toContain('杭州市')

  await seller.evaluate(() => (location.hash = '#/material/myShare/myShare'))
  await seller.getByText('访客雷达').first().tap()
  await seller.getByText('来自@林小满的分享').first().waitFor()
  await seller.getByText('被@陈立锁客').first().waitFor()
  await picture(seller, 'visitors of a forward')

  const manager = await openApp({
    path: '/material/dataReport/index?code=sc304',
    signedInAs: 1005,
  })
  await manager.getByText('传播脉络').waitFor()
  await picture(manager, 'traffic report')
  await manager.getByText('传播脉络').tap()
  // The seller's poster brought the customer and her link brought the friend, which puts 苏雨晴 on
  // the third level.
  await manager.getByText('3级').tap()
  await manager.locator('text').filter({ hasText: '苏雨晴' }).last().waitFor()
  await manager.goBack()
  await manager.getByText('影响力排行').tap()
  await manager.getByText('陈立').first().waitFor()
})
