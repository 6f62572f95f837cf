/*
 * Two pieces are written through the pages as the salesperson 1004 would do it, and then read
 * straight from the server's table of materials. Before each test the present rows are remembered,
 * so that written() yields just what came afterwards. The article is sent several times on purpose
 * while the post is saved once, and the checks on the table show that each left one row.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { materials } from '@server/tables/material/materials'
import { loseAnswer, openApp, picture, platform } from './support'

/**
 * The set compares row objects by identity, so a row that the server replaced by a new object
 * would count as newly written.
 */
let known: Set<unknown>
beforeEach(() => void (known = new Set(platform.rows(materials))))
const written = () => platform.rows(materials).filter((piece) => !known.has(piece))

async function choosePictures(page: Page, opener: string, count: number) {
  // The wait begins before the tap, since the event could otherwise fire with nobody listening.
  const choosing = page.waitForEvent('filechooser')
  await page.getByText(opener).tap()
  // A screenshot gives real PNG bytes without a fixture on disk. The photos share these bytes and
  // differ in name only.
  const buffer = await page.screenshot()
  const photos = Array.from({ length: count }, (_, index) => ({
    name: `${index}.png`,
    mimeType: 'image/png',
    buffer,
  }))
  await (await choosing).setFiles(photos)
}

test('a salesperson writes an article and a post, and both stand in the library, each once', async () => {
  const seller = await openApp({
    path: '/material/materialType/index?rootCode=native_content',
    signedInAs: 1004,
  })
  await seller.getByText('上传素材').tap()
  await seller.getByPlaceholder('输入标题').fill('雨前三日')
  await seller.getByRole('textbox', { name: '请输入软文内容' }).tap()
  await seller.keyboard.type('山上还冷。')
  await seller.getByLabel('文字格式').tap()
  // Bold is switched on between the two sentences, so only the second one may end up within the b
  // element.
  await seller.getByLabel('加粗').tap()
  await seller.keyboard.type('茶已经醒了。')
  await picture(seller, 'article being written')
  await seller.getByText('下一步').tap()
  await choosePictures(seller, '点击上传文章封面', 1)
  await seller.getByAltText('封面图').waitFor()
  await seller.getByPlaceholder('请输入来源').fill('青屿茶事')
  await picture(seller, 'article to be published')

  // The server has it, but he is not told, and taps again, twice.
  await loseAnswer(seller, '/api/v3/material/save')
  const publish = seller.getByRole('button', { name: '发布', exact: true })
  await publish.tap()
  // The row proves that the first attempt reached the server, and the enabled button that the page
  // has given it up. Only then is the next tap a true repetition.
  await expect.poll(() => written().length).toBe(1)
  await expect.poll(() => publish.isEnabled()).toBe(true)
  // Both clicks happen in one evaluation, before the page can draw a disabled button in between.
  // Together with the first tap that makes three attempts for one row.
  await publish.evaluate((button: HTMLButtonElement) => (button.click(), button.click()))
  await seller.getByText('雨前三日').waitFor()
  expect(written()).toMatchObject([
    { text: '<p>山上还冷。<b>茶已经醒了。</b></p>', params: { source: '青屿茶事' } },
  ])

  const path = '/material/materialType/index?rootCode=hair_circle'
  const poster = await openApp({ path, signedInAs: 1004 })
  await poster.getByText('今年的第一锅茶').waitFor()
  await poster.getByText('上传素材').tap()
  await poster.getByPlaceholder('说点什么...').fill('今天的云很低。\n茶刚好。')
  await choosePictures(poster, '上传图片', 4)
  await poster.getByLabel('查看第4张图片').waitFor()
  // Texts that begin with a percentage are the uploads still running; saving waits until none is
  // left.
  await expect.poll(() => poster.getByText(/^\d+%/).count()).toBe(0)
  await picture(poster, 'post being written')
  await poster.getByText('保存', { exact: true }).tap()
  await poster.getByText('今天的云很低').waitFor()
  await poster.getByLabel('图片4').first().waitFor()
  await picture(poster, 'post in the library')
  // Index 0 is the article from above, so the post is at 1.
  expect(written()[1]!.params!.imageList).toHaveLength(4)
})
