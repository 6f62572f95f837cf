/*
 * Looks at the home tab as a visitor does: signing in from it, opening an article and returning,
 * pictures that load late, and the width on a large window. Places on the screen are measured
 * before and after, so a lost scroll position shows up as a changed box. For the picture test a
 * script alters how images behave before the app's own code runs.
 */
import { expect, test } from 'vitest'
import { expectRoute, openApp, picture } from './support'

test('a visitor sees the goods, signs in to become a partner, and is back on the home tab', async () => {
  const page = await openApp()
  await page.getByText(/￥\d/).first().waitFor()
  await picture(page, 'home')

  await page.getByText('品牌商入驻').tap()
  await page.getByRole('button', { name: /林小满/ }).tap()
  await page.getByText('已阅读并同意').tap({ position: { x: 8, y: 8 } })
  await picture(page, 'sign-in')
  await page.getByRole('button', { name: '登录', exact: true }).tap()

  // The sign-in page must be gone before the route is checked.
  await page.getByText('手机验证登录').waitFor({ state: 'detached' })
  await expectRoute(page, 'pages/index/index')
})

test('an article opens from the home tab and by its address; back leads to the same place', async () => {
  const page = await openApp()
  const home = page.locator('[data-route="pages/index/index"]')
  const article = page.locator('[data-route="topic/content/content"]')
  const card = home.getByRole('button', { name: /浏览/ }).first()
  await card.scrollIntoViewIfNeeded()
  await picture(page, 'articles')
  // Measured before the tap; after returning, the card must have the very same box, which means
  // the list kept its scroll position.
  const place = await card.boundingBox()
  const words = await card.textContent()
  await card.tap()
  // The second heading is the article's title; its words must also occur on the card that was
  // tapped.
  const title = (await article.getByRole('heading').nth(1).textContent())!
  expect(words).toContain(title)

  await article.getByLabel('返回').tap()
  await article.waitFor({ state: 'detached' })
  await expect.poll(() => card.boundingBox()).toEqual(place)

  await page.goForward()
  await article.getByRole('heading', { name: title }).waitFor()
  // After the reload the article must come up from its address alone, and its back button must
  // still find the home tab.
  await page.reload()
  await article.getByRole('heading', { name: title }).waitFor()
  await picture(page, 'article')
  await article.getByLabel('返回').tap()
  await home.getByText('品牌商入驻').waitFor()
})

/** As Safari does: a picture that is given no address has failed. */
function failWithoutAddress() {
  const { prototype } = HTMLImageElement
  // Keeps the original accessor, so that the replacement can still pass the address on to the real
  // setter.
  const src = Object.getOwnPropertyDescriptor(prototype, 'src')!
  Object.defineProperty(prototype, 'src', {
    ...src,
    set(this: HTMLImageElement, address: string) {
      src.set!.call(this, address)
      // The event is sent in a later task, which leaves the running code time to attach its error
      // handler first.
      if (!address) setTimeout(() => this.dispatchEvent(new Event('error')))
    },
  })
}

test('a picture further down is there for whoever comes to it, also in Safari', async () => {
  const page = await openApp()
  // An init script takes effect from the next load, hence the reload right after it.
  await page.addInitScript(failWithoutAddress)
  await page.reload()
  const article = page.getByRole('button', { name: /浏览/ }).first()
  await article.scrollIntoViewIfNeeded()
  const width = () =>
    article
      .locator('img')
      .first()
      .evaluate((image: HTMLImageElement) => image.naturalWidth)
  // The natural width is 0 until a picture has been loaded and decoded; a value above that proves
  // it really arrived.
  await expect.poll(width).toBeGreaterThan(0)
})

test('in a wide window the app is a phone-wide column', async () => {
  const page = await openApp({ width: 1200 })
  await page.getByText(/￥\d/).first().waitFor()
  await picture(page, 'wide')
  const column = await page.locator('#app').boundingBox()
  expect(column!.width).toBeLessThan(500)
  // Equal margins on both sides: a column of 480 in a window of 1200 would start at 360, give or
  // take less than half a pixel.
  expect(column!.x).toBeCloseTo((1200 - column!.width) / 2, 0)
})
