/*
 * Covers two ways to a store: a customer looks one up and makes it his own, and a merchant
 * applies, is approved and signs a contract. In the second test the applicant's page and the
 * platform's side take turns: the form creates the application, `approve` works on its row, and
 * the page then goes on with the merchant id from the table. The signed contract is judged by the
 * bytes of the downloaded file.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { occupations } from '@server/tables/store/occupations'
import { drawName, expectRoute, openApp, picture, platform, topPage } from './support'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** What the platform's people do with an application. */
function approve(title: string) {
  const role = platform.roles.find((each) => each.title.includes('入驻'))!
  // Finds the application by the start of its text and runs the step named 通过. If the role, the
  // row or the step is absent, this throws at once, so the application must have been sent before.
  role.rows(platform).find(({ text }) => text.startsWith(title))!.steps['通过']!()
}

test('a customer finds a store, looks where it is and buys there from now on', async () => {
  const page = await openApp({ path: '/pages/shop/index' })
  await page.getByText('Morvane云平台旗舰店').first().tap()
  await page.getByPlaceholder('搜索您想要找的网点').fill('青屿')
  await page.keyboard.press('Enter')
  // Waits for another store to vanish from the list, which shows that the search has taken effect
  // and not just that the wanted store was there all along.
  await page.getByText('半夏养生·湖滨深夜馆').waitFor({ state: 'detached' })
  await picture(page, 'store finder')
  await page.getByLabel('去青屿茶事·西溪店').tap()
  await page.getByText('联系电话').waitFor()
  await picture(page, 'store on the map')
  await page.getByLabel('返回').last().tap()
  await page.getByText('青屿茶事·西溪店').last().tap()
  await page.getByText('我知道了').tap()
  await topPage(page).getByText('青屿茶事·西溪店').first().waitFor()
  await expectRoute(page, 'pages/shop/index')
})

test('a merchant applies to join, is approved, and signs the entry contract', async () => {
  const page = await openApp({ signedInAs: 1001 })
  // Puts the page's timers in the hands of the test, so that the seconds counted down on the
  // button can be jumped over with `fastForward` and need not be waited for.
  await page.clock.install()
  await page.getByText('品牌商入驻').tap()
  await page.getByText(/我已知晓\d+s/).waitFor()
  await page.clock.fastForward(10_000)
  await button(page, '我已知晓').tap()
  // The wait for the file chooser starts before the tap that opens it; the download below is
  // handled in the same order.
  const choosing = page.waitForEvent('filechooser')
  await button(page, '上传LOGO').tap()
  // A picture of the page itself serves as the logo, so no image file is needed.
  const logo = { name: 'logo.png', mimeType: 'image/png', buffer: await page.screenshot() }
  await (await choosing).setFiles(logo)
  await page.getByAltText('LOGO').waitFor()
  await page.getByPlaceholder('请输入品牌/店铺名称').fill('小满茶铺')
  await picture(page, 'entry application')
  await button(page, '提交申请').tap()
  await page.getByText('审核中').waitFor()
  await picture(page, 'entry application sent')

  approve('小满茶铺')
  await button(page, '查看详情').tap()
  await button(page, '进入商家中心').waitFor()
  const { merchantId } = platform.rows(occupations).at(-1)!
  const contracts = `#/merchant/merchantContractList/index?merchantId=${merchantId}&merchantType=6`
  await page.evaluate((address) => void (location.hash = address), contracts)
  await page.getByText('入住约定条例').tap()
  await button(page, '点击签名').tap()
  await button(page, '去签名').tap()
  await drawName(page)
  await picture(page, 'signature')
  await button(page, '确认').tap()
  await page.getByAltText('签名').waitFor()
  await button(page, '提交').tap()
  const downloading = page.waitForEvent('download')
  await button(page, '下载合同').tap()
  // The file is joined and read as latin1, which turns each byte into one character, so binary
  // parts cannot upset the match. `[^]*` runs across line breaks.
  const chunks: Buffer[] = []
  for await (const chunk of await (await downloading).createReadStream()) chunks.push(chunk)
  // The drawn name lies over the text as a picture.
  expect(Buffer.concat(chunks).toString('latin1')).toMatch(/^%PDF-[^]*\/SMask/)
})
