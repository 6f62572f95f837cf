import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { createPlatform } from '@server/index'
import { usePagedList } from '@/composables/pagedList'
import { useRecord } from '@/composables/record'
import { pageKey } from '@/kit/page'
import { Page } from '@/kit/pages'
import {
  beAtNoonInJune,
  connect,
  cutOff,
  openApp,
  seen,
  sees,
  signIn,
  tap,
  type,
} from './support/app'

test('another question drops the former answer, the same one keeps it', async () => {
  const platform = createPlatform()
  connect(platform)
  signIn(platform, 1004)
  const app = createApp({})
  app.provide(pageKey, new Page({ route: 'drawn', title: '' }, {}))
  let timeType = -30
  const query = () => ({ timeType })
  const [total, rows] = app.runWithContext(() => [
    useRecord('/api/distribution/incomeCountMoney', query),
    usePagedList('/api/distribution/incomeV2', query),
  ])
  const ask = () => Promise.all([total.load(), rows.reload()])
  await ask()
  const known = [total.value, rows.rows.length]
  expect(known).toEqual([expect.anything(), expect.any(Number)])
  cutOff()
  await ask()
  expect([total.value, rows.rows.length]).toEqual(known)
  timeType = 0
  await ask()
  expect([total.value, total.hasFailed, rows.rows, rows.hasFailed]).toEqual([
    undefined,
    true,
    [],
    true,
  ])
})

test('a search that could not be had counts nobody, not 0', async () => {
  beAtNoonInJune()
  await openApp({ route: '/member/today/today', user: 1005 })
  await sees(/全部用户[1-9]\d*人/)
  cutOff('/manage/index/userList')
  await type('搜索用户昵称、姓名或手机号', '林')
  await sees('全部用户-人')
  await sees('重试')
  expect(seen()).not.toContain('全部用户0人')
})

test('the income of a period that could not be had reads "-", and can be asked for again', async () => {
  const route = '/promote/settleDetail/settleDetail?timeIndex=4'
  const platform = await openApp({ route, user: 1004 })
  await sees(/总计 ￥\d/)
  cutOff('/api/distribution/incomeCountMoney', '/api/distribution/incomeV2')
  await tap('近30天')
  await tap('今天')
  await sees(/总计 -\s*重试/)
  expect(seen()).not.toMatch(/￥\d/)
  connect(platform)
  await tap('重试')
  await sees(/总计 ￥\d/)
})
