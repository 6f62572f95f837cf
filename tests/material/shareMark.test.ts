/*
 * These tests drive the share mark in a page's title bar and read the newest question from the
 * recorded asks. Pages with both channels let the user choose a chat or the timeline first, and
 * the question's last line carries the query of the page being sent.
 */
import { expect, test } from 'vitest'
import { asks } from '@/kit/messaging'
import { topPage } from '@/kit/pages'
import { consent, openApp, screen, tap } from '../support/app'

test.each([
  ['/pages/index/index', 'userId=1001'],
  ['/pages/product/index', 'userId=1001'],
  ['/pages/shop/index', 'isShare=true&appId=mvtenant0000001&userId=1001'],
  ['/product/index/index', 'userId=1001'],
  ['/pages/course/index', ''],
])('%s is sent from its title bar, to a chat or to the timeline', async (route, query) => {
  await openApp({ route, user: 1001 })
  for (const title of ['发送给朋友', '分享到朋友圈']) {
    await tap('转发')
    await tap(title)
    expect(asks[0]).toMatchObject({ title })
    expect(asks[0]!.lines!.at(-1)).toContain(query)
    // Cancelling closes the question, so the next round can open the other channel from the same
    // page.
    await consent('取消')
  }
})

test('a page has the mark once it gives a card; one for chats alone goes out at once', async () => {
  await openApp({ route: '/mine/address/address', user: 1001 })
  expect(screen().queryByLabelText('转发')).toBeNull()
  topPage()!.on('share', () => ({ title: '我的地址' }))
  await tap('转发')
  expect(asks[0]).toMatchObject({ title: '发送给朋友', lines: ['我的地址', expect.any(String)] })
})
