/*
 * Checks that a page which was open before its visitor signed in takes up what belongs to the
 * account afterwards. `comesAndSignsIn` opens a page without a user, signs in and waits until the
 * page is back; tests with something to do in between take these steps themselves. Faults laid on
 * the platform make chosen calls fail, be refused or come late, and its tables show what was
 * really stored.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { referrals } from '@server/tables/account/accounts'
import { favourites } from '@server/tables/product/noted'
import { navigateTo } from '@/kit/pages'
import { fault, openApp, route, screen, seen, sees, settled, tap, type } from './support/app'
import { answered, LATE } from './support/late'
import { signsIn } from './support/signsIn'

const SIGN_IN = 'login/applogin/index'
const CUSTOMER = '13800000001'

async function comesAndSignsIn(page: string, platform = createPlatform()) {
  await openApp({ route: page, platform })
  await settled()
  // Some pages send a stranger to sign in by themselves; the way there is gone by hand just for
  // the others.
  if (route() !== SIGN_IN) navigateTo(`/${SIGN_IN}`)
  await signsIn(CUSTOMER)
  // `page` begins with a slash and carries a query, and `route()` has neither, so the route is
  // looked for inside the page's address.
  await vi.waitFor(() => expect(page).toContain(route()))
  return platform
}

test.each([
  '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1',
  '/product/subMerge/subOrder?id=3001&mergeQuantity=2',
])('whoever signs in on %s has his addresses and balances there', async (page) => {
  await comesAndSignsIn(page)
  await sees('文三路 90 号')
  await sees('-￥128.50')
  expect(seen()).not.toContain('请添加收货地址')
})

test('what was typed at the checkout stays when its buyer signs in there', async () => {
  const platform = createPlatform()
  const page = '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1'
  await openApp({ route: page, user: 1001, platform })
  await type('给卖家留言...', '请放门口')
  // The refusal is laid after the page has loaded, so the checkout is filled in before the order
  // sends its buyer to sign in.
  fault(platform, { path: '/api/order/save', kind: 'rejected' })
  await tap('提交订单')
  await vi.waitFor(() => expect(route()).toBe(SIGN_IN))
  // Emptying the list takes the refusal away before the buyer comes back to the checkout.
  platform.faults.length = 0
  await signsIn(CUSTOMER)
  await sees('-￥128.50')
  expect(screen().getByPlaceholderText<HTMLInputElement>('给卖家留言...').value).toBe('请放门口')
})

test('whoever is invited as a partner and signs in first belongs to his inviter', async () => {
  const platform = await comesAndSignsIn('/promote/apply/apply?userId=1004')
  // Waiting for the page's text gives it time to load for the new account before the table is
  // read.
  await sees('我已阅读')
  // The inviter's id stands as text, as it came in the address, while `uid` is a number.
  expect(platform.rows(referrals)).toContainEqual({ uid: 1001, pid: '1004', shareCode: '' })
})

test('whoever goes without signing in reads why he sees no application', async () => {
  await openApp({ route: '/promote/apply/apply?userId=1004' })
  await vi.waitFor(() => expect(route()).toBe(SIGN_IN))
  await tap('返回')
  await sees('重试')
  expect(seen()).not.toContain('加载中')
})

test.each([
  ['/product/detail/detail?id=2005', 2005, '/api/levelStrategy/userLevelList', 'fail'],
  ['/product/groupDetail/groupDetail?acid=7100&id=2304', 2304, '/api/activity/detail', 'refuse'],
] as const)('on %s %i is collected after signing in, though %s can’t be had', async (...row) => {
  const [page, productId, path, kind] = row
  const platform = createPlatform()
  await openApp({ route: page, platform })
  await tap('收藏')
  // Laid between the first tap and signing in, the fault spares the opening of the page and meets
  // the calls made afterwards.
  fault(platform, { path, kind })
  await signsIn(CUSTOMER)
  await answered()
  await tap('收藏')
  const mark = expect.objectContaining({ uid: 1001, productId })
  await vi.waitFor(() => expect(platform.rows(favourites)).toContainEqual(mark))
})

// The first page shows the customer's name, the second his phone number.
test.each([
  ['/integralshop/share/index?categoryId=2711', '林小满'],
  ['/signIn/success/index?matchId=8102', '13800000001'],
])('%s names whoever has signed in there', async (page, name) => {
  await comesAndSignsIn(page)
  await sees(name)
})

test('nobody is asked to sign in who has just done so', async () => {
  const page = '/martial/leaflet/index?ccode=sc2841&userId=1004'
  await openApp({ route: page })
  // The request to sign in has to be seen first; otherwise its absence at the end would prove
  // nothing.
  await sees('请授权登录')
  navigateTo(`/${SIGN_IN}`)
  await signsIn(CUSTOMER)
  await vi.waitFor(() => expect(page).toContain(route()))
  // Absence can be judged only once the page has come to rest, as the request might still appear
  // until then.
  await settled()
  expect(seen()).not.toContain('请授权登录')
})

test('what she has collected stays so though the activity that offers it is refused', async () => {
  const platform = createPlatform()
  // The product is already collected, so a second tap that were taken for a change of mind would
  // remove this row.
  const mark = { id: 1, uid: 1001, productId: 2304 }
  platform.rows(favourites).push(mark)
  await openApp({ route: '/product/groupDetail/groupDetail?acid=7100&id=2304', platform })
  await tap('收藏')
  fault(platform, { path: '/api/activity/detail', kind: 'refuse' })
  // The product's details come late, so the tap after signing in meets a page that is still
  // waiting for them.
  fault(platform, { path: '/api/product/detail', kind: 'slow', ms: LATE })
  await signsIn(CUSTOMER)
  await tap('收藏')
  await answered()
  await answered()
  // `toContain` compares by identity: the very row must remain, and an equal one put in after a
  // removal would not do.
  expect(platform.rows(favourites)).toContain(mark)
})

test('whoever signs in after all sees the form of his application', async () => {
  await openApp({ route: '/merchant/occupation/form/index' })
  // Going back from the sign-in without an account leaves the form with an offer to try again;
  // signing in from that state must still bring it up.
  await tap('返回')
  await sees('重试')
  navigateTo(`/${SIGN_IN}`)
  await signsIn(CUSTOMER)
  await sees('所属行业')
})
