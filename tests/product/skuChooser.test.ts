/*
 * Tests the sheets in which a customer or staff choose SKU, quantity and way of buying.
 * openChooser mounts ProductPopup under a small host that plays the page: it shares the product
 * with the sheet, closes the sheet on request and adds up what was put into the cart. Tests then
 * press and type as a user would, and compare the host's state, the message and the new purchase
 * rows. Sheets for staff and for bundles are mounted directly, without that host.
 */
import { screen, waitFor } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { offers } from '@server/tables/activity/offers'
import { purchases } from '@server/tables/order/purchases'
import { keepConfig } from '@/app/config'
import MergePopup from '@/components/product/product-popup/merge-popup.vue'
import ProductPopup from '@/components/product/product-popup/product-popup.vue'
import StaffPopup from '@/components/product/product-popup/staff-popup.vue'
import { topPage } from '@/kit/pages'
import type { Bundle, Product } from '@/records/product'
import { getRequest, getStorage } from '@/utils/request'
import { answer, dialog, fault, openApp, settled, toast } from '../support/app'
import { draw } from '../support/draw'

/**
 * Any prop of the sheet may be given, and a platform beside them, which openChooser takes out so
 * that it is not passed on as a prop.
 */
type Given = Partial<InstanceType<typeof ProductPopup>['$props']> & { platform?: Platform }

/** A product page in short: it shows the chooser and takes it away when asked to. */
async function openChooser(id: number, { platform: server, ...given }: Given = {}) {
  const platform = await openApp({
    route: '/mine/addAddress/addAddress',
    user: 1001,
    platform: server,
  })
  const reply = await getRequest<Product>('/api/product/detail', { id })
  if (!reply.ok) throw new Error(reply.message)
  // The sheet writes the chosen SKU into this product, and the tests read it here. Fields in
  // given.product win over the answer, which lets a test set stock or price.
  const host = reactive({
    product: { ...reply.data, ...given.product },
    isOpen: true,
    added: 0,
  })
  // What a test gives comes last and replaces the defaults. The product among it does no harm,
  // because host.product is set after these props.
  const props = { merchant: { id: 11, title: '', type: 1 }, isShowCart: true, ...given }
  // Reading host.isOpen in here unmounts the sheet as soon as it asks to be hidden, just as a page
  // would. An event sent after that still has to reach the host.
  await draw(() =>
    host.isOpen
      ? [
          h(ProductPopup, {
            ...props,
            product: host.product,
            onHidePopup: () => (host.isOpen = false),
            onAddCartSuccess: ({ quantity }: { quantity: number }) => (host.added += quantity),
          }),
        ]
      : [],
  )
  await settled()
  // Remembers how many purchases there were, so that bought() returns just the rows appended since
  // then.
  const kept = platform.rows(purchases).length
  return { platform, host, bought: () => platform.rows(purchases).slice(kept) }
}

const press = async (name: string | RegExp) => {
  await userEvent.click(await screen.findByRole('button', { name }))
  await settled()
}
/**
 * A choice needs no more than Vue's next redraw, so this does not wait for requests as press does.
 */
const choose = async (name: string) => {
  await userEvent.click(await screen.findByRole('radio', { name }))
  await nextTick()
}
const field = () => screen.getByRole<HTMLInputElement>('textbox', { name: '数量' })
/**
 * Types character by character after clearing, so the field corrects half-finished input such as a
 * lone minus sign as well.
 */
async function typeQuantity(text: string) {
  await userEvent.clear(field())
  await userEvent.type(field(), text)
}

test('the chosen SKU goes into the cart, and the page hears it though the sheet is gone', async () => {
  const { host, bought } = await openChooser(2001)
  expect(host.product.properties).toBe('50g / 单罐')
  await choose('125g')
  await choose('礼盒')
  expect(host.product).toMatchObject({ properties: '125g / 礼盒', salePrice: '618.00' })
  // The quantity starts at 1, so one raise makes 2, and both the row and the host's count must
  // show it.
  await press('增加')
  await press('加入购物车')
  expect(bought()).toMatchObject([
    { uid: 1001, skuId: 200103, quantity: 2, merchantId: 11, purchaseType: 1 },
  ])
  expect([host.isOpen, host.added, toast()]).toEqual([false, 2, '加入购物车成功'])
})

test.each(['sku', 'skuParam'])(
  'without an answer to %s nothing is chosen blindly',
  async (path) => {
    const platform = createPlatform()
    fault(platform, { path: `/api/product/${path}`, kind: 'fail', times: 1 })
    const { host } = await openChooser(2001, { platform })
    // With either answer missing the sheet asks to be hidden, instead of staying open with a SKU
    // that nobody has picked.
    expect(host.isOpen).toBe(false)
  },
)

test('a purchase that fails leaves the sheet open, to be tried again', async () => {
  const { platform, host, bought } = await openChooser(2001)
  // Set after the sheet has loaded, and for one request: the first press fails, the second goes
  // through and adds a single piece.
  fault(platform, { path: '/api/purchase/cart', kind: 'fail', times: 1 })
  await press('加入购物车')
  expect([host.isOpen, host.added, bought()]).toEqual([true, 0, []])
  await press('加入购物车')
  expect([host.isOpen, host.added]).toEqual([false, 1])
})

test('a combination that is sold out cannot be bought, the one before it stays the page’s own', async () => {
  const { host, bought } = await openChooser(2001)
  await choose('250g')
  // The field for the quantity goes away along with the stock. The page keeps 50g / 单罐, since a
  // combination that cannot be bought must not replace it.
  expect([toast(), screen.queryByLabelText('数量')]).toEqual(['库存不足', null])
  expect(host.product.properties).toBe('50g / 单罐')
  // Both ways of buying are tried, and neither may write a row or close the sheet.
  await press('立即购买')
  await press('加入购物车')
  expect([host.isOpen, bought()]).toEqual([true, []])
})

test('typed and raised quantities keep to whole pieces, the limit and the stock of the SKU', async () => {
  const { bought } = await openChooser(2207)
  await typeQuantity('7')
  // 7 is cut down to the limit of 2 with a message, and raising from there stays at 2.
  expect([field().value, toast()]).toEqual(['2', '非常的抱歉，本产品最多可购买2'])
  await press('增加')
  expect(field().value).toBe('2')
  // Sign and point are dropped, which leaves 1.
  await typeQuantity('-1.')
  expect(field().value).toBe('1')
  await userEvent.clear(field())
  // An emptied field may stay empty while it has the focus. Leaving it by Tab puts 1 back.
  await userEvent.tab()
  expect(field().value).toBe('1')
  await press('立即购买')
  expect(bought()).toMatchObject([{ quantity: 1, isDirect: true }])
})

// What is left is stock less payQuantity: 10 - 10 gives nothing, and 10 - 8 gives 2, fewer than
// the 3 asked for.
test.each([
  [
    'all pieces are paid for',
    { stock: 10, payQuantity: 10 },
    '1',
    '产品已售罄，平台正在紧急补货中...',
  ],
  ['few are left', { stock: 10, payQuantity: 8 }, '3', '购买数量超出剩余库存2，请重新选择'],
  ['the order is too small', {}, '1', '最小下单金额为500元'],
])('nothing is bought when %s', async (_, product, quantity, refusal) => {
  const { host, bought } = await openChooser(2002, { product: product as Product })
  // The minimum applies to all three cases. In the first a single piece would fall short of 500 as
  // well, yet the message is about the stock.
  keepConfig({ Min_Order_Money: 500 })
  await typeQuantity(quantity)
  await press('立即购买')
  expect([toast(), host.isOpen, bought()]).toEqual([refusal, true, []])
})

test('a service is ordered as one, with the ids that the order page asks for', async () => {
  const { bought } = await openChooser(2109, { merchantId: 15, shopId: 16 })
  await press('立即购买')
  const [row] = bought()
  // The order page is given the id of the row just written, not that of the product, and the query
  // holds strings throughout.
  expect(topPage()).toMatchObject({
    route: 'product/subOrder/subOrder',
    query: { ids: String(row!.id), orderType: '18', merchantId: '15', shopId: '16' },
  })
})

test('an activity keeps its price and goes along with the purchase', async () => {
  const { platform, host, bought } = await openChooser(2007, {
    actId: 702,
    orderType: 3,
    product: { salePrice: '19.90' } as Product,
  })
  // The offer is looked up by product and type, because its id, and not the 702 given above, is
  // what product and purchase must carry.
  const offer = platform
    .rows(offers)
    .find(({ productId, type }) => productId === 2007 && type === 2)!
  await choose('60包')
  // Choosing another SKU of an ordinary product changes salePrice. Here it has to stay at the
  // activity's 19.90.
  expect(host.product).toMatchObject({ salePrice: '19.90', actId: offer.id })
  await press('立即购买')
  expect(bought()).toMatchObject([{ offerId: offer.id }])
  expect(topPage()?.query).toMatchObject({ orderType: '3', activityId: String(offer.id) })
})

test('instalments follow the SKU, and are for one piece', async () => {
  const { host, bought } = await openChooser(2010)
  const plan = () => host.product.prepaymentConfigure!
  // Read before the choice, as choosing another SKU changes the plan that plan() returns.
  const amount = plan().prepayment
  await choose('一壶六杯')
  expect([amount, plan().prepayment]).toEqual(['133.00', '159.67'])
  await press('增加')
  // Not awaited, so that the test can go on to find the dialog and answer it. The quantity is 2
  // here, and after 减少 the same button buys.
  void press(/^预付款.*￥/)
  await waitFor(() => expect(dialog()?.content).toBe('分期付款一次仅可购买一份'))
  await answer('confirm')
  expect(bought()).toEqual([])
  await press('减少')
  await press(/^预付款.*￥/)
  expect(bought()).toMatchObject([{ payMethod: 2, quantity: 1 }])
})

test('what staff choose for a customer lies in a cart of its own', async () => {
  const platform = await openApp({ route: '/mine/addAddress/addAddress', user: 1002 })
  const reply = await getRequest<Product>('/api/product/detail', { id: 2109 })
  const product = reactive((reply as { data: Product }).data)
  // For a shop of type 5 the rows take merchantId 11 from merchantDTO and shopId 16 from the shop.
  // The order page, however, gets 16 as its merchantId.
  const merchant = { id: 16, title: '', type: 5, merchantDTO: { id: 11, title: '', type: 1 } }
  await draw(() => h(StaffPopup, { product, merchant, orderType: 13 }))
  await press('加入购物车')
  await press('立即购买')
  const line = { uid: 1002, skuId: 210900, merchantId: 11, shopId: 16, addType: 2 }
  // The two presses write two rows, first the one for the cart and then the direct one, both
  // marked with addType 2.
  expect(platform.rows(purchases).slice(-2)).toMatchObject([line, { ...line, isDirect: true }])
  expect(topPage()).toMatchObject({
    route: 'businessProduct/subOrder/subOrder',
    query: { orderType: '13', merchantId: '16' },
  })
})

test('a bundle is bought at the chosen one of its prices', async () => {
  await openApp({ route: '/mine/addAddress/addAddress', user: 1001 })
  const priceList = [
    { id: 1, title: '单人', salePrice: '99.00' },
    { id: 2, title: '双人', salePrice: '168.00' },
  ]
  const product = {
    id: 3001,
    title: '暖冬套餐',
    pic: '',
    salePrice: 99,
    stock: 5,
    quantity: 5,
    priceList,
  }
  await draw(() => h(MergePopup, { product: product as Bundle }))
  await choose('双人')
  expect(screen.getByRole('dialog').textContent).toContain('￥168.00')
  await press('增加')
  await press('马上抢')
  // The whole chosen entry goes through the storage, while the bundle's id and the quantity,
  // raised from 1 to 2, go through the query.
  expect(getStorage('mergeProduct')).toEqual(priceList[1])
  expect(topPage()).toMatchObject({
    route: 'product/subMerge/subOrder',
    query: { id: '3001', mergeQuantity: '2' },
  })
})
