/*
 * Checks the lists from which a salesperson forwards products, courses, activities and documents.
 * Taps and typing change the list, and the tests compare the requests recorded by the platform, in
 * their order, with what was chosen. Others follow a row to its record page, detail page or
 * editor.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { behaviours } from '@server/tables/material/behaviour'
import { products } from '@server/tables/product/products'
import { emitAppEvent } from '@/kit/appEvents'
import { navigateBack, topPage } from '@/kit/pages'
import { fault, openApp, route, seen, sees, settled, tap, type } from '../support/app'

/**
 * Keeps the order of the requests, so a test can take the first, second or last question by its
 * place.
 */
const questions = ({ calls }: ReturnType<typeof createPlatform>, path: string) =>
  calls.filter((call) => call.path === path).map(({ data }) => data)

test('a product is sent on from the list, by the sheet and by the card of the page', async () => {
  const platform = createPlatform()
  await openApp({ platform, route: '/material/product/product', user: 1004 })
  // The state may be a number or text, hence the conversion. Only rows in state 1 are taken, so
  // that their order matches the list on the screen.
  const [first, second] = platform.rows(products).filter(({ state }) => Number(state) === 1)
  await sees(first!.title)
  await sees(`佣金 ￥${first!.commission}`)
  // Matches are counted from zero: 1 taps the second row, and the record below must name the
  // second product.
  await tap('转发', 1)
  await tap('生成海报')
  await waitFor(() =>
    expect(platform.rows(behaviours).at(-1)).toMatchObject({
      behaviorType: 5,
      type: 1,
      uid: 1004,
      bindId: second!.id,
    }),
  )
  // The page's own card also speaks of the second product, the one chosen last.
  const card = await topPage()!.shareCard('share')
  expect(card!.path).toMatch(
    new RegExp(`^/product/detail/detail\\?id=${second!.id}&appId=\\w+&userId=1004&parentCode=`),
  )
})

test('goods of a category are searched, and come anew after one of them has changed', async () => {
  const platform = createPlatform()
  await openApp({ platform, route: '/material/product/product', user: 1004 })
  await tap('茶叶茶具')
  await type('搜索商品或者商品标签', '龙井')
  emitAppEvent('updataSortOnlyData')
  await settled()
  // One request comes from opening the page, one from the category and one from the search. The
  // third must still carry the category of the second and begin at page 1.
  const [start, within, found] = questions(platform, '/manage/v3/product/page')
  expect(start).not.toHaveProperty('categoryId')
  expect(found).toMatchObject({ categoryId: within!.categoryId, search: '龙井', page: '1' })
  await tap(/预览.*龙井/)
  expect(route()).toBe('businessProduct/previewDetail/previewDetail')
})

test.each([
  ['course/index', '/api/lesson/list', '请输入课程名称', 'course/detail/index', 15],
  [
    'activity/activity',
    '/api/match/list',
    '请输入活动名称',
    'match/activityDetail/activityDetail',
    2,
  ],
])('%s is narrowed down by word and category, and leads to what came of a row', async (...row) => {
  const [page, path, field, detail, kind] = row
  const platform = createPlatform()
  // Only the activities ask for this path; their list must come even when its categories fail.
  fault(platform, { path: '/api/match/category/list', kind: 'fail' })
  await openApp({ platform, route: `/material/${page}`, user: 1004 })
  await sees('马上转发')
  await type(field, '茶')
  await settled()
  // The word is looked for among the values, whatever key the page sends it under.
  expect(Object.values(questions(platform, path).at(-1)!)).toContain('茶')
  await tap('访客雷达')
  expect(route()).toBe('material/recordDetail/index')
  expect(topPage()!.query.type).toBe(String(kind))
  // Back to the list, because the forward button belongs to its row.
  navigateBack()
  await tap('马上转发')
  expect(route()).toBe(detail)
})

test('courses of a link begin with its category; "全部" then means all', async () => {
  const platform = createPlatform()
  await openApp({ platform, route: '/material/course/index?cateId=8301', user: 1004 })
  await tap('识茶')
  await tap('全部')
  const asked = questions(platform, '/api/lesson/list').map(({ cateId }) => cateId)
  // 8301 comes from the link and 8312 from 识茶. 全部 drops the parameter instead of returning to
  // 8301.
  expect(asked).toEqual(['8301', '8312', undefined])
  expect(seen()).toContain('1k+人学习')
})

test('the sample lists open their filter, and lead to the editor', async () => {
  await openApp({ route: '/material/document/index', user: 1004 })
  // Here 全部 opens the filter, and 确定 has to close it before the upload button is tapped.
  await tap('全部')
  expect(seen()).not.toContain('常用标签')
  await tap('确定')
  expect(seen()).not.toContain('归属用户')
  await tap('上传文件')
  expect(route()).toBe('material/pressFirst/index')
})
