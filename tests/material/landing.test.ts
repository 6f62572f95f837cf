/*
 * Opens landing pages by the links that customers receive, and checks both what they see and what
 * the simulated server has written down. Each test drives the app through the support helpers;
 * where it needs a fault or special rows, it prepares a platform and hands it to openApp. The ids
 * in the link or in a stored code end up in storage and in the server's tables, which are then
 * read back.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { arrivals, referrals } from '@server/tables/account/accounts'
import { codes } from '@server/tables/codes'
import { behaviours } from '@server/tables/material/behaviour'
import { materials } from '@server/tables/material/materials'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import { currentTenant, getStorage } from '@/utils/request'
import { fault, openApp, route, seen, sees, tap, toast, type } from '../support/app'

const ARTICLE = '/martial/content/index?ccode=sc301&rootCode=native_content'

test('a shared article brings its reader to the sharer, whose card stands below it', async () => {
  const platform = await openApp({
    route: `${ARTICLE}&userId=1004&parentCode=P1&appId=mvtenant0000002`,
    user: 1001,
  })
  await sees('一枚小标签')
  await sees('陈立')
  // The appId of the link decides the tenant, and its userId is stored as pidCode, as text.
  expect(currentTenant()).toBe('mvtenant0000002')
  expect(getStorage('pidCode')).toBe('1004')
  expect(platform.rows(referrals).at(-1)).toEqual({ uid: 1001, pid: '1004', shareCode: 'P1' })

  const card = await topPage()!.shareCard('share')
  expect(card).toMatchObject({ title: expect.stringContaining('小标签') })
  // The reader's card names himself, 1001, as the sender in place of 1004, so the next reader is
  // led back to him.
  expect(card!.path).toMatch(
    /^\/martial\/content\/index\?ccode=sc301&rootCode=native_content&appId=mvtenant0000002&userId=1001&parentCode=\w+$/,
  )
  await tap('陈立的名片')
  await waitFor(() =>
    expect(platform.rows(behaviours)).toContainEqual(
      expect.objectContaining({ behaviorType: 14, type: 7, content: '点击了《陈立》的名片' }),
    ),
  )
})

test('whoever registers on his way from a shared article counts as brought by it', async () => {
  const platform = await openApp({ route: `${ARTICLE}&userId=1004&parentCode=D00` })
  await sees('一枚小标签')
  // The login page is opened on top of the article, within the same visit, so the arrival can
  // still be tied to what was read.
  navigateTo('/login/applogin/index')
  await tap(/^已阅读并同意/)
  await type('请输入手机号码', '13700000011')
  await type('请输入短信验证码', '123456')
  await tap('登录', 1)
  await waitFor(() =>
    expect(platform.rows(arrivals).at(-1)).toMatchObject({ portType: 9, resourceType: '8' }),
  )
})

test('without an answer the article can be asked for again', async () => {
  const platform = createPlatform()
  // The fault strikes once, so the first load fails and the retry gets its answer.
  fault(platform, { path: '/api/v3/material/library/detail', kind: 'fail', times: 1 })
  await openApp({ platform, route: ARTICLE, user: 1001 })
  // Nobody has sent him.
  expect(platform.rows(arrivals).at(-1)).toMatchObject({ uid: 1001, resourceType: '' })
  expect(seen()).toContain('重试')
  await tap('重试')
  await sees('一枚小标签')
})

test("a visitor is asked for his phone at once when he came by somebody's code", async () => {
  const platform = createPlatform()
  const scene = JSON.stringify({ ccode: 'sc2851', rootCode: 'file', parentCode: 'P2' })
  // The route carries only the key K1. Page, material and sharer come from this row, which must
  // exist before the app opens.
  platform.rows(codes).push({ key: 'K1', page: 'martial/file/index', scene, userId: 1004 })
  await openApp({ platform, route: '/martial/file/index?scene=K1' })
  await sees('礼盒定制报价单（2024春）.pdf')
  await sees('文件大小:1.50MB')
  expect(getStorage('pidCode')).toBe('1004')
  expect(getStorage('isShowUpdateMobile')).toBe(true)
})

test('a shared post shows its summary and pictures, is liked and taken back, and leads on', async () => {
  const detail = encodeURIComponent(JSON.stringify({ code: 'sc2861', rootCode: 'hair_circle' }))
  const platform = createPlatform()
  const other = platform.rows(materials).find(({ title }) => title === '周末一句话')!
  // Emptied before the page loads, so the tap further down has to find this post by other text
  // than its title.
  other.title = ''
  await openApp({ platform, route: '/share/content/index', query: { detail } })
  await sees('今年的第一锅茶')
  await tap('点赞')
  await sees('01分享')
  // The same button takes the like back: the digit before 分享 goes from 1 to 0.
  await tap('点赞')
  await sees('00分享')
  await tap('忙了一周，记得给自己泡杯茶。')
  // The route is the same for both posts, so only the code in the query proves that the page has
  // moved on.
  expect(topPage()!.query.code).toBe(other.code)
  expect(route()).toBe('share/content/index')
  navigateBack()

  await openApp({ route: '/share/pages/index', query: { detail } })
  await tap('免费报名')
  expect(toast()).toBe('报名暂未开放')
  expect(seen()).toContain('立即分享')
})

test('a link to a document opens it under its name', async () => {
  const query = { url: 'https://files.example.com/price.pdf', title: '报价单' }
  await openApp({ route: '/martial/fileView/index', query })
  await sees('报价单')
  // The click is replaced so that nothing is really opened. The mock keeps the anchor as its
  // context, which lets the address and target be read afterwards.
  const open = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  await tap('查看文档')
  expect(open.mock.contexts).toMatchObject([{ href: query.url, target: '_blank' }])
})
