/*
 * Walks through the app in a real browser with key presses and checks where the focus lands.
 * `standsAt` runs inside the page and puts the focused element into words; `reach` presses Tab
 * until those words match, and `take` then presses Enter. `stands` instead polls for the name of
 * the page or dialog that holds the focus as a whole. Tab goes on from wherever the focus is, so
 * the tests mostly wait for a new page's or dialog's name before they move on.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { ordersNow } from '../support/orders'
import { callsRest, openApp, platform } from './support'

/** In the browser: what has the focus, by its words, once it can be seen; nothing that is covered ever has it. */
async function standsAt() {
  // This function is sent to the browser as text, so it can use nothing from the module around it.
  const part = document.activeElement!
  const words = part.getAttribute('aria-label') || part.textContent!.trim().slice(0, 40)
  for (let tries = 0; tries < 60; tries++) {
    const { x, y, width, height } = part.getBoundingClientRect()
    const seen = document.elementFromPoint(x + width / 2, y + height / 2)
    // Either may hold the other: an icon inside a button can lie at its centre. Outside the
    // viewport `seen` is null and both checks fail, so the loop looks again, 60 times at 50 ms,
    // about three seconds in all.
    if (part.contains(seen) || seen?.contains(part)) return words
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
  return `(covered) ${words}`
}

/** Goes on by Tab to what reads so. */
async function reach(page: Page, words: string | RegExp) {
  const passed: string[] = []
  while (passed.length < 60) {
    await page.keyboard.press('Tab')
    // While the focus is inside a frame, the outer document names only the `iframe` as active. The
    // element itself has to be asked for in the newest frame.
    const isInside = await page.evaluate(() => document.activeElement!.matches('iframe'))
    const place = isInside ? page.frames().at(-1)! : page
    passed.push(await place.evaluate(standsAt))
    // Comes before the match, because "(covered) 立即购买" would match "立即购买" too.
    if (passed.at(-1)!.startsWith('(covered)')) break
    if (passed.at(-1)!.match(words)) return
  }
  throw new Error(`no way to ${words}: ${passed.join(' | ')}`)
}

async function take(page: Page, words: string | RegExp) {
  await reach(page, words)
  await page.keyboard.press('Enter')
}

/** A page or a dialog takes the focus as a whole, and says its name. */
const stands = (page: Page, name: string | RegExp) =>
  expect
    .poll(() =>
      page.evaluate(() => {
        // With neither attribute the answer is undefined, the match fails and the poll asks again.
        const { ariaLabel, attributes } = document.activeElement!
        const title = attributes.getNamedItem('aria-labelledby')?.value
        return ariaLabel ?? (title && document.getElementById(title)!.textContent)
      }),
    )
    .toMatch(name)

test('who uses the keyboard alone finds a tea, chooses its specification and buys it', async () => {
  const page = await openApp({ path: '/pages/shop/index', signedInAs: 1001 })
  await page.getByText('龙井').first().waitFor()
  await take(page, '关键词')
  await stands(page, '搜索你想要的商品')
  await page.keyboard.type('龙井')
  await page.keyboard.press('Enter')
  await stands(page, '产品')
  await page.getByText('头采嫩芽').waitFor()
  await take(page, /龙井/)
  await stands(page, '商品详情')
  await page.getByText('已选').waitFor()
  await take(page, '立即购买')
  await stands(page, /龙井/)
  await page.keyboard.press('Escape')
  // The focus is on the button again.
  await expect.poll(() => page.evaluate(standsAt)).toBe('立即购买')
  await page.keyboard.press('Enter')
  await take(page, '125g')
  await take(page, '立即购买')
  await stands(page, '确认订单')
  await page.getByText(/龙井/).waitFor()
  await callsRest(page)
  await take(page, '提交订单')
  await page.frameLocator('iframe').getByText('确认支付').waitFor()
  await take(page, '确认支付')
  await page.frameLocator('iframe').getByText('支付成功').waitFor()
  await take(page, '返回')
  await page.getByRole('heading', { name: '支付成功' }).waitFor()
  expect(ordersNow(platform).at(-1)).toMatchObject({ uid: 1001, state: 3 })
  expect(ordersNow(platform).at(-1)!.products![0]).toMatchObject({ title: /龙井/ })
})

test('wheels are turned by the arrows', async () => {
  const page = await openApp({ path: '/mine/addAddress/addAddress', signedInAs: 1001 })
  await page.getByText('请选择所在地区').waitFor()
  await take(page, /^所在地区请/)
  await stands(page, '选择地区')
  await reach(page, '北京市')
  // Two steps down from 北京市 lead to 河北省, and one step in the next wheel leads to 唐山市.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Tab')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.evaluate(standsAt)).toMatch('所在地区河北省 唐山市')
})
