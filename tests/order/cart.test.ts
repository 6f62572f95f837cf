/*
 * Runs the cart page against a simulated platform and checks both what the customer sees and which
 * purchase rows the server keeps. openCart opens it with the demo rows, and kept looks a row up
 * again after each step. Where saving is slow or refused, typed leaves a field without waiting, so
 * that the next step meets a save still under way. What these tests hold to is that settling waits
 * for the saving of quantities and that the last typed one wins.
 */
import { nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { configuration } from '@server/tables/config'
import { purchases } from '@server/tables/order/purchases'
import { products } from '@server/tables/product/products'
import { reLaunch, topPage } from '@/kit/pages'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
} from '../support/app'

const CART = '/product/cart/cart'
/** The rows of a demo customer: 6001 to 6003 of a tea house, 6004 to 6006 of the main store, 6007 of a small shop. */
const openCart = async () => {
  const platform = await openApp({ route: CART, user: 1001 })
  await sees('明前特级龙井')
  return platform
}
/**
 * Gives the table's own row, so a test may also write through it; undefined means that the row was
 * deleted.
 */
const kept = (platform: Awaited<ReturnType<typeof openCart>>, id: number) =>
  platform.rows(purchases).find((row) => row.id === id)

test('rows of one store are settled together, and stay chosen when the customer comes back', async () => {
  await openCart()
  // The chestnuts are of another store: choosing the tea afterwards drops them, which is why the
  // count below is 2 and not 3.
  await tap(/^选择手剥栗子仁/)
  await tap(/^选择明前特级龙井/)
  await tap(/^选择正山小种红茶/)
  await sees('去结算(2)')
  expect(seen()).toContain('总计： ￥774.00')
  expect(seen()).toContain('已免运费')
  await tap('去结算(2)')
  expect(topPage()).toMatchObject({
    route: 'product/subOrder/subOrder',
    query: { ids: '6001,6002', orderType: '5', merchantId: '12' },
  })
  topPage()!.back()
  await settled()
  await sees('去结算(2)')
  // Entering and leaving the edit mode clears the choice, unlike coming back from the order page.
  await tap('编辑')
  await tap('完成')
  await sees('去结算(0)')
})

test('what cannot be sold is refused by name', async () => {
  await openCart()
  await tap(/^选择陈年熟普洱/)
  expect(toast()).toBe('陈年熟普洱 云南古树小饼商品已售罄')
  await tap('增加', 2)
  expect(toast()).toBe('陈年熟普洱 云南古树小饼已售罄')
  await tap('全选')
  expect(toast()).toBe('门店与门店之间不能一起下单')
  await tap('去结算(0)')
  // With nothing chosen the whole minimum of 1.00 is lacking, and the page stays where it is.
  expect([toast(), route()]).toEqual(['还差1.00元下单', 'product/cart/cart'])
})

test('a quantity is saved when it is settled, within limit and stock', async () => {
  const platform = await openCart()
  await tap('增加', 1)
  expect(kept(platform, 6002)?.quantity).toBe(2)
  // The second field belongs to row 6002.
  const field = screen().getAllByLabelText<HTMLInputElement>('数量')[1]!
  const leaveWith = async (text: string) => {
    field.value = text
    // The field learns of a new value by the input event, and the quantity is saved on blur;
    // setting value alone would do neither.
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await settled()
    field.dispatchEvent(new FocusEvent('blur'))
    await settled()
  }
  await leaveWith('99999')
  const stock = kept(platform, 6002)!.quantity
  // Too large a number is cut down to the stock. That it exceeds 2 shows the typing had an effect
  // and the former quantity was not simply restored.
  expect([toast(), stock > 2]).toEqual([`非常的抱歉，本产品库存量剩余${stock}`, true])
  await leaveWith('')
  // An emptied field counts as 1.
  expect(kept(platform, 6002)?.quantity).toBe(1)
  fault(platform, { path: '/api/purchase/quantity', kind: 'refuse', message: '库存不足', times: 1 })
  await leaveWith('3')
  // After a refusal the field keeps the typed 3 while the server stays at 1.
  expect([toast(), field.value, kept(platform, 6002)?.quantity]).toEqual(['库存不足', '3', 1])
})

test('what has become scarce comes down to what is left', async () => {
  const platform = createPlatform()
  // The row asks for 9 where 3 are left, so one tap on minus must land on 3 and not on 8.
  platform.rows(products).find(({ id }) => id === 2001)!.skus[0]!.stock = 3
  kept(platform, 6001)!.quantity = 9
  await openApp({ route: CART, user: 1001, platform })
  await tap('减少', 0)
  expect(kept(platform, 6001)?.quantity).toBe(3)
})

test('what its store sells in other sizes by now reads so, and can be taken out', async () => {
  const platform = createPlatform()
  // Every size gets a new id, so the row's own skuId no longer matches any of them although the
  // product still exists.
  for (const sku of platform.rows(products).find(({ id }) => id === 2001)!.skus) sku.skuId += 50
  await openApp({ route: CART, user: 1001, platform })
  await sees('已下架')
  await tap(/^选择明前特级龙井/)
  expect(toast()).toContain('商品已下架或失效')
  await tap('编辑')
  // In edit mode the same row can be chosen, because there it is only to be deleted.
  await tap(/^选择明前特级龙井/)
  await tap('删除(1)')
  await answer('confirm')
  expect(kept(platform, 6001)).toBeUndefined()
  expect(seen()).toContain('正山小种红茶')
})

test('rows of several stores are deleted at once, after a question', async () => {
  const platform = await openCart()
  await tap('编辑')
  await tap('删除(0)')
  expect(toast()).toBe('请选择删除项')
  await tap('全选')
  await tap('删除(7)')
  expect(dialog()?.content).toBe('确定删除该商品')
  await answer('cancel')
  // The button still counts 7: cancelling keeps both the rows and the choice.
  await tap('删除(7)')
  await answer('confirm')
  await sees('购物车是空的')
  expect(platform.rows(purchases).filter(({ uid }) => uid === 1001)).toEqual([])
})

test('a visitor is led to sign in', async () => {
  await openApp({ route: CART })
  await tap('请点击登录，查看购物车')
  expect(route()).toBe('login/applogin/index')
})

test('a cart that does not come can be asked for again', async () => {
  const platform = createPlatform()
  // A lacking minimum would be told before the missing amount for free shipping, so it is set to 0
  // here.
  platform.rows(configuration)[0]!.Min_Order_Money = 0
  fault(platform, { path: '/api/purchase/list', kind: 'fail', times: 1 })
  await openApp({ route: CART, user: 1001, platform })
  expect(seen()).toContain('购物车没有加载出来')
  await tap('重试')
  await sees('还差99.00元包邮')
})

/** Types a quantity and leaves its field, without waiting for the server. */
async function typed(index: number, text: string) {
  // Waits just for Vue to take each event in, not for the call that follows. A test that used
  // settled here would let the save finish first and miss the overlap.
  const field = screen().getAllByLabelText<HTMLInputElement>('数量')[index]!
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await nextTick()
  field.dispatchEvent(new FocusEvent('blur'))
  await nextTick()
}

test('a typed quantity is saved before it is settled', async () => {
  const platform = await openCart()
  await tap(/^选择正山小种红茶/)
  // The 200 ms leave time to see that the tap on settling does not open the order page at once.
  fault(platform, { path: '/api/purchase/quantity', kind: 'slow', ms: 200 })
  await typed(1, '3')
  await tap(/^去结算/)
  expect(route()).toBe('product/cart/cart')
  await vi.waitFor(() => expect(route()).toBe('product/subOrder/subOrder'))
  // Three at 238.00: the order reckons with the typed 3, not with the former 1.
  await sees('￥714.00')
})

test('of quantities typed while others are being saved none is lost', async () => {
  const platform = await openCart()
  fault(platform, { path: '/api/purchase/quantity', kind: 'slow', ms: 50 })
  await typed(0, '3')
  await typed(1, '2')
  // Row 6002 gets a second number while earlier saves are still slow; its 4 must outlast the 2,
  // and the 3 of row 6001 must not be dropped.
  await typed(1, '4')
  await vi.waitFor(() =>
    expect([6001, 6002].map((id) => kept(platform, id)?.quantity)).toEqual([3, 4]),
  )
})

test('the last quantity is saved, though the cart is left while a former one is being saved', async () => {
  const platform = await openCart()
  fault(platform, { path: '/api/purchase/quantity', kind: 'slow', ms: 50 })
  await typed(0, '3')
  await typed(0, '6')
  // The page goes away while 3 is being saved, so the waiting 6 has to be sent without it.
  reLaunch('/pages/user/user')
  await vi.waitFor(() => expect(kept(platform, 6001)?.quantity).toBe(6))
})

test('nothing is settled with a quantity that the customer has changed in vain', async () => {
  const platform = await openCart()
  await tap(/^选择明前特级龙井/)
  // There is no limit to this refusal, so a save tried again on settling fails as well, until the
  // faults are cleared.
  fault(platform, { path: '/api/purchase/quantity', kind: 'refuse', message: '库存不足' })
  await typed(0, '3')
  await settled()
  await tap(/^去结算/)
  expect([toast(), route()]).toEqual(['库存不足', 'product/cart/cart'])
  platform.faults.length = 0
  await typed(0, '2')
  await tap(/^去结算/)
  expect(route()).toBe('product/subOrder/subOrder')
})
