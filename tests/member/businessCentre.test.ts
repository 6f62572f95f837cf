/*
 * Checks the business centre: the title a person gets, the store he acts for, and where his
 * messages lead. The page tests open CENTRE as one of the platform's users, tap the texts they
 * see, and then compare the stored `inMerchantId`, the route or the server's rows. A test that has
 * to change the server's data, or to prepare some, hands its own platform to `openApp`, so that
 * the page works on the same rows. The stored store is the state that ties most of this together,
 * with '' for no single store.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { messagesOf } from '@server/tables/member/messages'
import { staff } from '@server/tables/member/staff'
import { book, payments } from '@server/tables/order/payments'
import { dialogs } from '@/kit/dialogs'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import { writeStored } from '@/kit/storage'
import { identityOf, identityText } from '@/rules/member/staff'
import { getStorage, setStorage } from '@/utils/request'
import { forgetPerson } from '@/utils/request/belongings'
import { storedAs } from '@/utils/request/storage'
import { ask } from '../server/client'
import { openApp, route, seen, sees, settled, tap, toasts } from '../support/app'

const CENTRE = '/pages/empowerment/index'

// Numbers and digits in text count alike. A super admin is named even without a department, while
// a plain member without one gets no title. Without an identity in the business, `isDistriUser` 2
// still makes a plain member, but 1 makes nothing; with identity '2' beside it, the higher title
// wins.
test.each([
  [{ superAdmin: '1', identity: 2 }, {}, undefined, '管理员'],
  [{ identity: 1 }, {}, '销售部', '普通成员'],
  [{ identity: 1 }, {}, undefined, ''],
  [{ identity: '2' }, { isDistriUser: 2 }, '销售部', '部门负责人'],
  [{}, { isDistriUser: '2' }, '销售部', '普通成员'],
  [{}, { isDistriUser: 1 }, '销售部', ''],
])('%o and %o in %s is called %s', (inBusiness, user, department, text) => {
  expect(identityText(identityOf(inBusiness, user), department)).toBe(text)
})

test('a manager acts for all stores until he chooses one', async () => {
  await openApp({ route: CENTRE, user: 1005 })
  await sees('沈知行@总经办管理员总经理')
  await sees('3条未读消息')
  // The empty value stands for all stores here, which is why the sheet below has to offer that
  // choice as its first item.
  expect(getStorage('inMerchantId')).toBe('')
  await tap('Morvane云平台')
  expect(dialogs.sheet?.items[0]).toBe('全部门店')
  await tap('青屿茶事·西溪店')
  expect(seen()).toContain('青屿茶事·西溪店')
  expect(getStorage('inMerchantId')).toBe(12)
})

test('the merchant centre shows the store that was chosen, as long as its user may act for it', async () => {
  const platform = await openApp({ route: CENTRE, user: 1002 })
  await sees('商家中心')
  await tap('Morvane云平台旗舰店')
  await tap('青屿茶事·西溪店')
  await tap('商家中心')
  await sees('门店编号 MD0012')
  expect(getStorage('inMerchantId')).toBe(12)

  // The right to store 12 is taken away while 12 is still stored. On the next visit the page must
  // fall back to 11, the one store left in `runs`.
  platform.rows(staff).find(({ id }) => id === 1002)!.runs = [11]
  toasts.length = 0
  await openApp({ route: '/business/index/index', user: 1002, platform })
  await sees('门店编号 MD0011')
  await settled()
  // Spreading the toasts into the list checks two things at once: the store is now 11, and the
  // change was made without a message. `settled` comes first so that a late toast would still be
  // counted.
  expect([getStorage('inMerchantId'), ...toasts]).toEqual([11])
})

test('another window changes the store of new windows alone, and it goes with its user', async () => {
  await openApp({ route: CENTRE, user: 1002 })
  setStorage('inMerchantId', 12)
  // This writes the value beneath the window's own one, as another window would. The read still
  // gives 12 until `sessionStorage` is emptied, and then 11 shows through.
  writeStored(storedAs('inMerchantId'), 11)
  expect(getStorage('inMerchantId')).toBe(12)
  sessionStorage.clear()
  expect(getStorage('inMerchantId')).toBe(11)
  // Both values have to go with the person. Were just the window's own one removed, the next read
  // would bring back 11.
  forgetPerson()
  expect(getStorage('inMerchantId')).toBe('')
})

test('the store chosen elsewhere stays, as long as the right to it does', async () => {
  const platform = createPlatform()
  setStorage('inMerchantId', 12)
  await openApp({ route: CENTRE, user: 1002, platform })
  await sees('青屿茶事·西溪店')
  expect(getStorage('inMerchantId')).toBe(12)

  // Rights of an earlier visit count no more: the lists that have just come decide.
  platform.rows(staff).find(({ id }) => id === 1002)!.permissions = []
  // Leaving the page and coming back makes it check the rights again. The stored store may be read
  // after `settled`, once the new answers have come.
  navigateTo('/promote/sales/sales')
  navigateBack()
  await settled()
  expect(getStorage('inMerchantId')).toBe('')
})

test.each([
  { user: 1002, id: 6101, brief: /苏雨晴 支付了订单/, page: 'merchant/show', reads: '香氛洗手液' },
  { user: 1002, id: 6102, brief: /陈立 申请退款/, page: 'merchant/refundDetail', reads: '168.00' },
  { user: 1005, id: 6107, brief: /知夏 今天成为会员/, page: 'member/detail/detail', reads: '知夏' },
])(
  '$brief is read once it is tapped, and leads there',
  async ({ user, id, brief, page, reads }) => {
    const platform = await openApp({ route: CENTRE, user })
    await tap(brief)
    expect(route()).toBe(page)
    await sees(new RegExp(reads))
    // Looks at the server's row, since a mark on the page alone would be gone at the next visit.
    expect(messagesOf(platform, user).find((message) => message.id === id)?.isRead).toBe(1)
  },
)

test('a store is told of an order as soon as it is paid', async () => {
  const { platform, post, send } = ask(1001)
  const teapot = { productId: 2010, skuId: 201000, quantity: 2, merchantId: 11 }
  // The steps depend on one another: buying gives the `ids` that saving needs, and saving gives
  // the order `id` that paying needs.
  const ids = await post<string>('/api/purchase/direct/buy', teapot)
  const buyer = { userName: '林小满', phone: '13800000001' }
  const id = await post<number>('/api/order/save', { ids, merchantId: 11, mode: 1, ...buyer })
  await send('/api/order/weixin/pay', { id })
  // The newest payment is booked by hand before the page opens, so the message must already be
  // there when the store's user looks. Its "2 件" comes from the quantity of 2 above.
  book(platform, platform.rows(payments).at(-1)!)
  await openApp({ route: CENTRE, user: 1002, platform })
  await tap(/林小满 支付了订单.*2 件/)
  expect(topPage()).toMatchObject({ route: 'merchant/show', query: { id: String(id) } })
})

test('who wants to see more messages than the latest two sees all of them', async () => {
  await openApp({ route: CENTRE, user: 1005 })
  await sees('3条未读消息')
  expect(seen()).not.toContain('已到账')
  await tap('3条未读消息')
  await tap(/已到账/)
  expect(route()).toBe('payment/receiveList/receiveList')
  navigateBack()
  await sees('2条未读消息')
})

test('a customer without a business reads so on the page', async () => {
  await openApp({ route: CENTRE, user: 1001 })
  await sees('您还没有商家身份')
  expect(toasts).toEqual([])
  expect(getStorage('B_AUTH_TOKEN')).toBe('')
})
