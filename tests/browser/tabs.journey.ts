/*
 * Walks through the tabs and hubs as a visitor and as a merchant, and checks that a tab keeps its
 * scroll position while another is shown. Tabs are reached by taps on the navigation, hubs by
 * setting the hash. A page counts as filled when its typical text stands in the top page and no
 * sign of loading is left in the document.
 */
import { expect, test } from 'vitest'
import { expectRoute, openApp, picture, topPage } from './support'

/** What each tab and hub shows once it has loaded, to a visitor and to somebody who keeps stores. */
const tabs = [
  ['首页', 'home tab', /￥\d/],
  ['智能包装', 'packaging tab', /件已售/],
  ['Morvane商城', 'mall tab', /￥\d/],
  ['我的', 'own tab', /我的服务/],
] as const
const hubs = [
  ['service', /全部服务/],
  ['course', /文章资讯/],
  ['interactive', /次浏览/],
] as const

test.each([
  { who: 'a visitor', signedInAs: undefined },
  { who: 'a merchant', signedInAs: 1002 },
])('$who finds every tab and hub filled', async ({ who, signedInAs }) => {
  const page = await openApp({ signedInAs })
  const isFilled = async (text: RegExp) => {
    await topPage(page).getByText(text).first().waitFor()
    // The text alone isn't enough, since other parts of the page may still be loading when it
    // appears.
    await page.waitForFunction(() => !document.querySelector('.spinner, .page-waiting'))
  }
  for (const [name, title, text] of tabs) {
    await page.getByRole('navigation').getByText(name, { exact: true }).last().tap()
    await isFilled(text)
    await picture(page, `${title} of ${who}`)
  }
  // The hub empowerment is expected for the merchant alone, so his walk ends there and the
  // visitor's at interactive; the last check takes its route from the end of the same list.
  const all = signedInAs ? [...hubs, ['empowerment', /最近消息/] as const] : hubs
  for (const [hub, text] of all) {
    await page.evaluate((route) => (location.hash = route), `#/pages/${hub}/index`)
    await isFilled(text)
  }
  await expectRoute(page, `pages/${all.at(-1)![0]}/index`)
})

test('a tab that was left takes taps again, and stands where it was', async () => {
  const page = await openApp({ signedInAs: 1001 })
  const tab = (name: string) =>
    page.getByRole('navigation').getByText(name, { exact: true }).last().tap()
  const place = () =>
    topPage(page)
      .locator('.page-scroller')
      .evaluate((box) => box.scrollTop)
  await page.getByText('集采爆款').scrollIntoViewIfNeeded()
  // Goes 200 pixels further, so that the place differs clearly from the top: a tab that began anew
  // at 0 couldn't pass the comparison below.
  await topPage(page)
    .locator('.page-scroller')
    .evaluate((box) => box.scrollBy(0, 200))
  const was = await place()
  expect(was).toBeGreaterThan(100)
  await tab('我的')
  await page.getByText('我的服务').waitFor()
  await tab('首页')
  expect(await place()).toBe(was)
  // Returning to the right place could still leave the page deaf, so a tap has to lead somewhere.
  await page.getByText('集采爆款').tap()
  await expectRoute(page, 'product/list/list')
})
