/*
 * Checks that the browser's history and the app's pages stay in step: back, forward, changed
 * addresses, double taps and unknown routes. The address is compared by its hash, while a page's
 * presence is judged by its route element appearing or being detached. Both are needed, since the
 * address can change before the old page has slid away.
 */
import { test } from 'vitest'
import { expectRoute, openApp } from './support'

const ADDRESS = '/mine/address/address'
const FORM = '/mine/addAddress/addAddress'

test("the browser's back and forward, a pasted address and hasty taps find their page", async () => {
  const phone = await openApp({ path: ADDRESS, signedInAs: 1001 })
  const form = phone.locator(`[data-route="${FORM.slice(1)}"]`)
  const at = (path: string) => phone.waitForURL((url) => url.hash === `#${path}`)
  const openForm = () => phone.getByRole('button', { name: '新增收货地址' }).tap()

  await openForm()
  await at(FORM)
  await form.getByText('请选择所在地区').tap()
  await form.getByText('确认').waitFor()
  // With the region chooser open, back closes the chooser alone; the form's address must remain.
  await phone.goBack()
  await form.getByText('确认').waitFor({ state: 'hidden' })
  await at(FORM)
  await phone.goBack()
  await form.waitFor({ state: 'detached' })
  await at(ADDRESS)
  await phone.goForward()
  await at(FORM)

  // A page that still slides in has its button elsewhere.
  await form.getByLabel('返回').tap({ trial: true })
  const back = (await form.getByLabel('返回').boundingBox())!
  // Raw touches at a fixed point skip the checks of a locator's tap, so the second one lands even
  // while the page is leaving. Together they may go back one page, not two.
  const tap = () => phone.touchscreen.tap(back.x + 20, back.y + 20)
  await Promise.all([tap(), tap()])
  await form.waitFor({ state: 'detached' })
  await at(ADDRESS)

  await openForm()
  await at(FORM)
  await form.getByText('请选择所在地区').tap()
  await form.getByText('确认').waitFor()
  // The address changes while the chooser is open; neither it nor the form may stay on top of the
  // new page.
  await phone.evaluate(() => (location.hash = '#/topic/contentList/contentList?code=news'))
  await phone.getByRole('heading', { name: '内容列表' }).waitFor()
  await form.waitFor({ state: 'detached' })
  await phone.goBack()
  await form.getByText('请选择所在地区').waitFor()
  await form.getByLabel('首页').waitFor()
  // An unknown route ends on the home page.
  await phone.evaluate(() => (location.hash = '#/no/such/page'))
  await form.waitFor({ state: 'detached' })
  await expectRoute(phone, 'pages/index/index')
})

test('after a link of another tenant the way back leads to no page of the former one', async () => {
  const phone = await openApp({ path: '/product/detail/detail?id=2303' })
  await phone.getByText('加入购物车').waitFor()
  const link = '/mine/shop/shop?shopId=16&appId=mvtenant0000002'
  await phone.evaluate((path) => (location.hash = `#${path}`), link)
  await phone.getByText('陈立的精选小店').waitFor()
  // The product page belongs to the former tenant, so back has to lead home instead of to it.
  await phone.goBack()
  await expectRoute(phone, 'pages/index/index')
})

test('the way back from a page that a link opened asks before something written is lost', async () => {
  const phone = await openApp({ path: '/office/news/news', signedInAs: 1001 })
  const text = phone.getByRole('textbox', { name: '请输入内容' })
  await text.pressSequentially('阳台的番茄')
  const question = phone.getByRole('dialog').getByText('确认返回？')
  // Cancelling comes first: the second round then proves that the text is still there and that the
  // question is asked again, before agreeing leaves the page.
  for (const answer of ['取消', '确定']) {
    await text.getByText('阳台的番茄').waitFor()
    await phone.goBack()
    await question.waitFor()
    await phone.getByRole('dialog').getByText(answer).tap()
    await question.waitFor({ state: 'hidden' })
  }
  await expectRoute(phone, 'pages/index/index')
})
