/*
 * Loads the app anew in the middle of some work and checks that the work is still there, or is
 * gone where it ought to be. Most tests follow one path: open a page, type or choose, reload, then
 * look for the same state without entering it again. Where a draft ends up on the platform, the
 * table is read as well. Two tests are about the history entries behind the back button, and one
 * about a change of account in a second window.
 */
import { expect, test } from 'vitest'
import { addresses } from '@server/tables/account/addresses'
import { posts } from '@server/tables/community/posts'
import { orders } from '@server/tables/order/orders'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { products } from '@server/tables/product/products'
import { expectRoute, follow, isTold, openApp, openWindow, platform, submitOrder } from './support'

test('what is typed, chosen and open is there again when the phone has loaded the app anew', async () => {
  const phone = await openApp({ path: '/mine/address/address', signedInAs: 1001 })
  await phone.getByRole('button', { name: '新增收货地址' }).tap()
  await phone.getByPlaceholder('请填写收货人姓名').fill('王小明')
  await phone.getByText('请选择所在地区').tap()
  await phone.getByText('确认').tap()
  await phone.getByText('北京市 北京市 东城区').waitFor()

  await phone.reload()
  // A locator looks for its field anew at each use, so this one serves the form after the reload
  // and the new one at the end.
  const name = phone.getByPlaceholder('请填写收货人姓名')
  await expect.poll(() => name.inputValue()).toBe('王小明')
  await phone.getByText('北京市 北京市 东城区').waitFor()
  await phone.getByLabel('返回').tap()
  await expectRoute(phone, 'mine/address/address')
  await phone.getByText('林建国').waitFor()
  // Left for good: a new form is empty.
  await phone.getByRole('button', { name: '新增收货地址' }).tap()
  await expect.poll(() => name.inputValue()).toBe('')
})

test('a phone that takes a photo for a post and loads the app anew lets its writer go on', async () => {
  const phone = await openApp({ path: '/pages/interactive/index', signedInAs: 1001 })
  await phone.getByText('发布', { exact: true }).tap()
  const text = phone.getByRole('textbox', { name: '请输入内容' })
  await text.pressSequentially('阳台的番茄')
  await phone.getByText('上传图片').tap()
  const choosing = phone.waitForEvent('filechooser')
  await phone.getByText('图片', { exact: true }).tap()
  const photo = { name: '1.png', mimeType: 'image/png', buffer: await phone.screenshot() }
  await (await choosing).setFiles(photo)
  const sent = phone.getByLabel('查看第1张图片')
  await sent.waitFor()
  // The picture is shown while it is still being sent; no percentage left means that the upload is
  // through. A reload before that would lose the photo.
  await expect.poll(() => phone.getByText(/^\d+%/).count()).toBe(0)

  await phone.reload()
  await sent.waitFor()
  // The caret need not be behind the restored text, and typing elsewhere would not give 阳台的番茄红了.
  await text.press('End')
  await text.pressSequentially('红了')
  await phone.getByText('发布帖子').tap()
  await phone.locator('.messaging-sheet').getByText('允许').tap()
  await expectRoute(phone, 'pages/interactive/index')
  await phone.getByText('阳台的番茄红了').waitFor()
  const post = platform.rows(posts).find(({ content }) => content.includes('阳台的番茄红了'))
  // The photo sent before the reload must have gone out with the post, not just the text.
  expect(post?.url).toBeTruthy()
})

test('what she has typed is gone from the phone once somebody else signs in, also in another window', async () => {
  const hers = await openApp({ path: '/mine/addAddress/addAddress', signedInAs: 1001 })
  await hers.getByPlaceholder('请填写收货人姓名').fill('王小明')
  const his = await openWindow(hers, '/mine/set/index')
  await his.getByRole('button', { name: '退出登录' }).tap()
  await his.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await isTold(his, '退出成功')
  // Changing the hash moves within the running app; nothing is loaded anew in his window.
  await his.evaluate(() => (location.hash = '#/login/applogin/index'))
  await his.getByPlaceholder('请输入手机号码').fill('13800000003')
  await his.getByPlaceholder('请输入短信验证码').fill('1234')
  await his.getByText('已阅读并同意').tap({ position: { x: 4, y: 4 } })
  await his.getByRole('button', { name: '登录', exact: true }).tap()
  await expectRoute(his, 'pages/index/index')

  // Her window still holds the half-filled form, but the phone now belongs to account 1003. She
  // completes and sends it all the same. The app has to drop it and go to the home page, where 苏雨晴
  // is the one signed in.
  await hers.bringToFront()
  await hers.getByPlaceholder('请填写手机号').fill('13700000001')
  await hers.getByText('请选择所在地区').tap()
  await hers.getByText('确认').tap()
  await hers.getByPlaceholder('如街道、门牌号').fill('长安街 1 号')
  await hers.getByRole('button', { name: '确定' }).tap()
  await expectRoute(hers, 'pages/index/index')
  await hers.getByRole('navigation').getByText('我的', { exact: true }).tap()
  await hers.getByText('苏雨晴').waitFor()
  // The whole table is searched as text, so the name would be found under whichever account it had
  // been saved.
  expect(JSON.stringify(platform.rows(addresses))).not.toContain('王小明')
})

test('back closes what lies open on the lowest page before it leaves the app', async () => {
  const phone = await openApp({ path: '/product/detail/detail?id=2001' })
  const choice = phone.getByRole('dialog')
  const open = async () => {
    await phone.getByText('加入购物车').first().tap()
    await choice.waitFor()
  }
  await open()
  // The first back is spent on the dialog: it goes, and the route stays.
  await phone.goBack()
  await choice.waitFor({ state: 'hidden' })
  await expectRoute(phone, 'product/detail/detail')
  // The browser's way forward opens nothing.
  await phone.goForward()
  await open()
  await phone.reload()
  await phone.getByText('加入购物车').first().waitFor()
  // The reload happens while the dialog's own entry is on top of the history. The app has to step
  // off it first, or the next back would be used up by a dialog that is no longer there instead of
  // leaving for about:blank.
  await expect.poll(() => phone.evaluate(() => history.state.isOver)).toBe(false)
  await phone.goBack()
  await phone.waitForURL('about:blank')
})

test('an editor that a link has opened asks on the way back, on the entry that a tap has written', async () => {
  const phone = await openApp({ path: '/office/news/news', signedInAs: 1001 })
  await phone.getByRole('textbox', { name: '请输入内容' }).pressSequentially('阳台的番茄')
  const entry = () => phone.evaluate(() => history.state)
  // Polled, because the entry is written in answer to the typing and may come a moment later.
  await expect.poll(entry).toMatchObject({ isOver: true })
  // Browsers pass over one that the app writes without a tap.
  await phone.addInitScript(() => {
    const write = history.pushState
    history.pushState = (state, ...rest) =>
      write.call(history, { ...state, isPassed: true }, ...rest)
  })
  // The script above runs ahead of the app's from this load on. Whatever is pushed from now on
  // bears isPassed, while an entry from before the reload keeps its state as it was.
  await phone.reload()
  await phone.getByText('阳台的番茄').waitFor()
  await phone.getByRole('textbox', { name: '请输入内容' }).press('End')
  expect(await entry()).toMatchObject({ isOver: true })
  // No mark means that the app goes on with the entry it had and has not pushed a new one, which
  // the browser's back could skip without asking.
  expect(await entry()).not.toHaveProperty('isPassed')
  await phone.goBack()
  await phone.getByRole('dialog').getByText('确认返回？').waitFor()
})

test('whoever takes a photo for a refund finds its goods and reason again', async () => {
  const path = '/mine/refund/applyRefund/applyRefund?id=5023&isrefund=1'
  const phone = await openApp({ path, signedInAs: 1001 })
  await phone.getByLabel(/^选择黄油曲奇/).tap()
  await phone.getByLabel('增加').first().tap()
  await phone.getByText('退款原因').tap()
  await phone.getByText('不想要了').tap()
  await phone.getByRole('button', { name: '确定' }).tap()
  await phone.getByPlaceholder('选填').fill('铁罐压扁了')
  await phone.reload()
  await phone.getByText('不想要了').waitFor()
  // The sum follows from the chosen goods and their raised quantity. Neither is tapped again after
  // the reload, so both must have been kept.
  await phone.getByText('￥116.00').waitFor()
  expect(await phone.getByPlaceholder('选填').inputValue()).toBe('铁罐压扁了')
})

test('an order keeps the address, the store and the means that its buyer has chosen', async () => {
  const bought = { id: 900, uid: 1001, productId: 2002, skuId: 200200, quantity: 1 }
  const row = { ...bought, merchantId: 11, purchaseType: 1, addType: 1, isDirect: true }
  // Put straight into the table, so that the order page can be opened by a link; its ids=900 is
  // the id of this row.
  platform.rows(purchases).push(row as KeptPurchase)
  const path = '/product/subOrder/subOrder?ids=900&orderType=1'
  const phone = await openApp({ path, signedInAs: 1001 })
  await phone.getByText('林小满').tap()
  await phone.getByText('林建国').tap()
  await phone.getByText('服务点：').tap()
  await phone.getByText('青屿茶事·西溪店').tap()
  await phone.getByText('优惠券', { exact: true }).tap()
  await phone.reload()
  // The coupon list was open during the reload and nobody taps it again: it has to open by itself.
  await phone.getByText('满减券').waitFor()
  await phone.getByRole('button', { name: '不使用优惠券' }).tap()
  await phone.getByText('余额', { exact: true }).tap()
  await phone.getByRole('checkbox', { name: '账户余额' }).tap()
  await phone.getByRole('button', { name: '确定' }).tap()
  await phone.getByPlaceholder('给卖家留言...').fill('放门口')

  // The second reload comes when address, store, coupon, means and note have all been set, and the
  // order is then sent without touching them.
  await phone.reload()
  await phone.getByText('邮费').waitFor()
  await submitOrder(phone)
  // The row was bought at store 11, so merchantId 12 can only come from the store chosen on the
  // page. The coupon and the balance show in payMoney alone.
  const sent = { name: '林建国', merchantId: 12, note: '放门口', payMoney: '66.07' }
  await expect.poll(() => platform.rows(orders).at(-1)).toMatchObject(sent)
})

test('a photo that got lost with the app is asked for again', async () => {
  const phone = await openApp({ path: '/mine/comments/comments?id=5009', signedInAs: 1003 })
  await phone.getByRole('textbox').first().fill('很好闻')
  // A handler that neither answers nor passes the request on leaves the upload hanging, so the
  // reload is sure to interrupt it.
  await phone.route('**/api/upload*', () => {})
  const choosing = phone.waitForEvent('filechooser')
  await phone.getByRole('button', { name: '上传图片' }).first().tap()
  await (await choosing).setFiles('docs/home.png')
  await phone.getByRole('status').first().waitFor()
  await phone.reload()
  await phone.getByText('有1个文件没有上传完，请重新选择').waitFor()
  await phone.getByRole('button', { name: '确定' }).tap()
  // Only the photo is lost; the words beside it come back.
  await expect.poll(() => phone.getByRole('textbox').first().inputValue()).toBe('很好闻')
})

test('a page that edits a part of a form goes on after a reload, and so does the form', async () => {
  const tea = () => platform.rows(products).find(({ id }) => id === 2001)!
  // A copy, because the row belongs to the running platform and saving may change it in place;
  // compared with itself it would show no difference.
  const before = structuredClone(tea().skus)
  const path = '/businessProduct/addProduct/addProduct?id=2001'
  const phone = await openApp({ path, signedInAs: 1002 })
  await phone.getByPlaceholder('请输入商品标题').fill('明前狮峰')
  await phone.getByText('+ 添加多规格').tap()
  await phone
    .getByLabel(/的销售价$/)
    .nth(1)
    .fill('280')
  await phone.reload()
  // Still on the page with the variants after the reload. 完成 leads back to the form, which must
  // have kept the title typed before that page was opened.
  await phone.getByRole('button', { name: '完成' }).tap()
  await phone.getByRole('button', { name: '保存', exact: true }).tap()
  await expect.poll(() => tea().title).toBe('明前狮峰')
  // Only the second variant changes, from its old price to 280, kept as '280.00'. The others keep
  // price, id and place.
  expect(tea().skus.map(({ skuId, salePrice }) => [skuId, salePrice])).toEqual(
    before.map(({ skuId, salePrice }, place) => [skuId, place === 1 ? '280.00' : salePrice]),
  )
})

test('why a store sends no money back, and how it splits a parcel, is there again', async () => {
  const phone = await openApp({ path: '/merchant/refundDetail?id=5901', signedInAs: 1002 })
  const reason = phone.getByPlaceholder('请输入审核失败原因')
  await phone.getByRole('button', { name: '售后审核' }).tap()
  await phone.getByText('拒绝').tap()
  await reason.fill('已拆封')
  await phone.reload()
  // The dialog itself is closed after the reload and is opened again, but 拒绝 is not tapped a
  // second time: the choice has to come back with its reason.
  await phone.getByRole('button', { name: '售后审核' }).tap()
  await expect.poll(() => reason.inputValue()).toBe('已拆封')

  await follow(phone, '/merchant/expressList/index?id=5009')
  const quantity = phone.getByRole('textbox').first()
  await phone.getByRole('switch').tap()
  await quantity.fill('0')
  await phone.reload()
  // A zero is something typed, not an empty field, and must not be replaced by the quantity that
  // the page would propose.
  await expect.poll(() => quantity.inputValue()).toBe('0')
})

test('what has passed its review and is being changed stays open', async () => {
  const phone = await openApp({ path: '/auth/personal/index', signedInAs: 1005 })
  const contact = phone.getByPlaceholder('请输入企业联系人')
  await phone.getByText('已认证，去修改').tap()
  await contact.fill('王小明')
  await phone.reload()
  // 已认证，去修改 is not tapped again, so this button shows that the page is still being edited.
  await phone.getByText('提交认证').waitFor()
  expect(await contact.inputValue()).toBe('王小明')
})

test('a note about a member that was begun is there again for itself alone', async () => {
  const phone = await openApp({ path: '/member/detail/detail?id=1001', signedInAs: 1005 })
  const note = phone.getByPlaceholder('请输入备注')
  await phone.getByRole('button', { name: '编辑备注' }).tap()
  await note.fill('爱喝绿茶')
  await phone.reload()
  await phone.getByRole('button', { name: '修改备注' }).tap()
  // The page has two notes. The other one must open with its stored text and not with the draft
  // that was begun in the first.
  await expect.poll(() => phone.getByPlaceholder('填写备注').inputValue()).toBe('小满（西溪店）')
  await phone.getByRole('button', { name: '关闭' }).last().tap()
  await phone.getByRole('button', { name: '编辑备注' }).tap()
  await expect.poll(() => note.inputValue()).toBe('爱喝绿茶')
})

test.each([
  ['/product/cart/cart', 1001],
  ['/businessProduct/cart/cart', 1002],
])(
  'a quantity that was being typed in %s is saved once the app is there again',
  async (path, signedInAs) => {
    const phone = await openApp({ path, signedInAs })
    const quantity = phone.getByLabel('数量').first()
    // Filling leaves the cursor in the field, so the reload comes before the quantity has been
    // confirmed by leaving it.
    await quantity.fill('3')
    await phone.reload()
    await expect.poll(() => quantity.inputValue()).toBe('3')
    // Inside the callback `quantity` is the row's number and hides the locator of the same name.
    const isSaved = () =>
      platform.rows(purchases).some(({ uid, quantity }) => uid === signedInAs && quantity === 3)
    await expect.poll(isSaved).toBe(true)
  },
)
