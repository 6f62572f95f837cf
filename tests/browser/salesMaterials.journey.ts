/*
 * Follows one salesperson through films and a post, and reads from the behaviour table what he has
 * sent on. The list grows through the whole journey, so each check names all forwards so far in
 * their order. A reload in between shows that the app returns to the film he had reached.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { behaviours } from '@server/tables/material/behaviour'
import { openApp, picture, platform } from './support'

let known: Set<unknown>
// Remembers the row objects themselves: a row counts as new if it was not among them at the start.
beforeEach(() => void (known = new Set(platform.rows(behaviours))))
/** What 陈立 has sent on in this journey. */
const ownForwards = () =>
  platform
    .rows(behaviours)
    .filter((row) => !known.has(row) && Number(row.behaviorType) === 5 && row.uid === 1004)
    .map(({ bindId }) => bindId)

/** As a finger does, far enough for the next film however slowly it goes. */
async function swipeUp(page: Page) {
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 180, y }] : [] })
  await touch('touchStart', 700)
  // Fourteen moves from 660 down to 140, so with the start at 700 the finger travels 560 pixels.
  for (let y = 660; y > 100; y -= 40) await touch('touchMove', y)
  await touch('touchEnd')
}

test('a salesperson swipes to the next film and sends that one; a post comes onto his phone', async () => {
  const seller = await openApp({ path: '/material/video/index?code=sc2822', signedInAs: 1004 })
  const first = seller.getByText('一片叶子的十二道工序')
  await first.waitFor()
  await seller.getByText('已售').first().waitFor({ state: 'attached' })
  await swipeUp(seller)
  await expect.poll(() => first.boundingBox().then((box) => (box?.y ?? 0) < 0)).toBe(true)
  await picture(seller, 'second film')
  await seller.getByRole('button', { name: /^转发/ }).nth(1).tap()
  await seller.getByText('生成海报').tap()
  await seller.getByAltText('海报').waitFor()
  const [sent] = ownForwards()
  expect(sent).toMatch(/^sc28/)
  // Had the tap sent the first film, although the second is in view, the code would be sc2822.
  expect(sent).not.toBe('sc2822')
  // He has posted it, and the phone loads the app anew.
  await seller.reload()
  await seller.getByRole('button', { name: /^转发/ }).first().tap()
  await seller.getByText('生成海报').tap()
  // The first button now belongs to the film he had swiped to, hence the same code twice.
  await expect.poll(ownForwards).toEqual([sent, sent])

  const saved: string[] = []
  // Set before the tap, so that none of the nine files is missed.
  seller.on('download', (download) => saved.push(download.suggestedFilename()))
  await seller.evaluate(() => (location.hash = '#/material/shareContent/index?code=sc2861'))
  await seller.getByText('parentCode=').waitFor()
  await seller.getByLabel('图片3', { exact: true }).tap()
  await seller.getByText('展开').tap()
  await picture(seller, 'post preview')
  await seller.getByRole('dialog').getByText('一键转发').tap()
  await seller.getByText('复制并保存成功').waitFor()
  await expect.poll(() => saved.length).toBe(9)
  await expect.poll(ownForwards).toEqual([sent, sent, 'sc2861'])
})
