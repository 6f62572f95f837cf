/*
 * Choices made on a page must outlive a reload. Each test opens a page, chooses something, loads
 * the app anew and looks for the same choice again.
 */
import { expect, test } from 'vitest'
import { navigateTo, topPage } from '@/kit/pages'
import { loadAnew, openApp, screen, sees, tap } from './support/app'

test.each([
  ['/product/detail/detail?id=2001', 1001, '产品参数'],
  ['/topics/release/release?type=2', 1001, '我发布的'],
  ['/business/settlement/index?merchantId=12', 1005, /^总退款/],
])('the tab that was chosen on %s is there again after a reload', async (route, user, name) => {
  // The tab is looked up on each call, because an element found before the reload would be stale.
  const tab = () => screen().findByRole('tab', { name })
  await openApp({ route, user })
  ;(await tab()).click()
  await loadAnew()
  expect((await tab()).getAttribute('aria-selected')).toBe('true')
})

test('so are the people whom a visit is booked for', async () => {
  await openApp({ route: '/mine/order/order', user: 1001 })
  // 王秀兰 is put into the data of the order page by hand; with 林小满, who is tapped, that makes 2人.
  topPage()!.data.family = [{ id: 2802, name: '王秀兰' }]
  navigateTo('/mine/family/family?isChoose=1')
  await tap(/^林小满/)
  await sees('确认选择·2人')
  await loadAnew()
  await sees('确认选择·2人')
})
