/*
 * Follows a poster from its opening to the code printed on it, which the server keeps as a row
 * with a page and a scene. The tests change the wording or the landing page on the screen and then
 * read the latest row to see where the code leads. Reloads, missing cards, failing requests and
 * leaving too early are played through as well.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { codes } from '@server/tables/codes'
import { cards } from '@server/tables/material/cards'
import { readJson } from '@/rules/loose'
import { navigateBack } from '@/kit/pages'
import {
  answer,
  fault,
  loadAnew,
  openApp,
  route,
  seen,
  sees,
  tap,
  toast,
  toasts,
  type,
} from '../support/app'

const SELLER = 1004
/**
 * The default platform is made anew on each call; a test passes its own when it must prepare rows
 * or faults first.
 */
const openPoster = (code: string, platform = createPlatform()) =>
  openApp({ platform, route: `/material/poster/index?code=${code}&rootCode=poster`, user: SELLER })

/**
 * Takes the newest code and lays its parsed scene beside the page. There must be at least one
 * code, or the destructuring throws.
 */
const printed = (platform: Platform) => {
  const { page, scene } = platform.rows(codes).at(-1)!
  return { page, ...readJson<Record<string, unknown>>(scene, {}) }
}

/**
 * What each code says of its sender; the parent code differs from run to run, so any string will
 * do.
 */
const sent = { appId: 'mvtenant0000001', userId: SELLER, parentCode: expect.any(String) }

test.each([
  ['hb2780', { page: 'product/detail/detail', id: 2001, materialCode: 'hb2780' }],
  ['hb2781', { page: 'pages/index/index', materialCode: 'hb2781' }],
  ['hb2783', { page: 'match/activityDetail/activityDetail', id: 8101, materialCode: 'hb2783' }],
  ['hb2784', { page: 'martial/leaflet/index', ccode: 'sc2841', materialCode: 'hb2784' }],
  ['hb2785', { page: 'martial/web/index', url: expect.stringContaining('/outside/h5/follow') }],
  ['hb2786', { page: 'card/index/index', cardId: 3101, materialCode: 'hb2786' }],
])('the code of poster %s leads where its tenant wants it', async (code, leads) => {
  const platform = await openPoster(code)
  // The comparison is exact: a field too many in the scene fails the test just as a missing one
  // does.
  expect(printed(platform)).toEqual({ ...leads, ...sent })
})

test('a salesperson puts his words on a poster and chooses where it leads', async () => {
  const platform = await openPoster('hb2780')
  await tap('更换文案')
  await type('请输入昵称', '陈立的茶桌')
  await type('请输入分享文案', '来喝第一泡')
  await tap('保存')
  expect(seen()).toContain('陈立的茶桌来喝第一泡')
  await tap('更换文案')
  // An emptied name falls back to 春茶上新, while the phrase saved before stays.
  await type('请输入昵称', '')
  await tap('保存')
  expect(seen()).toContain('春茶上新来喝第一泡')

  await tap('更换落地页')
  await sees('已选择明前特级龙井')
  await tap('营销单页')
  // Changing the kind of landing page asks for confirmation first.
  await answer('confirm')
  await tap('保存')
  // The new kind has no target yet, so saving is turned down until a leaflet is picked.
  expect(toast()).toBe('请选择营销单页')
  await tap('更多')
  await tap('诊所数字化解决方案')
  await sees('已选择诊所数字化解决方案')
  await tap('保存')
  expect(route()).toBe('material/poster/index')
  expect(printed(platform)).toMatchObject({ page: 'martial/leaflet/index', ccode: 'sc2843' })

  await tap('更换落地页')
  await tap('自定义链接')
  await answer('confirm')
  // A script address is refused with the same message that asks for a link.
  await type('请输入自定义链接地址', 'javascript:alert(1)')
  await tap('保存')
  expect(toast()).toBe('请输入自定义链接地址')
  // The blanks around the address are cut off before it goes into the code.
  await type('请输入自定义链接地址', ' https://tea.example/spring ')
  await tap('保存')
  expect(printed(platform)).toMatchObject({ url: 'https://tea.example/spring' })
})

test('what is chosen for a poster is there again when the phone has loaded the app anew', async () => {
  const platform = await openPoster('hb2780')
  await tap('更换文案')
  await type('请输入昵称', '陈立的茶桌')
  // Reloaded before saving, so the unsaved name must have been kept too.
  await loadAnew()
  await tap('保存')
  await tap('更换落地页')
  await tap('营销单页')
  await answer('confirm')
  await tap('更多')
  // This reload happens inside the picker, and the choice made after it must still reach the
  // poster.
  await loadAnew()
  await tap('诊所数字化解决方案')
  await tap('保存')
  await loadAnew()
  await sees('陈立的茶桌春茶上新')
  expect(printed(platform)).toMatchObject({ page: 'martial/leaflet/index', ccode: 'sc2843' })
})

test('a poster for a card waits until there is one; without a code nothing is sent', async () => {
  const platform = createPlatform()
  platform.rows(cards).length = 0
  await openPoster('hb2786', platform)
  await sees('此二维码对应的名片还未创建')
  await tap('一键转发')
  expect(toast()).toBe('请选择落地页类型')
  expect(platform.rows(codes)).toHaveLength(0)

  fault(platform, { path: '/api/program/codev', kind: 'fail' })
  // Same platform, but now the request for the code itself fails; the poster must not be offered
  // for saving.
  await openPoster('hb2780', platform)
  await tap('一键转发')
  expect(toast()).toBe('请选择落地页类型')
  expect(seen()).not.toContain('保存图片')
})

test('whoever leaves while his poster is drawn hears no more of it', async () => {
  await openPoster('hb2780')
  const pause = () => new Promise((resolve) => setTimeout(resolve, 100))
  const send = globalThis.fetch
  const fetched: string[] = []
  // Set only after the poster page is open, so just the pictures fetched for drawing are held up
  // and counted. Other requests pass straight through.
  vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
    if (!address.includes('/static/')) return send(address, options)
    await pause()
    const picture = await send(address, options)
    fetched.push(address)
    return picture
  })
  await tap('一键转发')
  navigateBack()
  await vi.waitFor(() => expect(fetched).toHaveLength(2), 5000)
  // Gives a late message time to appear once both pictures are there, before its absence is
  // checked.
  await pause()
  expect(toasts).toEqual([])
})
