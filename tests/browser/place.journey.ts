import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { callsRest, openApp, topPage } from './support'

const isStill = () => !document.querySelector('.notice, .page-frame [role=status]')

/** Reads on to the end, or through six pages of a long list. */
async function readOn(page: Page) {
  const scroller = topPage(page).locator('.page-scroller')
  for (let pages = 0; pages < 6; pages++) {
    await callsRest(page)
    await scroller.evaluate((box) => box.scrollTo(0, box.scrollHeight))
  }
  await callsRest(page)
  await page.waitForFunction(isStill)
}

/** Notes where the page on top stands whenever it is drawn, as its reader would see it jump. */
const followPlace = (page: Page) =>
  page.evaluate(() => {
    const places = new Set<number>()
    Object.assign(window, { places })
    const look = () => {
      const box = document.querySelector(
        '.page-frame:not(.covered, .page-leave-active) .page-scroller',
      )
      if (box) places.add(box.scrollTop)
      requestAnimationFrame(look)
    }
    look()
  })

declare const places: Set<number>
const placesSeen = (page: Page) => page.evaluate(() => [...places])

/** Brings one of the last such rows to the middle of the screen, and answers where to tap it. */
const findRow = (page: Page, rows: string) =>
  topPage(page)
    .locator(rows)
    .evaluateAll((found) => {
      const row = found.at(-4) ?? found[0]!
      row.scrollIntoView({ block: 'center' })
      const { x, y } = row.getBoundingClientRect()
      return { x: x + 30, y: y + 12 }
    })

/** What stands at a point of the screen, and how far down the page is. */
const lookAt = (page: Page, point: { x: number; y: number }) =>
  page.evaluate(({ x, y }) => {
    const element = document.elementFromPoint(x, y)!
    const { scrollTop } = element.closest('.page-scroller')!
    return { words: element.closest('article, section')!.textContent, scrollTop }
  }, point)

const CARD = 'article'
test.each([
  ['his orders', '/mine/order/order', 1003, '[role=link]', 3000],
  ['products', '/product/list/list', 1003, CARD, 1500],
  ['products of a supplier', '/product/supplier/supplier?id=31', 1003, CARD, 700],
  ['goods of a category', '/product/sort/sort', 1003, CARD, 100],
  ['packaging', '/pages/service/index', undefined, CARD, 3000],
  ['goods for points', '/integralshop/index/index', 1003, CARD, 300],
  ['one of them', '/integralshop/detail/detail?id=2953', 1003, 'text=配送至', 100],
  ['scripts', '/material/talk/index', 1005, CARD, 1500],
  ['the mall', '/pages/shop/index', 1003, CARD, 3000],
  ['stores', '/merchant/nearby/nearby', 1001, '[aria-label^=去]', 500],
  [
    'a booking',
    '/serviceProject/serviceIndex/serviceIndex?projectId=2109&skuId=210900',
    1001,
    'text=选择医技师',
    100,
  ],
])(
  'far down in %s, back leads to the row that was opened',
  async (_, path, signedInAs, rows, far) => {
    const page = await openApp({ path, signedInAs })
    await readOn(page)
    const row = await findRow(page, rows)
    await page.waitForTimeout(300)
    const was = await lookAt(page, row)
    expect(was.scrollTop).toBeGreaterThan(far)
    await page.touchscreen.tap(row.x, row.y)
    // The page below rests once the other one has slid in.
    await page.locator('.page-frame.resting:not(.aside)').waitFor({ state: 'attached' })
    await page.goBack()
    await followPlace(page)
    await page.waitForTimeout(1000)
    expect(await lookAt(page, row)).toEqual(was)
    expect(await placesSeen(page)).toEqual([was.scrollTop])

    // The same when the phone has loaded the app anew meanwhile.
    await page.touchscreen.tap(row.x, row.y)
    await page.locator('.page-frame.resting:not(.aside)').waitFor({ state: 'attached' })
    await page.reload()
    await page.locator('.page-frame.covered').waitFor({ state: 'attached' })
    await page.goBack()
    await expect.poll(() => lookAt(page, row)).toEqual(was)
  },
)

test('far down in a list, another category begins with its first rows', async () => {
  const page = await openApp({ path: '/pages/service/index' })
  await readOn(page)
  await page.getByRole('button', { name: '爆品推荐' }).tap()
  await page.waitForTimeout(1000)
  const first = await topPage(page).locator('article').first().boundingBox()
  expect(first!.y).toBeGreaterThan(0)
})

test.each([
  ['the cart of staff', '/businessProduct/cart/cart', 1002, /^选择高山云雾/, /^查看高山云雾/],
  ['the labels of a member', '/member/label/label', 1005, '高意向', '点此设置默认标签'],
])('what was chosen in %s stays chosen', async (_, path, signedInAs, choice, wayOn) => {
  const page = await openApp({ path, signedInAs })
  const before = await readPage(page)
  await page
    .getByRole('button', { name: choice })
    .or(page.getByRole('checkbox', { name: choice }))
    .tap()
  const chosen = await readPage(page)
  expect(chosen).not.toBe(before)
  await page.getByRole('button', { name: wayOn }).tap()
  await page.locator('.page-frame.resting:not(.aside)').waitFor({ state: 'attached' })
  await page.goBack()
  await page.waitForTimeout(1000)
  expect(await readPage(page)).toBe(chosen)
})

/** The words of the page on top, once all of it has come. */
async function readPage(page: Page) {
  await callsRest(page)
  await page.waitForFunction(isStill)
  return topPage(page).innerText()
}
