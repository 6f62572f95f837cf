/*
 * Checks where a tap on a banner leads, going by the link's type and content. Each case opens the
 * app afresh and calls clickBanner, then looks at the top page, at the whole stack of routes or at
 * what the messaging platform was asked. The tables separate links that open a page, links that
 * lead nowhere and links that go through the platform.
 */
import { expect, test } from 'vitest'
import { clickBanner } from '@/app/links'
import { asks } from '@/kit/messaging'
import { topPage } from '@/kit/pages'
import { openApp, routes } from './support/app'

const HOME = 'pages/index/index'

// Types come as numbers or as numeric strings. '88_99' is split at the underscore into acid 88 and
// id 99, while an empty content gives two empty strings and still opens the page of type 4.
test.each([
  ['2', '123', 'product/detail/detail', { id: '123' }],
  [16, '88_99', 'activity/seckillDetails/seckillDetails', { acid: '88', id: '99' }],
  [4, '', 'product/groupDetail/groupDetail', { acid: '', id: '' }],
  [9, '5', 'product/list/list', { id: '5', title: '茶&礼' }],
  [3, 'https://shop.test/?a=1&b=2', 'webviews/webs/webs', { webUrl: 'https://shop.test/?a=1&b=2' }],
  [3, ' https://shop.test/ ', 'webviews/webs/webs', { webUrl: 'https://shop.test/' }],
  [3, 'pages/course/index', 'pages/course/index', {}],
  [6, '', 'service/live/live', { isSwitchTab: '1' }],
  [23, '{"productId":7,"groupId":8}', 'product/detail/detail', { id: '7', groupId: '8' }],
  [26, 'x', 'match/activity/activity', {}],
])('a link of type %s with "%s" opens %s', async (type, content, route, query) => {
  await openApp()
  clickBanner({ type, content, title: '茶&礼' })
  expect(topPage()).toMatchObject({ route, query })
})

test.each([
  [2, ''],
  [22, ''],
  [26, ''],
  [1, 'x'],
  [23, 'no record'],
  [3, 'javascript://https://shop.test'],
])('a link of type %s with "%s" leads nowhere', async (type, content) => {
  await openApp()
  expect(clickBanner({ type, content })).toBe(false)
  // The false above is only what clickBanner reports; the stack shows that no page was opened.
  expect(routes()).toEqual([HOME])
})

test.each([
  [28, 'wx12,pages/tea/index', 'pages/tea/index'],
  [28, 'wx12', HOME],
  [10, '42', /^plugin-private:\/\/.*\?room_id=42$/],
])('a link of type %s with "%s" asks the messaging platform', async (type, content, path) => {
  await openApp()
  clickBanner({ type, content })
  expect(asks[0]?.lines?.[0]).toMatch(path)
  expect(routes()).toEqual([HOME])
})
