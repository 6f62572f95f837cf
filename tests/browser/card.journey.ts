/*
 * Plays two sides of an electronic business card: its owner creates it, adds pictures and saves a
 * poster, then a customer opens it by the poster's code. What the pages do is compared with the
 * owner's rows in the platform's card table. The views, likes and shares that the customer leaves
 * are read back on a freshly opened page of the owner.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { codes } from '@server/tables/codes'
import { cards } from '@server/tables/material/cards'
import { isTold, loseAnswer, openApp, picture, platform } from './support'

const owners = () => platform.rows(cards).filter(({ userId }) => userId === 1002)
/**
 * Pictures are stored as one comma-separated string, in gallery order.
 */
const gallery = () => owners()[0]!.pictures!.split(',')

/** Adds pictures until there are so many; they have arrived then. */
async function addPictures(page: Page, count: number, there = 0) {
  // The wait is set up before the tap, since the chooser could open before a later wait began.
  // With count 3 and there 2, one file named 0.png is handed over, and the third picture is
  // awaited.
  const choosing = page.waitForEvent('filechooser')
  await page.getByText('上传图片').tap()
  const buffer = await page.screenshot()
  const photos = Array.from({ length: count - there }, (_, index) => `${index}.png`)
  const files = photos.map((name) => ({ name, mimeType: 'image/png', buffer }))
  await (await choosing).setFiles(files)
  await page.getByLabel(`查看第${count}张图片`).waitFor()
  // Upload progress shows as texts such as "40%"; none left means nothing is still on its way.
  await expect.poll(() => page.getByText(/^\d+%/).count()).toBe(0)
}

test('a store keeper makes his card, and a customer keeps him among her contacts', async () => {
  const keeper = await openApp({ path: '/card/index/index', signedInAs: 1002 })
  await keeper.getByText('创建一张电子名片').tap()
  await keeper.getByText('微信同号').tap()
  await keeper.getByPlaceholder('请填写邮箱地址').fill('zhou@morvane.test')
  await keeper.getByText('常用职位').tap()
  await keeper.getByText('门店店长').tap()
  await keeper.getByText('确定', { exact: true }).tap()
  await keeper.getByPlaceholder('一句话描述,30字以内').fill('一盒一心意')

  // The card is made, but he is not told, and taps again.
  await loseAnswer(keeper, '/api/v3/visiting/card/saveOrUpdate')
  const create = keeper.getByRole('button', { name: '确认创建' })
  await create.tap()
  // Once the row exists and the button can be used again, the second tap is a real repeat of a
  // request already carried out. It must not add a second card, which the later check for one row
  // proves.
  await expect.poll(() => owners().length).toBe(1)
  await expect.poll(() => create.isEnabled()).toBe(true)
  await create.tap()

  await keeper.getByText('点击添加图片').tap()
  await addPictures(keeper, 2)
  await keeper.getByText('保存', { exact: true }).tap()
  await keeper.getByLabel('更换图片').tap()
  await keeper.getByLabel('查看第2张图片').waitFor()
  // Remembers the first picture, to prove that adding a third neither replaces nor reorders what
  // was there.
  const [first] = gallery()
  await addPictures(keeper, 3, 2)
  await keeper.getByText('保存', { exact: true }).tap()
  await expect.poll(() => gallery().length).toBe(3)
  expect(gallery()[0]).toBe(first)
  expect(owners()).toHaveLength(1)
  await picture(keeper, 'own card')

  await keeper.getByText('名片码', { exact: true }).tap()
  await keeper.getByAltText('名片码').waitFor()
  // Listening starts before the tap, or a quick download would be missed.
  const saving = keeper.waitForEvent('download')
  await keeper.getByText('保存图片').tap()
  await (await saving).saveAs('tests/browser/pictures/card poster.png')
  await isTold(keeper, '图片保存成功')

  // The poster made just before added the newest code; its page and key form the address that a
  // scan would open.
  const { page, key } = platform.rows(codes).at(-1)!
  const customer = await openApp({ path: `/${page}?scene=${key}`, signedInAs: 1001 })
  await customer.getByText('保存到通讯录').tap()
  const keeping = customer.waitForEvent('download')
  await customer.getByText('添加联系人').tap()
  expect((await keeping).suggestedFilename()).toBe('周启明.vcf')
  await customer.getByRole('button', { name: '点赞' }).tap()
  // The pressed state is awaited so that the like has taken effect before the owner looks.
  await customer.getByRole('button', { name: '点赞', pressed: true }).waitFor()
  await picture(customer, 'card of a store keeper')

  await keeper.goto('about:blank')
  const later = await openApp({ path: '/card/index/index', signedInAs: 1002 })
  await later.getByText('1人看过').waitFor()
  await expect.poll(() => later.getByRole('button', { name: '点赞' }).textContent()).toBe('点赞1')
  await later.getByText('1名片分享').waitFor()
})
