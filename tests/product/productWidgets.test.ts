/*
 * Mounts single widgets of the product pages by draw, while the app stands open on an unrelated
 * page, so that the platform, the storage and the user are real but the tabs, articles and dialogs
 * looked for come from the widget. Props are passed by hand in a render function. The checks go by
 * role and accessible name, and by what the widgets leave in the tables and the storage.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { createPlatform } from '@server/index'
import { configuration } from '@server/tables/config'
import { purchases } from '@server/tables/order/purchases'
import { reviews } from '@server/tables/order/reviews'
import { footprints } from '@server/tables/product/noted'
import ProductLogin from '@/components/account/product-login.vue'
import VShare from '@/components/material/v-share/v-share.vue'
import ShoppingCart from '@/components/order/shopping-cart.vue'
import GuaranteePop from '@/components/product/guarantee-pop.vue'
import ProductFooter from '@/components/product/product-footer/product-footer.vue'
import { expectOutcome } from '@/kit/messaging'
import { newPage, topPage } from '@/kit/pages'
import { getStorage, setStorage } from '@/utils/request'
import { openApp, settled, toast } from '../support/app'
import { draw } from '../support/draw'

const EMPTY_PAGE = '/mine/addAddress/addAddress'
/**
 * findByRole waits until the control has been drawn, and settled lets the requests that the click
 * starts come to an end before the test reads anything.
 */
const press = async (name: string | RegExp, role = 'button') => {
  await userEvent.click(await screen.findByRole(role, { name }))
  await settled()
}

test('reviews come page by page, for the chosen grade, with names half hidden', async () => {
  const platform = await openApp({ route: EMPTY_PAGE, user: 1001 })
  const visits = platform.rows(footprints).length
  const all = platform.rows(reviews)
  const example = all.find(({ productId }) => productId === 2003)!
  // With indexes 0 to 11, those divisible by 4 (0, 4 and 8) get one star, which makes the three of
  // 差评(3). Index 0 has no text and so calls for the placeholder. Product id 1 keeps them apart
  // from the example they are copied from.
  const review = (index: number) => ({
    ...example,
    id: index,
    productId: 1,
    nickName: 'abcde',
    evaluateText: index ? `第${index}条` : '',
    productRating: index % 4 ? 5 : 1,
  })
  all.push(...Array.from({ length: 12 }, (_, index) => review(index)))
  // The page is made by hand and given to draw, so that the test can fire reachBottom on it as
  // scrolling would.
  const page = newPage({ route: 'product/detail/detail', title: '' })
  const place = await draw(() => h(ProductFooter, { proId: 1 }), page)
  await settled()
  expect(platform.rows(footprints).length).toBe(visits + 1)
  await press('买家评价', 'tab')
  const shown = () => within(place).getAllByRole('article').length
  // Ten of the twelve come first, and reaching the bottom adds the remaining two instead of
  // replacing the first ten.
  expect(shown()).toBe(10)
  page.fire('reachBottom')
  await settled()
  expect(shown()).toBe(12)
  expect(place.textContent).toContain('a***e')
  expect(place.textContent).toContain('此用户没有填写评价。')
  await press('差评(3)')
  expect(shown()).toBe(3)
})

// The last case switches two tabs off by settings of different kinds: the number 0 closes the
// reviews and the string '1' hides the parameters.
test.each([
  ['a product', {}, {}, ['图文详情', '产品参数', '买家评价']],
  ['a bundle', { isMerge: true }, {}, ['图文详情', '买家评价']],
  ['an activity', { isActivity: true }, {}, ['图文详情', '活动说明', '买家评价']],
  [
    'a tenant with neither',
    {},
    { is_open_comments: 0, is_hide_product_parameter: '1' },
    ['图文详情'],
  ],
])('what stands below %s', async (_, props, config, expected) => {
  const platform = createPlatform()
  Object.assign(platform.rows(configuration)[0]!, config)
  await openApp({ route: EMPTY_PAGE, platform })
  await draw(() => h(ProductFooter, { proId: 2001, ...props }))
  await settled()
  const tabs = screen.getAllByRole('tab').map((tab) => tab.textContent?.trim())
  expect(tabs).toEqual(expected)
  // A visitor leaves no footprint, and is not asked to sign in.
  expect(platform.calls.some(({ path }) => path === '/api/footprint')).toBe(false)
})

test('a guarantee opens with its full text', async () => {
  await openApp({ route: EMPTY_PAGE })
  // The title contains & on purpose: put into the query without encoding, it would be cut off
  // after 正品.
  await draw(() => h(GuaranteePop, { guaranteeList: [{ id: 35, title: '正品&保障' }] }))
  await press('正品&保障详情')
  expect(topPage()).toMatchObject({
    route: 'mine/page/page',
    query: { id: '35', title: '正品&保障' },
  })
})

test('the floating cart counts again whenever its host says so', async () => {
  const platform = await openApp({ route: EMPTY_PAGE, user: 1001 })
  const isUpdate = ref(false)
  // The ref is read inside the render function, so changing it later redraws the cart with the new
  // prop.
  await draw(() => h(ShoppingCart, { isUpdate: isUpdate.value }))
  await settled()
  expect(screen.getByRole('button', { name: '购物车，8件' })).toBeTruthy()
  // Empties the table behind the widget's back. The count can change only by asking again, which
  // the prop brings about, and a count of zero leaves the number out of the button's name.
  platform.rows(purchases).length = 0
  isUpdate.value = true
  await settled()
  expect(screen.getByRole('button', { name: '购物车' })).toBeTruthy()
})

test('who signs in on a product page is a customer or staff, as the page says', async () => {
  await openApp({ route: EMPTY_PAGE })
  // Kept to be compared at the end: signing in as staff must leave the customer's own token as it
  // was.
  const token = getStorage('AUTH_TOKEN')
  const closed = vi.fn<() => void>()
  await draw(() => h(ProductLogin, { about: {}, isBusiness: true, onHidePopupLogin: closed }))
  // The outcome has to be set before the press, since it decides how the request for the profile
  // ends. A refusal shows a message and does not close the login.
  expectOutcome('profile', 'refused')
  await press('授权登录')
  expect([toast(), closed.mock.calls.length]).toEqual(['已取消授权', 0])
  expectOutcome('profile', 'accepted')
  await press('授权登录')
  await waitFor(() => expect(closed).toHaveBeenCalledOnce())
  // Staff are stored under a key of their own, while userInfos, the customer's, stays empty.
  expect(getStorage('userInfoB').id).toBeTruthy()
  expect([getStorage('userInfos'), getStorage('AUTH_TOKEN')]).toEqual(['', token])
})

test('a poster that cannot be drawn ends in a message, and the sheet stays', async () => {
  await openApp({ route: EMPTY_PAGE })
  setStorage('isVideoScene', true)
  // No picture can be loaded from this address, so drawing the poster fails. The value
  // isVideoScene, stored before, is what takes 微信好友 off the sheet.
  await draw(() => h(VShare, { hideToast: false, codeUrl: '/static/missing', product: {} }))
  expect(screen.queryByRole('button', { name: '微信好友' })).toBeNull()
  await press('生成海报')
  await waitFor(() => expect(toast()).toBe('二维码生成失败'))
  expect(screen.getByRole('dialog', { name: '分享到' })).toBeTruthy()
})
