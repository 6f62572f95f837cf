import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { follow, openApp, topPage } from './support'

interface Flaw {
  id: string
  nodes: { html: string; any: { data?: { fgColor?: string; bgColor?: string } | null }[] }[]
}
declare const axe: { run: (part: object, options: object) => Promise<{ violations: Flaw[] }> }

/** Colours that are given stay: red for prices, the points mall's, and what a doctor's day still has. */
const GIVEN = ['#fe0419', '#fd3a31', '#06b252', '#ff6600']

/** What weak eyes can't read, or a screen reader can't tell, on the page on top. */
async function flaws(page: Page) {
  const { violations } = await page.evaluate(() =>
    axe.run(
      // It sees nothing behind a bar that lies over a picture.
      { include: '.page-frame:not(.covered)', exclude: 'header.fixed' },
      { runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'], resultTypes: ['violations'] },
    ),
  )
  return violations.flatMap(({ id, nodes }) =>
    nodes
      .filter(({ any: [why] }) =>
        [why?.data?.fgColor, why?.data?.bgColor].every((colour) => !GIVEN.includes(colour ?? '')),
      )
      .map(({ html }) => `${id}: ${html}`),
  )
}

/** Pages of all kinds, each with words that stand there once it has loaded. */
const visits: [who: number, pages: [route: string, words: string][]][] = [
  [
    1003,
    [
      ['/product/detail/detail?id=2001', '已选'],
      ['/product/coupon/coupon', '立即领'],
      ['/mine/addAddress/addAddress', '所在地区'],
      ['/wallet/index/index', '快捷充值'],
      ['/outpatient/index/index', '中医内科'],
    ],
  ],
  [
    1005,
    [
      ['/pages/empowerment/index', '门店经营'],
      ['/merchant/show?id=5030', '订单编号'],
      ['/member/userLogs/userLogs', '最近1周'],
    ],
  ],
]

test.for(visits)(
  'what %i reads can be read by weak eyes and told by a screen reader',
  async ([who, pages]) => {
    const page = await openApp({ path: pages[0]![0], signedInAs: who })
    await page.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' })
    for (const [route, words] of pages) {
      await follow(page, route)
      await topPage(page).getByText(words).first().waitFor()
      expect({ route, flaws: await flaws(page) }).toEqual({ route, flaws: [] })
    }
  },
)
